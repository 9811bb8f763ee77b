/*
 * Shows a symbol list in a quote table and lets the user choose which list that is. The table's
 * own settings hold the current list, and the combo box only mirrors it: a choice in the box is
 * sent to the table, and FillLists selects whatever the table then reports. Rows that are chosen
 * in the table travel the other way, through the ancestor page's two listeners. Changes to the
 * lists arrive as login events and refill the box by a posted message.
 */
#include "trade/minitrade/MiniTradeUDQuoteWnd.h"

#include "app/StockMgrUtil.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/login/LoginTypes.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/controls/ComboBox.h"
#include "trade/reports/ToolRow.h"

namespace {

constexpr UINT IDD_WATCH_LIST = 25196, IDD_HOLDINGS = 25197;
constexpr const char* firstColumnSet = "_1";
constexpr UINT WM_LISTS_CHANGED = WM_USER + 500;

// A quote table outside a page. Symbols that the user chooses go to its parent window.
class CMiniTradeQuotePaneWnd : public CQuotePaneWnd {
protected:
    void OnRowSelected() override { Tell(Page().m_onRowSelected); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnOpenRow() { Tell(Page().m_onRowOpened); }
    void OnContextMenu() {}  // no menu here: that of the base class is for panes of a page
    // For Enter the table claims the key, since the dialog would otherwise take it for its default
    // button and OnOpenRow would not see it. For other keys it asks just for the arrows, so Tab
    // still moves the focus within the dialog.
    UINT OnGetDlgCode(WPARAM key, LPARAM) { return key == VK_RETURN ? DLGC_WANTALLKEYS : DLGC_WANTARROWS; }

    // The result is dereferenced unchecked, so this table may only be created below a
    // CMiniTradeUDQuoteWnd.
    CMiniTradeUDQuoteWnd& Page() const { return *FindAncestor<CMiniTradeUDQuoteWnd>(); }

    void Tell(const std::function<void(const CStockKey&)>& listener) const
    {
        // The cursor may stand on no symbol, for example in an empty list; then the listener isn't
        // called. The listener itself must be set, because calling an empty std::function throws.
        if (const CStockKey* symbol = GetRows().GetStockKey(GetRows().GetCursor()))
            listener(*symbol);
    }
};

// Entries here replace those of the base class for the same message; other messages go on to the
// base map.
const MessageMap CMiniTradeQuotePaneWnd::s_messages{
    &CQuotePaneWnd::s_messages,
    {
        {Command{PaneCommand::OpenTrendPage}, &CMiniTradeQuotePaneWnd::OnOpenRow},
        {WM_CONTEXTMENU, &CMiniTradeQuotePaneWnd::OnContextMenu},
        {WM_GETDLGCODE, &CMiniTradeQuotePaneWnd::OnGetDlgCode},
    }};

}  // namespace

const MessageMap CMiniTradeUDQuoteWnd::s_messages{
    &CMiniTradeBaseWnd::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, ID_LISTS}, &CMiniTradeUDQuoteWnd::OnListChosen},
        {Command{ID_EDIT_SYMBOLS}, &CMiniTradeUDQuoteWnd::OnEditSymbols},
        {Command{ID_EDIT_COLUMNS}, &CMiniTradeUDQuoteWnd::OnEditColumns},
        {Command{ID_FIT_COLUMNS}, &CMiniTradeUDQuoteWnd::OnFitColumns},
        {WM_LOGIN_EVENT, &CMiniTradeUDQuoteWnd::OnListsChanged},
        {WM_LISTS_CHANGED, &CMiniTradeUDQuoteWnd::FillLists},
        {WM_SIZE, &CMiniTradeUDQuoteWnd::RecalcLayout},
    }};

CMiniTradeUDQuoteWnd::CMiniTradeUDQuoteWnd(ListType type)
    : m_type(type)
    , m_table(std::make_unique<CMiniTradeQuotePaneWnd>())
{
}

CMiniTradeUDQuoteWnd::~CMiniTradeUDQuoteWnd()
{
    // Has to happen before DestroyWindow, while m_hWnd still names the window that Create
    // registered.
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    DestroyWindow();  // destroyed here, because m_table uses this object until its window is gone
}

