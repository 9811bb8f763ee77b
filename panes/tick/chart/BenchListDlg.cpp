/*
 * Lets the user choose the symbols a chart is compared with, working on its own copy of the
 * benchmark list. Ticks in the list of offered symbols stay in the control until ReadOffered
 * fetches them, on a change of kind and on OK. The user's own symbols have one slot each; a typed
 * code is looked up on Enter, on leaving the field or on OK, and a found symbol is stored in the
 * slot and shown. OK closes the dialog only when all of this succeeds.
 */
#include "panes/tick/chart/BenchListDlg.h"

#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/MessageLoop.h"

namespace {

constexpr UINT IDD_BENCHMARKS = 353;
constexpr UINT IDS_RELATIVE = 23180;        // 繪製相對漲跌幅
constexpr UINT IDS_ABSOLUTE = 23181;        // 繪製絕對數值
constexpr UINT IDS_SAME_SYMBOL = 63723;     // 已經有相同的商品存在
constexpr UINT IDS_NOTHING_TICKED = 43516;  // 請選擇至少一個參考指標商品
constexpr UINT IDS_SEARCH = 43610;          // 商品查詢

constexpr UINT ID_DRAW = 1216;
constexpr UINT ID_KIND = 26139;
constexpr UINT ID_OFFERED = 26089;
constexpr UINT ID_OWN_GROUP = 1151;
constexpr UINT ID_OFFERED_GROUP = 1152;
// The controls of a slot are found by adding its index, so each group needs consecutive ids: slot
// 1 has 1218, 1123 and 1103.
constexpr UINT ID_FIRST_TICK = 1217;
constexpr UINT ID_FIRST_EDIT = 1122;
constexpr UINT ID_FIRST_SEARCH = 1102;
constexpr int SLOTS = CTickBenchmarkList::USER_SLOTS;

}  // namespace

const MessageMap CBenchListDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{ID_DRAW}, &CBenchListDlg::UpdateControls},
        {ControlEvent{CBN_SELCHANGE, ID_KIND}, &CBenchListDlg::OnKindChosen},
        {Command{ID_FIRST_SEARCH, ID_FIRST_SEARCH + SLOTS - 1}, &CBenchListDlg::OnSearch},
        {ControlEvent{EN_CHANGE, ID_FIRST_EDIT, ID_FIRST_EDIT + SLOTS - 1}, &CBenchListDlg::OnSlotTyped},
        {ControlEvent{EN_KILLFOCUS, ID_FIRST_EDIT, ID_FIRST_EDIT + SLOTS - 1}, &CBenchListDlg::OnSlotLeft},
    }};

CBenchListDlg::CBenchListDlg(bool draws, CTickBenchmarkList benchmarks, CWnd* parent)
    : CDialog(IDD_BENCHMARKS, parent)
    , m_draws(draws)
    , m_benchmarks(std::move(benchmarks))
{
}

void CBenchListDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, ID_KIND, m_kinds);
    DDX_Control(exchange, ID_OFFERED, m_offered);
}

BOOL CBenchListDlg::OnInitDialog()
{
    // Has to come first: it runs DoDataExchange, which connects m_kinds and m_offered to their
    // controls.
    CDialog::OnInitDialog();
    CheckDlgButton(ID_DRAW, m_draws);
    FillKindCombo();
    FillSymbolList();
    m_tips.Create(this);
    for (int slot = 0; slot < SLOTS; ++slot) {
        m_tips.AddTool(GetDlgItem(ID_FIRST_SEARCH + slot), LoadString(IDS_SEARCH));
        ShowSlot(slot);
    }
    // Remembered before UpdateLayout can enlarge the list, so that its normal place can be
    // restored.
    m_offeredRect = GetDlgItemRect(ID_OFFERED);
    UpdateLayout();
    UpdateControls();
    return TRUE;
}

