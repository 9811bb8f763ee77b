/*
 * Edits the parameters of one indicator, showing just the controls that its layout asks for.
 * ShowIndicator takes a working copy into m_id and m_params and fills the controls from it;
 * ReadParams builds a new set from the controls, with the copy as fallback. The symbol or info
 * item is different: its code lives in m_params.text, while the box shows a readable text for it.
 * OnOK checks the rows, settles a typed symbol and only then writes to m_sub, so cancelling leaves
 * the indicator as it was.
 */
#include "panes/kline/dialogs/IndicatorPanelDlg.h"

#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/lists/editors/ListEditors.h"
#include "platform/controls/ComboBox.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/InfoLists.h"

namespace {

constexpr UINT IDS_SHOW_RSV = 23414;       // 顯示RSV
constexpr UINT IDS_SEARCH_SYMBOL = 43610;  // 商品查詢

// The first of a run of ids: row or box n has the first id plus n, so the dialog templates must
// number these controls without gaps.
constexpr int IDC_FIRST_SPIN = 26109;
constexpr int IDC_FIRST_SWITCH = 1216;
constexpr int IDC_RSV_SWITCH = 1219;
constexpr int IDC_CODE = 1125;
constexpr int IDC_SEARCH = 1104;
constexpr int IDC_SEARCH_KEY = 1156;

// ReadParams puts this into the slots of params.params that neither a row nor an option fills.
constexpr int UNUSED_PARAMETER = 2;

// A check box that switches one of the indicator's lines.
constexpr struct LineSwitch {
    UINT option;
    int control;
    int line;
    bool isAlsoText = false;  // the box's state is also stored in params.text, as "1" or "0"
} lineSwitches[] = {
    {ParamOption::RowSwitches, IDC_FIRST_SWITCH, 0},
    {ParamOption::RowSwitches, IDC_FIRST_SWITCH + 1, 1},
    {ParamOption::RowSwitches, IDC_FIRST_SWITCH + 2, 2},
    {ParamOption::RowSwitches | ParamOption::RsvLine, IDC_RSV_SWITCH, 3},
    {ParamOption::CloseLine, 1220, 1},
    {ParamOption::BandLine, 1221, 2, true},
    {ParamOption::DayTradeLine, 1222, 0, true},
};

// Two radio buttons that make a parameter 1 or 2.
constexpr struct RadioPair {
    // The second button must have the id after `first`: 1196 stands for value 1 and 1197 for value
    // 2.
    UINT option;
    int first;
    int parameter;
} radioPairs[] = {
    {ParamOption::JFormula, 1196, 3},
    {ParamOption::Symbol, 1206, 0},
};

// A list from which the user chooses a limit for shareholdings, in lots. Parameter 0 stores the chosen line, and
// params.text the range, such as "400,9999".
const struct ThresholdList {
    // The position in `lots` is what gets saved as parameter 0, so reordering the numbers or
    // inserting one before the end would change the meaning of saved settings.
    UINT option;
    int control;
    int firstLabel;
    std::vector<int> lots;
    const char* rangeFormat;
} thresholdLists[] = {
    {ParamOption::HoldersAbove, 26139, 1158, {400, 600, 800, 1000}, "%d,9999"},
    {ParamOption::HoldersBelow, 26140, 1160, {400, 200, 100}, "0,%d"},
};

}  // namespace

// clang-format off
const MessageMap CIndicatorPanelDlg::s_messages{&CDialog::s_messages, {
    {Command{IDC_SEARCH},                  &CIndicatorPanelDlg::OnSymbolSearch},
    {ControlEvent{EN_KILLFOCUS, IDC_CODE}, &CIndicatorPanelDlg::OnSymbolKillFocus},
}};
// clang-format on

CIndicatorPanelDlg::CIndicatorPanelDlg(UINT templateId, int symbolLabelId, const CKChartSubSetting& sub, CWnd* parent)
    : CDialog(templateId, parent)
    , m_symbolLabelId(symbolLabelId)
    , m_sub(sub)
{
}

BOOL CIndicatorPanelDlg::PreTranslateMessage(MSG* message)
{
    // Alt+X opens the search from any control of the dialog. It is swallowed even if the layout
    // has neither a symbol nor an info item, in which case OnSymbolSearch does nothing.
    if (message->message == WM_SYSKEYDOWN && message->wParam == 'X') {
        OnSymbolSearch();
        return TRUE;
    }
    const bool isEnter = message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
    // Enter in the code box would otherwise press the default button and close the dialog. Here it
    // just looks up the typed symbol, and the user can go on editing.
    if (isEnter && message->hwnd == HandleOf(GetDlgItem(IDC_CODE)) && GetLayout().Has(ParamOption::Symbol)) {
        ResolveTypedSymbol();
        return TRUE;
    }
    return CDialog::PreTranslateMessage(message);
}