bool CMiniTradeUDQuoteWnd::Create(CWnd& parent, const std::optional<CListID>& list)
{
    const bool isHoldings = m_type == ListType::Holdings;
    auto settings = std::make_unique<CQuoteModeData>();
    // The list is settled before the table exists, because the table is created from these
    // settings.
    settings->m_listID = list.value_or(CListID(m_type, isHoldings ? ALL_HOLDINGS_LIST_ID : FIRST_SYSTEM_LIST_ID));
    settings->m_titleListID = firstColumnSet;
    settings->m_showTitle = false;
    const auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Quote);
    tab->AddModeData(std::move(settings));
    // The dialog comes first, as it is the table's parent. If either window can't be made, the
    // page isn't registered for notifications.
    if (!CDialog::Create(isHoldings ? IDD_HOLDINGS : IDD_WATCH_LIST, &parent) || !m_table->Create(this, {}, tab))
        return false;
    m_table->ShowWindow(SW_SHOWNA);
    m_table->InitialUpdate();
    AddTips({ID_EDIT_SYMBOLS, ID_EDIT_COLUMNS, ID_FIT_COLUMNS, ID_FONT_LARGER, ID_FONT_SMALLER});
    // Needs the finished table: FillLists asks it for the current list and then moves its window.
    FillLists();
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    return true;
}

CListID CMiniTradeUDQuoteWnd::GetList() const
{
    return m_table->GetSettings<CQuoteModeData>().m_listID;
}

void CMiniTradeUDQuoteWnd::ShowList(const CListID& list)
{
    SendList(*m_table, list);
    // Brings the box into line with the table, since this change did not come from the box.
    FillLists();
}

void CMiniTradeUDQuoteWnd::SetActive(bool isShown)
{
    m_table->SetTabActive(isShown);
}

void CMiniTradeUDQuoteWnd::SetFontSize(int size)
{
    m_table->GetSettings<CQuoteModeData>().m_font.SetSize(size);
    // The table is told after its settings hold the new size, so that it can pick the size up from
    // there.
    m_table->OnFontChanged();
    m_table->OnColorSetChanged();
}

void CMiniTradeUDQuoteWnd::OnListChosen()
{
    // GetCurSel gives -1 if nothing is selected. Other values index m_listIds, which FillLists
    // fills in step with the box.
    if (const int item = GetDlgItemAs<CComboBox>(ID_LISTS)->GetCurSel(); item >= 0)
        SendList(*m_table, {m_type, m_listIds[item]});
}

void CMiniTradeUDQuoteWnd::OnEditSymbols()
{
    m_table->SendMessage(WM_COMMAND, CQuotePaneWnd::ID_EDIT_LISTS);
}

void CMiniTradeUDQuoteWnd::OnEditColumns()
{
    // The guard is declared in the condition so that it lives until the dialog has closed.
    if (CSingleDBChecker guard; guard.Check(this))
        DoTitleListUI(GetStockMgr()->GetTitleMgr(), this,
                      CString(m_table->GetSettings<CQuoteModeData>().m_titleListID));
}

void CMiniTradeUDQuoteWnd::OnFitColumns()
{
    m_table->SendMessage(WM_COMMAND, CQuotePaneWnd::ID_FIT_COLUMNS);
}

// Fills the box with the changed lists, but only after this call: the table may first have to replace a list that was
// deleted.
void CMiniTradeUDQuoteWnd::OnListsChanged()
{
    PostMessage(WM_LISTS_CHANGED);
}

void CMiniTradeUDQuoteWnd::FillLists()
{
    CComboBox& box = *GetDlgItemAs<CComboBox>(ID_LISTS);
    // An open box isn't refilled under the user's hand. Box and m_listIds are then both left as
    // they were, so a choice made now still finds its id.
    if (box.GetDroppedState())
        return;
    box.ResetContent();
    m_listIds.clear();
    for (const CSymbolList& list : GetStockMgr()->GetSymbolListMgr().GetLists(m_type)) {
        m_listIds.push_back(list.id);
        // Compares type and id with the table's list. SetCurSel sends no CBN_SELCHANGE, so the
        // selection made here doesn't come back to OnListChosen. If no list matches, the box shows
        // none as selected.
        if (const int item = box.AddString(list.GetDispName()); CListID(m_type, list.id) == GetList())
            box.SetCurSel(item);
    }
    RecalcLayout();
}

void CMiniTradeUDQuoteWnd::RecalcLayout()
{
    CRect room = GetClientRect();
    ArrangeToolRow(*this, room, {ID_LISTS},
                   {ID_FONT_SMALLER, ID_FONT_LARGER, ID_FIT_COLUMNS, ID_EDIT_COLUMNS, ID_EDIT_SYMBOLS});
    // The table gets the room that remains beside the tool row.
    m_table->MoveWindow(room);
}