void CBenchListDlg::FillKindCombo()
{
    for (const BenchmarkKind kind : {BenchmarkKind::Relative, BenchmarkKind::Absolute}) {
        if (m_benchmarks.GetOffered(kind).empty())
            continue;
        const int item = m_kinds.AddString(LoadString(kind == BenchmarkKind::Relative ? IDS_RELATIVE : IDS_ABSOLUTE));
        // A kind without symbols gets no item, so an item's index doesn't tell its kind; the item
        // data does.
        m_kinds.SetItemData(item, static_cast<int>(kind));
        if (kind == m_benchmarks.kind)
            m_kinds.SetCurSel(item);
    }
}

// Hides the fields for the user's own symbols while absolute values are compared, and gives their room to the list.
void CBenchListDlg::UpdateLayout()
{
    const bool hasSlots = m_benchmarks.kind == BenchmarkKind::Relative;
    ShowDlgItem(ID_OWN_GROUP, hasSlots);
    ShowDlgItem(ID_OFFERED_GROUP, hasSlots);
    for (int slot = 0; slot < SLOTS; ++slot) {
        for (const UINT first : {ID_FIRST_TICK, ID_FIRST_EDIT, ID_FIRST_SEARCH})
            ShowDlgItem(first + slot, hasSlots);
    }
    // Without slots the list covers the area of both group boxes, which are hidden then.
    m_offered.MoveWindow(hasSlots ? m_offeredRect : GetDlgItemRect(ID_OFFERED_GROUP) | GetDlgItemRect(ID_OWN_GROUP));
}

void CBenchListDlg::UpdateControls()
{
    const bool draws = IsDlgButtonChecked(ID_DRAW);
    m_kinds.EnableWindow(draws && m_kinds.GetCount() > 1);
    m_offered.EnableWindow(draws);
    for (int slot = 0; slot < SLOTS; ++slot) {
        for (const UINT first : {ID_FIRST_TICK, ID_FIRST_EDIT, ID_FIRST_SEARCH})
            EnableDlgItem(first + slot, draws);
    }
}

void CBenchListDlg::FillSymbolList()
{
    m_offered.ResetContent();
    // The rows must keep the order of GetOffered, because ReadOffered matches them by index.
    for (const BenchmarkEntry& entry : m_benchmarks.GetOffered(m_benchmarks.kind))
        m_offered.SetCheck(m_offered.AddString(GetSymbolDisplayText(entry.symbol)), entry.ticked);
}

void CBenchListDlg::ReadOffered()
{
    int index = 0;
    for (BenchmarkEntry& entry : m_benchmarks.GetOffered(m_benchmarks.kind))
        entry.ticked = m_offered.GetCheck(index++) == BST_CHECKED;
}

void CBenchListDlg::OnKindChosen()
{
    // Must run before the kind changes, since it stores the ticks under the current kind.
    ReadOffered();
    m_benchmarks.kind = static_cast<BenchmarkKind>(m_kinds.GetItemData(m_kinds.GetCurSel()));
    FillSymbolList();
    UpdateLayout();
    UpdateControls();
}

void CBenchListDlg::ShowSlot(int slot)
{
    const BenchmarkEntry entry = m_benchmarks.own[slot];
    SetDlgItemText(ID_FIRST_EDIT + slot, GetSymbolInfoText(entry.symbol).value_or(""));
    // Set after the text: changing the text triggers OnSlotTyped, which ticks any field that isn't
    // empty.
    CheckDlgButton(ID_FIRST_TICK + slot, entry.ticked);
}

void CBenchListDlg::OnSlotTyped(UINT edit)
{
    CheckDlgButton(ID_FIRST_TICK + (edit - ID_FIRST_EDIT), !GetDlgItemText(edit).empty());
}

