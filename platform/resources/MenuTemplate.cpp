/*
 * Turns menu, tool bar and accelerator records into plain vectors. Each loader passes ReadResource
 * a lambda that reads a counted list, and the helpers above them read one element of it. Without
 * such an entry in the current module the result has no value, which differs from an empty list.
 */
#include "platform/resources/MenuTemplate.h"

#include "platform/resources/ResourceModule.h"

namespace {

MenuItemTemplate ReadMenuItem(CRecordReader& reader)
{
    // Braced initialisers run from left to right, so this is also the order of the values in the
    // record. Every item ends with a count of children, 0 for a plain command, and the recursion
    // follows it.
    return {
        .kind = static_cast<MenuItemTemplate::Kind>(reader.Number()),
        .id = static_cast<UINT>(reader.Number()),
        .text = reader.Bytes(),
        .items = reader.List(ReadMenuItem),
    };
}

UINT ReadCommand(CRecordReader& reader)
{
    return reader.Number();
}

AcceleratorTemplate ReadAccelerator(CRecordReader& reader)
{
    return {
        .key = static_cast<UINT>(reader.Number()),
        .control = reader.Number() != 0,
        .shift = reader.Number() != 0,
        .alt = reader.Number() != 0,
        .command = ReadCommand(reader),
    };
}

}  // namespace

std::optional<std::vector<MenuItemTemplate>> LoadMenuTemplate(UINT id)
{
    return ReadResource(ResourceKind::Menu, id, [](CRecordReader& reader) { return reader.List(ReadMenuItem); });
}

std::optional<std::vector<UINT>> LoadToolBarTemplate(UINT id)
{
    return ReadResource(ResourceKind::ToolBar, id, [](CRecordReader& reader) { return reader.List(ReadCommand); });
}

std::optional<std::vector<AcceleratorTemplate>> LoadAcceleratorTemplate(UINT id)
{
    return ReadResource(ResourceKind::Accelerators, id,
                        [](CRecordReader& reader) { return reader.List(ReadAccelerator); });
}
