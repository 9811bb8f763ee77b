/*
 * Turns one entry of a dialog template into a child window. A table gives for each kind of control
 * the class to make, the style that it has in any case, and the styles that depend on the entry's
 * flags; flags that matter whatever the kind stand in a table of their own. CreateDialogControl
 * finds the row, joins these styles, scales the entry's place to pixels, and hands over a control
 * that already has its window.
 */
#include "platform/dialogs/DialogControls.h"

#include "platform/controls/Button.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/DateTimeCtrl.h"
#include "platform/controls/ListCtrl.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/Static.h"
#include "platform/controls/TabCtrl.h"
#include "platform/controls/TreeCtrl.h"

namespace {

using enum ControlFlag;

// Has the base class as its result, so that one type of function pointer in the table fits the
// makers of different classes.
template <class Class>
std::unique_ptr<CControl> Make()
{
    return std::make_unique<Class>();
}

// FlagStyle: the window style that a control gets if the template sets `flag`, and the one that it gets if not.
struct FlagStyle {
    ControlFlag flag;
    DWORD with;
    // A row with only two values adds nothing if its flag isn't set.
    DWORD without = 0;
};

struct Kind {
    ControlKind kind;
    std::unique_ptr<CControl> (*make)();
    DWORD style;
    std::vector<FlagStyle> flagStyles = {};
};

constexpr DWORD field = WS_BORDER | WS_TABSTOP;

// The first row works the other way round: an entry without flags gets WS_VISIBLE, and Hidden
// takes it away.
const std::vector<FlagStyle> commonStyles = {{Hidden, 0, WS_VISIBLE}, {Disabled, WS_DISABLED}, {StartsGroup, WS_GROUP}};

// Each kind needs a row, since the lookup relies on finding one. The order of the rows doesn't
// matter.
const Kind kinds[] = {
    {ControlKind::Label,
     Make<CStatic>,
     SS_LEFT,
     {{Center, SS_CENTER}, {Right, SS_RIGHT}, {Multiline, 0, SS_CENTERIMAGE}, {Notify, SS_NOTIFY}}},
    {ControlKind::Link, Make<CStatic>, SS_LINK | SS_CENTERIMAGE},
    {ControlKind::Picture, Make<CStatic>, SS_ICON, {{Notify, SS_NOTIFY}}},
    {ControlKind::Line, Make<CStatic>, SS_ETCHEDHORZ},
    {ControlKind::Placeholder, Make<CStatic>, SS_LEFT},
    {ControlKind::Group, Make<CStatic>, SS_GROUPBOX},
    {ControlKind::Button, Make<CButton>, WS_TABSTOP, {{Default, BS_DEFPUSHBUTTON}, {Multiline, BS_MULTILINE}}},
    {ControlKind::CheckBox,
     Make<CButton>,
     WS_TABSTOP | BS_AUTOCHECKBOX,
     {{PushLike, BS_PUSHLIKE}, {Multiline, BS_MULTILINE}}},
    {ControlKind::Radio,
     Make<CButton>,
     WS_TABSTOP | BS_AUTORADIOBUTTON,
     {{PushLike, BS_PUSHLIKE}, {Multiline, BS_MULTILINE}}},
    {ControlKind::Edit,
     Make<CEdit>,
     field,
     {{Center, ES_CENTER},
      {Right, ES_RIGHT},
      {Multiline, ES_MULTILINE},
      {ReadOnly, ES_READONLY},
      {Password, ES_PASSWORD},
      {Number, ES_NUMBER},
      {NoIme, ES_NOIME}}},
    {ControlKind::Spin, Make<CSpinButtonCtrl>, UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ARROWKEYS},
    {ControlKind::Combo,
     Make<CComboBox>,
     field,
     {{Editable, CBS_DROPDOWN, CBS_DROPDOWNLIST}, {OwnerDraw, CBS_OWNERDRAWFIXED}}},
    {ControlKind::ListBox,
     Make<CListBox>,
     field,
     {{MultiSelect, LBS_EXTENDEDSEL}, {OwnerDraw, LBS_OWNERDRAWFIXED}, {ReadOnly, LBS_NOSEL}}},
    {ControlKind::CheckList, Make<CCheckListBox>, field, {{OwnerDraw, LBS_OWNERDRAWFIXED}}},
    {ControlKind::ListView,
     Make<CListCtrl>,
     field,
     {{Report, LVS_REPORT, LVS_LIST}, {MultiSelect, 0, LVS_SINGLESEL}, {Editable, LVS_EDITLABELS}}},
    {ControlKind::Tree, Make<CTreeCtrl>, field, {{Editable, TVS_EDITLABELS}}},
    {ControlKind::Tabs, Make<CTabCtrl>, WS_TABSTOP},
    {ControlKind::Progress, Make<CProgressCtrl>, 0},
    {ControlKind::TimePicker, Make<CDateTimeCtrl>, field | DTS_TIMEFORMAT},
};

// For a label with Center but not Multiline, its table yields SS_CENTER | SS_CENTERIMAGE: a row
// can add a style whether its flag is set or not.
DWORD StyleByFlags(const DialogControl& entry, const std::vector<FlagStyle>& table)
{
    DWORD style = 0;
    for (const FlagStyle& row : table)
        style |= entry.Has(row.flag) ? row.with : row.without;
    return style;
}

}  // namespace

std::unique_ptr<CControl> CreateDialogControl(const DialogControl& entry, CWnd& dialog)
{
    constexpr int unit = pixelsPerDialogUnit;
    const Kind& kind = *std::ranges::find(kinds, entry.kind, &Kind::kind);
    const DWORD style =
        WS_CHILD | kind.style | StyleByFlags(entry, commonStyles) | StyleByFlags(entry, kind.flagStyles);
    const CRect rect(CPoint(entry.x * unit, entry.y * unit), CSize(entry.width * unit, entry.height * unit));
    // A placeholder is transparent: the window that will fill its room is made later, and so lies below it.
    const DWORD exStyle = entry.kind == ControlKind::Placeholder ? WS_EX_TRANSPARENT : 0;

    // The object comes first, and CreateEx then makes its window as a child of `dialog`. The
    // caller owns the object.
    std::unique_ptr<CControl> control = kind.make();
    control->CreateEx(exStyle, nullptr, entry.text, style, rect, &dialog, entry.id);
    control->SetIconId(entry.picture);
    return control;
}