// Looks up the typed code when its field loses the focus, except to OK, Cancel or the field's own search button.
void CBenchListDlg::OnSlotLeft(UINT edit)
{
    // A search or message box opened during a lookup takes the focus from the field; without this
    // check that would start a second lookup.
    if (m_isReadingSlot)
        return;
    // Posted, because the focus has not reached its new window yet while EN_KILLFOCUS is handled.
    PostCall(m_hWnd, [this, slot = static_cast<int>(edit - ID_FIRST_EDIT)] {
        const CWnd* next = GetFocus();
        // A focus outside the dialog counts as Cancel, so switching to another window starts no
        // lookup.
        const UINT id = IsChild(next) ? next->GetDlgCtrlID() : IDCANCEL;
        if (id != IDCANCEL && id != IDOK && id != ID_FIRST_SEARCH + slot && !m_isReadingSlot)
            ReadSlot(slot);
    });
}

// Enter in a symbol field looks up the code that was typed there.
BOOL CBenchListDlg::PreTranslateMessage(MSG* message)
{
    for (int slot = 0; slot < SLOTS; ++slot) {
        if (message->message == WM_KEYDOWN && message->wParam == VK_RETURN
            && FromHandle(message->hwnd) == GetDlgItem(ID_FIRST_EDIT + slot)) {
            ReadSlot(slot);
            // The message ends here; otherwise Enter would also press the default button.
            return TRUE;
        }
    }
    return CDialog::PreTranslateMessage(message);
}

void CBenchListDlg::OnSearch(UINT button)
{
    const ScopedValue reading(m_isReadingSlot, true);
    const int slot = static_cast<int>(button - ID_FIRST_SEARCH);
    const CString typed = GetDlgItemText(ID_FIRST_EDIT + slot);
    // A text that still equals that of the stored symbol isn't a search term, so the search then
    // starts empty.
    const bool isSettled = typed == GetSymbolInfoText(m_benchmarks.own[slot].symbol);
    // Set before TakeSymbol, whose ShowSlot copies the tick to the check box.
    m_benchmarks.own[slot].ticked = true;
    TakeSymbol(slot, AskForSymbol(this, isSettled ? CString() : typed));
}

bool CBenchListDlg::TakeSymbol(int slot, const std::optional<CString>& symbol)
{
    if (!symbol)
        return false;
    for (int other = 0; other < SLOTS; ++other) {
        // Compares displayed texts. On a match the slot's entry isn't given the symbol.
        if (other != slot && GetDlgItemText(ID_FIRST_EDIT + other) == GetSymbolInfoText(*symbol)) {
            ShowMessageBoxById(this, IDS_SAME_SYMBOL);
            return false;
        }
    }
    m_benchmarks.own[slot].symbol = *symbol;
    ShowSlot(slot);
    return true;
}

// Reads the code typed in field `slot`. If no symbol is found, the focus goes back there.
bool CBenchListDlg::ReadSlot(int slot)
{
    const ScopedValue reading(m_isReadingSlot, true);
    const CString typed = Trimmed(GetDlgItemText(ID_FIRST_EDIT + slot));
    // The slot is cleared first, so a failed lookup leaves no old symbol behind. The tick is taken
    // from the check box, and only if there is text.
    m_benchmarks.own[slot] = {{}, !typed.empty() && IsDlgButtonChecked(ID_FIRST_TICK + slot)};
    // An empty field is a valid answer and counts as success.
    if (typed.empty() || TakeSymbol(slot, SearchSymbol(this, typed)))
        return true;
    GotoDlgCtrl(GetDlgItem(ID_FIRST_EDIT + slot));
    return false;
}

void CBenchListDlg::OnOK()
{
    m_draws = IsDlgButtonChecked(ID_DRAW);
    ReadOffered();
    const bool hasSlots = m_benchmarks.kind == BenchmarkKind::Relative;
    // Slots matter only for relative values; otherwise their fields are hidden. The first one that
    // fails keeps the dialog open, with the focus in its field.
    for (int slot = 0; hasSlots && slot < SLOTS; ++slot) {
        if (!ReadSlot(slot))
            return;
    }
    // Checked after the ticks and slots have been read into m_benchmarks. With drawing switched
    // off, an empty choice is accepted.
    if (m_draws && m_benchmarks.GetTickedSymbols().empty())
        ShowMessageBoxById(this, IDS_NOTHING_TICKED);
    else
        CDialog::OnOK();
}