void CIndicatorPanelDlg::ShowIndicator(int id, const TADefaultParams& params)
{
    // Id and parameters are stored first, because the three functions below read them.
    // ShowSymbolGroup may also fill in a default for an empty m_params.text.
    m_id = id;
    m_params = params;
    ShowRows();
    ShowOptions();
    ShowSymbolGroup();
}

TADefaultParams CIndicatorPanelDlg::ReadParams() const
{
    const std::vector<ParamRow>& rows = GetLayout().rows;
    TADefaultParams params = m_params;
    params.params.fill(UNUSED_PARAMETER);
    // A row whose text cannot be read keeps its former value, so this function does not report bad
    // input; CheckRows does. With two rows reading 5 and 10, the slots become 5, 10, 2, 2 and so
    // on.
    for (int row = 0; row < std::ssize(rows); ++row)
        params.params[row] = ReadRow(row, rows[row].entry).value_or(m_params.params[row]);
    // Comes after the rows because options write to the same slots: a radio pair may set slot 3 or
    // 0, and a threshold list sets slot 0.
    ReadOptions(params);
    return params;
}

// Has to run before ShowIndicator, which shows values through the spin controls attached here and
// selects lines in the combo boxes filled here.
BOOL CIndicatorPanelDlg::OnInitDialog()
{
    for (int row = 0; row < ROWS; ++row)
        m_spins[row].SubclassDlgItem(IDC_FIRST_SPIN + row, this);
    m_tips.Create(this);
    m_tips.AddTool(GetDlgItem(IDC_SEARCH), LoadString(IDS_SEARCH_SYMBOL));
    for (const ThresholdList& list : thresholdLists)
        for (const int lots : list.lots)
            GetDlgItemAs<CComboBox>(list.control)->AddString(std::to_string(lots));
    return CDialog::OnInitDialog();
}

void CIndicatorPanelDlg::OnOK()
{
    // Numbers are checked first, so a bad one is refused before a symbol search can open. The
    // symbol must be settled before ReadParams, which takes the code from m_params.text.
    if (!CheckRows() || !ResolveTypedSymbol())
        return;
    TADefaultParams params = ReadParams();
    // The dialog offers no control for this value, so it is carried over from the current settings
    // of the indicator.
    params.labelShowType = m_sub.LabelShowType;
    m_sub.SetIndicatorID(m_id);
    m_sub.SetParams(params);
    EndDialog(IDOK);
}

void CIndicatorPanelDlg::OnSymbolSearch()
{
    // The search starts from what the user typed or, if the box is unchanged, from the current
    // code. TakeCode ignores an empty result, so the old code then stays.
    if (GetLayout().Has(ParamOption::Symbol))
        TakeCode(AskForSymbol(this, GetTypedSymbol().value_or(m_params.text)));
    else if (GetLayout().Has(ParamOption::InfoItem))
        if (const auto item = DoSearchIndi(this, FindTASpec(m_id)->data.list, m_params.text))
            TakeCode(item->code);
}

// Takes the typed code if it names exactly one symbol. Otherwise the search dialog is needed, which opens only after
// Enter or OK.
void CIndicatorPanelDlg::OnSymbolKillFocus()
{
    if (const std::optional<CString> typed = GetTypedSymbol())
        TakeCode(ResolveSymbolText(*typed));
}

void CIndicatorPanelDlg::ShowRows()
{
    const ParamLayout& layout = GetLayout();
    const bool hasSwitches = layout.Has(ParamOption::RowSwitches);
    for (int row = 0; row < ROWS; ++row) {
        const bool isUsed = row < std::ssize(layout.rows);
        // In a layout with row switches, the check box carries the row's caption and replaces the
        // label.
        ShowDlgItem(IDC_FIRST_LABEL + row, isUsed && !hasSwitches);
        ShowDlgItem(IDC_FIRST_VALUE + row, isUsed);
        ShowDlgItem(IDC_FIRST_SPIN + row, isUsed);
        // Rows past the end have no entry in layout.rows, so reading on would go out of range.
        if (!isUsed)
            continue;
        const auto& [labelId, entry] = layout.rows[row];
        SetDlgItemText((hasSwitches ? IDC_FIRST_SWITCH : IDC_FIRST_LABEL) + row, LoadString(labelId));
        entry.Show(m_spins[row], m_params.params[row]);
    }
}

void CIndicatorPanelDlg::ShowOptions()
{
    const ParamLayout& layout = GetLayout();
    if (layout.Has(ParamOption::RsvLine))
        SetDlgItemText(IDC_RSV_SWITCH, LoadString(IDS_SHOW_RSV));
    for (const LineSwitch& box : lineSwitches) {
        ShowDlgItem(box.control, layout.Has(box.option));
        CheckDlgButton(box.control, m_params.showLine[box.line]);
    }
    for (const RadioPair& pair : radioPairs) {
        ShowDlgItem(pair.first, layout.Has(pair.option));
        ShowDlgItem(pair.first + 1, layout.Has(pair.option));
        // The value 2 selects the second button and any other value the first: with parameter 3
        // equal to 2, button 1196 + 1 = 1197 is checked.
        CheckRadioButton(pair.first, pair.first + 1, pair.first + (m_params.params[pair.parameter] == 2));
    }
    for (const ThresholdList& list : thresholdLists) {
        for (const int control : {list.firstLabel, list.control, list.firstLabel + 1})
            ShowDlgItem(control, layout.Has(list.option));
        // A stored place outside the list falls back to the first line, so a line is selected
        // whenever ReadOptions uses it.
        const int place = m_params.params[0];
        GetDlgItemAs<CComboBox>(list.control)->SetCurSel(place >= 0 && place < std::ssize(list.lots) ? place : 0);
    }
}

