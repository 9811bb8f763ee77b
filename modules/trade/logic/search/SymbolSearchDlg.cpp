// The dialogs in which CDealMgr lets the user find one symbol, or the two legs of a combination.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/search/SymbolChooser.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/Dialog.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_SYMBOL_SEARCH = 45600, IDD_OPTION_SEARCH = 45601;
constexpr UINT IDD_SPREAD_SEARCH = 45602, IDD_COMBINATION_SEARCH = 45603;
// A control's ID is its leg's base plus a CSymbolChooser::Control, so the first leg takes 1100 to
// 1106 and the second 1110 to 1116. The bases leave room for ten controls per leg.
constexpr int IDC_FIRST_LEG = 1100, IDC_SECOND_LEG = 1110, IDC_PROBLEM = 1120;

constexpr UINT IDS_SEARCH_STOCK = 45600;        // 選擇股票
constexpr UINT IDS_SEARCH_FUTURE = 45601;       // 選擇期貨
constexpr UINT IDS_SEARCH_OPTION = 45602;       // 選擇選擇權
constexpr UINT IDS_SEARCH_SPREAD = 45603;       // 選擇期貨價差
constexpr UINT IDS_SEARCH_COMBINATION = 45604;  // 選擇選擇權複式

struct SearchKind {
    UINT templateId, captionId;
    int symbolType;
};

// One class serves all five searches. The second chooser is always constructed, but it is started
// and read only if the caller passes a second choice. Both choices are held by reference, so they
// must outlive the modal Run, and they change only when OnOK accepts.
class CSymbolSearchDlg : public CDialog {
public:
    CSymbolSearchDlg(const SearchKind& kind, CWnd* owner, SymbolChoice& first, SymbolChoice* second = nullptr)
        : CDialog(kind.templateId, owner)
        , m_kind(kind)
        , m_first(first)
        , m_second(second)
        , m_firstChooser(*this, IDC_FIRST_LEG, kind.symbolType)
        , m_secondChooser(*this, IDC_SECOND_LEG, kind.symbolType)
    {
    }

    // Gives IDOK only after OnOK has written the choices; with another result the caller still has
    // its old ones.
    int Run() { return static_cast<int>(DoModal()); }

private:
    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // The ID tells the leg: 1102, the month of the first leg, refills the first list, and 1112 the
    // second.
    void OnNarrowed(UINT id) { (id < IDC_SECOND_LEG ? m_firstChooser : m_secondChooser).Refill(); }
    void OnRowDoubleClicked(NMLISTVIEW* click, LRESULT*);
    // A problem shown by the last OK, such as a missing side, may no longer hold once a side is
    // chosen.
    void OnSideChosen() { SetDlgItemText(IDC_PROBLEM, ""); }
    void TakeColors();

    // The template is the only mark of a spread. OnOK needs it, because a spread takes both sides
    // from the second leg.
    bool IsSpread() const { return m_kind.templateId == IDD_SPREAD_SEARCH; }

    const SearchKind m_kind;
    SymbolChoice& m_first;
    SymbolChoice* const m_second;
    CSymbolChooser m_firstChooser, m_secondChooser;
};

using enum CSymbolChooser::Control;

const MessageMap CSymbolSearchDlg::s_messages{
    &CDialog::s_messages,
    {
        {ControlEvent{EN_CHANGE, IDC_FIRST_LEG + Filter}, &CSymbolSearchDlg::OnNarrowed},
        {ControlEvent{CBN_SELCHANGE, IDC_FIRST_LEG + Month}, &CSymbolSearchDlg::OnNarrowed},
        {ControlEvent{CBN_SELCHANGE, IDC_SECOND_LEG + Month}, &CSymbolSearchDlg::OnNarrowed},
        {Command{IDC_FIRST_LEG + Call, IDC_FIRST_LEG + Put}, &CSymbolSearchDlg::OnNarrowed},
        {Command{IDC_SECOND_LEG + Call, IDC_SECOND_LEG + Put}, &CSymbolSearchDlg::OnNarrowed},
        {Notification{NM_DBLCLK, IDC_FIRST_LEG + List}, &CSymbolSearchDlg::OnRowDoubleClicked},
        {Command{IDC_FIRST_LEG + Buy, IDC_FIRST_LEG + Sell}, &CSymbolSearchDlg::OnSideChosen},
        {Command{IDC_SECOND_LEG + Buy, IDC_SECOND_LEG + Sell}, &CSymbolSearchDlg::OnSideChosen},
        {WM_SYSCOLORCHANGE, &CSymbolSearchDlg::TakeColors},
    }};

BOOL CSymbolSearchDlg::OnInitDialog()
{
    SetWindowText(LoadString(m_kind.captionId));
    m_firstChooser.Start(m_first);
    // WM_SYSCOLORCHANGE comes only when colors change, so the first color must be set here, once
    // the controls exist.
    TakeColors();
    if (m_second) {
        // If the caller has no second leg yet, its list starts at the symbol selected for the
        // first leg and moves one row on, so that the two legs do not begin as the same contract.
        // The first chooser must be started before this, because its selection is read here.
        const bool isOpen = m_second->id.empty();
        m_secondChooser.Start({.id = isOpen ? m_firstChooser.GetChoice().id : m_second->id, .side = m_second->side});
        if (isOpen)
            m_secondChooser.MoveChoice(1);
    }
    return TRUE;
}

