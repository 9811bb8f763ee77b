#include "platform/resources/DialogTemplate.h"

#include "platform/resources/ResourceModule.h"

namespace {

DialogControl ReadControl(CRecordReader& reader)
{
    return {
        .kind = static_cast<ControlKind>(reader.Number()),
        .id = static_cast<UINT>(reader.Number()),
        .text = reader.Bytes(),
        .x = reader.Number(),
        .y = reader.Number(),
        .width = reader.Number(),
        .height = reader.Number(),
        .flags = static_cast<UINT>(reader.Number()),
        .picture = static_cast<UINT>(reader.Number()),
    };
}

DialogTemplate ReadDialog(CRecordReader& reader)
{
    return {
        .caption = reader.Bytes(),
        .frame = static_cast<DialogFrame>(reader.Number()),
        .width = reader.Number(),
        .height = reader.Number(),
        .controls = reader.List(ReadControl),
    };
}

}  // namespace

std::optional<DialogTemplate> LoadDialogTemplate(UINT id)
{
    return ReadResource(ResourceKind::Dialog, id, ReadDialog);
}

std::vector<UINT> ListDialogTemplates()
{
    std::vector<UINT> ids;
    for (const auto& entry : CurrentResourceModule().List(ResourceKind::Dialog))
        ids.push_back(entry.id);
    return ids;
}