void CIndicatorPanelDlg::ShowSymbolGroup()
{
    const bool isShown = GetLayout().Has(ParamOption::Symbol | ParamOption::InfoItem);
    for (const int control : {m_symbolLabelId, IDC_CODE, IDC_SEARCH, IDC_SEARCH_KEY})
        ShowDlgItem(control, isShown);
    // An info item cannot be typed, only picked through the search; a symbol can be both.
    GetDlgItemAs<CEdit>(IDC_CODE)->SetReadOnly(!GetLayout().Has(ParamOption::Symbol));
    if (GetLayout().Has(ParamOption::InfoItem) && m_params.text.empty())
        m_params.text = GetDefaultInfoName(FindTASpec(m_id)->data.list);
    SetDlgItemText(IDC_CODE, isShown ? GetCodeText() : CString());
}

// The entry is a parameter, not looked up from the row, so that CheckRows can pass one with a
// raised lower limit.
std::optional<int> CIndicatorPanelDlg::ReadRow(int row, const NumberEntry& entry) const
{
    return entry.Read(GetDlgItemText(IDC_FIRST_VALUE + row));
}

void CIndicatorPanelDlg::ReadOptions(TADefaultParams& params) const
{
    const ParamLayout& layout = GetLayout();
    for (const LineSwitch& box : lineSwitches) {
        if (!layout.Has(box.option))
            continue;
        params.showLine[box.line] = IsDlgButtonChecked(box.control);
        if (box.isAlsoText)
            params.text = params.showLine[box.line] ? "1" : "0";
    }
    for (const RadioPair& pair : radioPairs)
        if (layout.Has(pair.option))
            params.params[pair.parameter] = IsDlgButtonChecked(pair.first) ? 1 : 2;
    for (const ThresholdList& list : thresholdLists) {
        if (!layout.Has(list.option))
            continue;
        params.params[0] = GetDlgItemAs<CComboBox>(list.control)->GetCurSel();
        params.text = Format(list.rangeFormat, list.lots.at(params.params[0]));
    }
}

bool CIndicatorPanelDlg::CheckRows()
{
    const ParamLayout& layout = GetLayout();
    for (int row = 0; row < std::ssize(layout.rows); ++row) {
        // A copy, so that the raised limit holds for this check and the layout stays unchanged.
        NumberEntry entry = layout.rows[row].entry;
        // The first value becomes the lower limit of the second: after 10 in row 0, a 5 in row 1
        // is refused. Row 0 has passed its own check by then.
        if (row == 1 && layout.Has(ParamOption::SecondIsLonger))
            entry.lowest = ReadParams().params[0];
        if (!ReadRow(row, entry)) {
            entry.Refuse(*this, IDC_FIRST_VALUE + row);
            return false;
        }
    }
    return true;
}

CString CIndicatorPanelDlg::GetCodeText() const
{
    // A symbol without info text is shown by its bare code.
    if (GetLayout().Has(ParamOption::Symbol))
        return GetSymbolInfoText(m_params.text).value_or(m_params.text);
    return GetInfoItemName(m_params.text, FindTASpec(m_id)->data.list);
}

std::optional<CString> CIndicatorPanelDlg::GetTypedSymbol() const
{
    const CString typed = Trimmed(GetDlgItemText(IDC_CODE));
    // A box that still shows the text of the current code counts as untouched. Without this
    // comparison, that display text would be looked up as if the user had typed it.
    if (!GetLayout().Has(ParamOption::Symbol) || typed.empty() || typed == GetCodeText())
        return std::nullopt;
    return typed;
}

// True also if nothing new was typed, so OnOK can go on with the current code. After a failed
// search the typed text stays in the box, which gets the focus back.
bool CIndicatorPanelDlg::ResolveTypedSymbol()
{
    const std::optional<CString> typed = GetTypedSymbol();
    if (!typed || TakeCode(SearchSymbol(this, *typed)))
        return true;
    GotoDlgCtrl(GetDlgItem(IDC_CODE));
    return false;
}

bool CIndicatorPanelDlg::TakeCode(const std::optional<CString>& code)
{
    if (!code || code->empty())
        return false;
    // The code is stored before the box is filled, because GetCodeText reads it. Afterwards the
    // box equals that text, so GetTypedSymbol finds nothing left to resolve.
    m_params.text = *code;
    SetDlgItemText(IDC_CODE, GetCodeText());
    return true;
}