// The up and down keys move through the list while the focus stays in the search field.
BOOL CSymbolSearchDlg::PreTranslateMessage(MSG* message)
{
    const bool isArrow = message->message == WM_KEYDOWN && (message->wParam == VK_UP || message->wParam == VK_DOWN);
    // Other keys, and arrows pressed in other controls, take the normal way; the list handles its
    // own arrows.
    if (!isArrow || message->hwnd != HandleOf(GetDlgItem(IDC_FIRST_LEG + Filter)))
        return CDialog::PreTranslateMessage(message);
    m_firstChooser.MoveChoice(message->wParam == VK_UP ? -1 : 1);
    // TRUE marks the key as used up, so that the edit field does not move its caret as well.
    return TRUE;
}

// Checks the choices and closes the dialog only if all checks pass. Each failed check returns
// early, leaving the dialog open and the caller's choices as they were. Both results are therefore
// written at the very end, after the last check.
void CSymbolSearchDlg::OnOK()
{
    SymbolChoice first = m_firstChooser.GetChoice();
    // With a single leg this stays empty and still goes to HasEnded below, which must return false
    // for an empty ID, or no single symbol could be accepted.
    const SymbolChoice second = m_second ? m_secondChooser.GetChoice() : SymbolChoice();
    if (first.id.empty())
        return;
    if (COrderUtil::HasEnded(first.id) || COrderUtil::HasEnded(second.id))
        return SetDlgItemText(IDC_PROBLEM, COrderUtil::OrderCheckErrorString(ORDER_ENDED));
    if (m_second) {
        // In a spread the user's side belongs to the second leg: if that is bought, the first is
        // sold. Whatever Opposite makes of a missing side, the check below also tests the second
        // leg and reports it.
        if (IsSpread())
            first.side = COrderUtil::Opposite(second.side);
        CString problem = COrderUtil::FindLegsProblem(first.id, second.id);
        // A missing side is reported only if the legs themselves fit, so the user sees one problem
        // at a time.
        if (problem.empty() && (first.side == NyT_BS::None || second.side == NyT_BS::None))
            problem = COrderUtil::OrderCheckErrorString(ORDER_NO_SIDE);
        if (!problem.empty())
            return SetDlgItemText(IDC_PROBLEM, problem);
        *m_second = second;
    }
    m_first = first;
    EndDialog(IDOK);
}

void CSymbolSearchDlg::OnRowDoubleClicked(NMLISTVIEW* click, LRESULT*)
{
    // A double click below the last row has an item of -1. With two legs it does not close the
    // dialog, because the other leg may still have to be chosen.
    if (!m_second && click->iItem >= 0)
        OnOK();
}

void CSymbolSearchDlg::TakeColors()
{
    GetDlgItemAs<CStatic>(IDC_PROBLEM)->SetTextColor(GetTheme().state);
}

}  // namespace

// The choice goes both ways: its ID and side set the start of the list, and after IDOK it holds
// what the user selected. Deal types other than the two named here search the ordinary stocks.
int CDealMgr::SymbolDlgSearchStock(CWnd* owner, SymbolChoice& stock, int dealType)
{
    const int symbolType = dealType == NyT_DEAL::Emerging       ? SymbolType::EmergingStock
                           : dealType == NyT_DEAL::SubBrokerage ? SymbolType::ForeignStock
                                                                : SymbolType::Stock;
    return CSymbolSearchDlg({IDD_SYMBOL_SEARCH, IDS_SEARCH_STOCK, symbolType}, owner, stock).Run();
}

int CDealMgr::SymbolDlgSearchFuture(CWnd* owner, SymbolChoice& future)
{
    return CSymbolSearchDlg({IDD_SYMBOL_SEARCH, IDS_SEARCH_FUTURE, SymbolType::Futures}, owner, future).Run();
}

int CDealMgr::SymbolDlgSearchOption(CWnd* owner, SymbolChoice& option)
{
    return CSymbolSearchDlg({IDD_OPTION_SEARCH, IDS_SEARCH_OPTION, SymbolType::Option}, owner, option).Run();
}

// The user's side is taken for `farMonth`; OnOK gives `nearMonth` the opposite one.
int CDealMgr::SymbolDlgSearchFutureM(CWnd* owner, SymbolChoice& nearMonth, SymbolChoice& farMonth)
{
    const SearchKind kind{IDD_SPREAD_SEARCH, IDS_SEARCH_SPREAD, SymbolType::Futures};
    return CSymbolSearchDlg(kind, owner, nearMonth, &farMonth).Run();
}

int CDealMgr::SymbolDlgSearchOptionM(CWnd* owner, SymbolChoice& first, SymbolChoice& second)
{
    const SearchKind kind{IDD_COMBINATION_SEARCH, IDS_SEARCH_COMBINATION, SymbolType::Option};
    return CSymbolSearchDlg(kind, owner, first, &second).Run();
}

// For deal types with one leg, `second` is neither read nor changed.
int CDealMgr::SymbolDlgSearch(CWnd* owner, int dealType, SymbolChoice& first, SymbolChoice& second)
{
    switch (dealType) {
    case NyT_DEAL::Futures: return SymbolDlgSearchFuture(owner, first);
    case NyT_DEAL::Options: return SymbolDlgSearchOption(owner, first);
    case NyT_DEAL::FuturesCombination: return SymbolDlgSearchFutureM(owner, first, second);
    case NyT_DEAL::OptionCombination: return SymbolDlgSearchOptionM(owner, first, second);
    // The deal type is passed on, because the stock search still has to tell emerging and foreign
    // stocks from the others.
    default: return SymbolDlgSearchStock(owner, first, dealType);
    }
}
