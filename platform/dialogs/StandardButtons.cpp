/*
 * Provides the captions of the standard buttons and appends a row of them to a template. The
 * template's height on entry is the top of the row and is then increased by the row and the lower
 * edge, so a caller sets the size of its own content first.
 */
#include "platform/dialogs/StandardButtons.h"

#include "platform/dialogs/DialogIds.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

#include <map>

namespace {

constexpr UINT IDS_BUTTON_OK = 20030;      // 確定
constexpr UINT IDS_BUTTON_CANCEL = 20031;  // 取消
constexpr UINT IDS_BUTTON_ABORT = 20032;   // 中止(&A)
constexpr UINT IDS_BUTTON_RETRY = 20033;   // 重試(&R)
constexpr UINT IDS_BUTTON_IGNORE = 20034;  // 略過(&I)
constexpr UINT IDS_BUTTON_YES = 20035;     // 是(&Y)
constexpr UINT IDS_BUTTON_NO = 20036;      // 否(&N)
constexpr UINT IDS_BUTTON_BACK = 20038;    // 上一步(&B)
constexpr UINT IDS_BUTTON_NEXT = 20039;    // 下一步(&N)
constexpr UINT IDS_BUTTON_FINISH = 20040;  // 完成

const std::map<int, UINT> captions = {
    {IDOK, IDS_BUTTON_OK},         {IDCANCEL, IDS_BUTTON_CANCEL},
    {IDABORT, IDS_BUTTON_ABORT},   {IDRETRY, IDS_BUTTON_RETRY},
    {IDIGNORE, IDS_BUTTON_IGNORE}, {IDYES, IDS_BUTTON_YES},
    {IDNO, IDS_BUTTON_NO},         {ID_WIZBACK, IDS_BUTTON_BACK},
    {ID_WIZNEXT, IDS_BUTTON_NEXT}, {ID_WIZFINISH, IDS_BUTTON_FINISH},
};

// Sizes in dialog units.
constexpr int buttonWidth = 46;
constexpr int buttonHeight = DialogUnitsFor(Measure::control);
constexpr int gap = 4;
constexpr int edge = DialogUnitsFor(Measure::dialogEdge);

}  // namespace

// "OK" is known without the resources, for the message that their module is damaged.
CString GetStandardCaption(int id)
{
    // `at` throws for an id that isn't in the table, so a new button needs an entry there.
    const CString caption = LoadString(captions.at(id));
    return caption.empty() && id == IDOK ? "OK" : caption;
}

void AppendStandardButtons(DialogTemplate& layout, const std::vector<int>& ids, int defaultId)
{
    // No gap follows the last button: three of them take 3 * (46 + 4) - 4 = 146 units.
    const int lineWidth = static_cast<int>(ids.size()) * (buttonWidth + gap) - gap;
    layout.width = std::max(layout.width, lineWidth + 2 * edge);
    // Calculated after the widening, so that x never falls left of the edge.
    int x = layout.width - edge - lineWidth;
    for (const int id : ids) {
        // A defaultId that isn't among the ids, such as 0, marks no button.
        const UINT flags = id == defaultId ? static_cast<UINT>(ControlFlag::Default) : 0;
        layout.controls.push_back({ControlKind::Button, static_cast<UINT>(id), GetStandardCaption(id), x, layout.height,
                                   buttonWidth, buttonHeight, flags});
        x += buttonWidth + gap;
    }
    layout.height += buttonHeight + edge;
}
