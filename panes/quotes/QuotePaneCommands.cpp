// The commands of a quote table. While the dialog of a command is open, the pane may be destroyed.

#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/ListCategories.h"
#include "modules/lists/editors/ListEditors.h"
#include "panekit/framework/SymbolMenu.h"
#include "panes/effect/warrants/EffectChartWnd.h"
#include "panes/quotes/FQuoteTitle.h"
#include "panes/quotes/QuoteListEditor.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/menus/Menu.h"

namespace {

// The symbol fills the first place and the list's name the second; OnDeleteSymbol passes them in
// this order.
constexpr UINT IDS_ASK_DELETE_SYMBOL = 21970;  // 確定將 %s 自「%s」刪除嗎?

// Lists in a menu have numbers above all commands: the menu would otherwise show a command's icon beside a list.
constexpr UINT FIRST_LIST_ITEM = 60000;

// The lists of the category that holds `list`; the user's lists when no category does.
std::vector<CListID> SiblingsOf(const CListID& list)
{
    const CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const std::vector<ListCategory> categories = GetListCategories(lists, Rankings::Yes);
    if (categories.empty())
        return {};
    // A list that is found nowhere has a negative category; max turns it into 0, which is a valid
    // index because the empty case has returned above.
    return categories[std::max(FindListPlace(categories, lists, list).category, 0)].lists;
}

}  // namespace

void CQuotePaneWnd::OnUpdateCommand(CCmdUI* item)
{
    item->Enable(IsCommandEnabled(item->m_nID));
    // The commands for the number of grids need consecutive ids: with 3 grids, the item
    // ID_ONE_GRID + 2 gets the mark. OnGridCount calculates the other way round.
    if (item->m_nID == ID_SHOW_TITLE)
        item->SetCheck(Settings().m_showTitle);
    else if (item->m_nID == ID_WARRANT_RETURNS)
        item->SetCheck(m_warrantChart != nullptr);
    else if (item->m_nID >= ID_ONE_GRID && item->m_nID <= ID_FIVE_GRIDS)
        item->SetRadio(item->m_nID == ID_ONE_GRID + Settings().m_gridCount - 1);
}

void CQuotePaneWnd::OnListNameClicked()
{
    if (m_rows->GetList().CanEdit())
        OnEditLists();
    else
        OnChooseList();
}

void CQuotePaneWnd::OnChooseList()
{
    if (Settings().m_lockSymbol)
        return;
    // This is a copy, so the index that the menu returns still fits if the categories change while
    // the menu is open.
    const std::vector<CListID> siblings = SiblingsOf(Settings().m_listID);
    CMenu menu;
    // An item's id is FIRST_LIST_ITEM plus the list's index, so 60002 stands for siblings[2].
    // Names are escaped because a menu would take an "&" in them as the mark of a shortcut key.
    for (UINT id = FIRST_LIST_ITEM; const CListID& list : siblings)
        menu.AppendMenu(list == Settings().m_listID ? MF_CHECKED : MF_STRING, id++, EscapeMnemonics(list.GetName()));

    const CRect bar = m_titleBar.GetWindowRect();
    // With TPM_RETURNCMD the chosen id is returned and not sent as a command; 0 means that the
    // menu was closed without a choice.
    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY, bar.left, bar.bottom, this);
    if (chosen == 0 || !OnListSync(siblings[chosen - FIRST_LIST_ITEM], {}))
        return;
    RefreshActiveFrame();
    BroadcastSymbolList();
    SelectRow(0);
}

void CQuotePaneWnd::OnEditLists()
{
    // The guard is declared in the condition so that it lives until the editor returns. The list's
    // id is copied, because the settings may go away with the pane meanwhile.
    if (CSingleDBChecker guard; guard.Check(this))
        DoSymbolListUI(GetStockMgr()->GetSymbolListMgr(), this, CString(Settings().m_listID.GetID()));
}

void CQuotePaneWnd::OnEditSymbols()
{
    // The command is tested before the guard, so guard.Check runs only for a list that can be
    // edited.
    if (CSingleDBChecker guard; IsCommandEnabled(ID_EDIT_SYMBOLS) && guard.Check(this)) {
        CQuoteListEditor editor = MakeListEditor();
        // The editor is a local object that shares the rows, and nothing of the pane is used after
        // DoModal, so the pane may close under the dialog.
        CSymbolEditDlg(editor, this).DoModal();
    }
}

void CQuotePaneWnd::OnDeleteSymbol()
{
    if (!IsCommandEnabled(ID_DELETE_SYMBOL))
        return;
    CQuoteListEditor editor = MakeListEditor();
    const CString symbol = editor.GetCursor().symbol;
    const CString question = Format(LoadString(IDS_ASK_DELETE_SYMBOL), GetSymbolDisplayText(symbol, ShownId::Yes),
                                    m_rows->GetList().GetName());
    // The cursor or the list may have changed while the question was open. The symbol is compared
    // again, so that only the one named in the question is deleted.
    if (AskAlone(*this, [&] { return AskUser(this, question); }) && editor.GetCursor().symbol == symbol)
        editor.DeleteCursorSymbol();
}

// Returns the symbol that a command is for: that of the open menu, or else the one at the cursor. The menu's symbol may
// have left the list meanwhile, like a holding that was sold.
CString CQuotePaneWnd::GetCommandSymbol() const
{
    return m_menuSymbol.empty() ? CString(m_rows->GetSymbolID(m_rows->GetCursor())) : m_menuSymbol;
}

void CQuotePaneWnd::OnSetAlert()
{
    SetUpAlert(*this, GetCommandSymbol());
}

void CQuotePaneWnd::OnAddToList()
{
    if (IsCommandEnabled(PaneCommand::AddToList))
        AddSymbolsToList(*this, GetCommandSymbol());
}

// Sorts the rows again, which matters to users who have switched off automatic sorting.
void CQuotePaneWnd::OnRefresh()
{
    if (!IsReady())
        return;
    // The key stays the same; sorting by it again puts the rows in order by their present values.
    m_rows->Sort(m_rows->GetSortKey());
    ShowRows();
}

void CQuotePaneWnd::OnStepSymbol(UINT command)
{
    SelectRow(m_rows->GetCursor() + (command == PaneCommand::NextSymbol ? 1 : -1));
}

void CQuotePaneWnd::OnUpdateStepSymbol(CCmdUI* item)
{
    // With 5 rows, the next symbol is unavailable at row 4 and the previous one at row 0. An empty
    // table disables both.
    const int end = item->m_nID == PaneCommand::NextSymbol ? m_rows->GetCount() - 1 : 0;
    item->Enable(m_rows->GetCount() > 0 && m_rows->GetCursor() != end);
}

void CQuotePaneWnd::OnColumnSettings()
{
    if (!IsCommandEnabled(ID_COLUMN_SETTINGS))
        return;
    CFQuoteTitle dialog(GetStockMgr()->GetTitleMgr(), Settings().m_titleListID, this);
    if (AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        ChangeSettings([&](CQuoteModeData& settings) { settings.m_titleListID = dialog.GetTitleListID(); });
}

void CQuotePaneWnd::OnEditColumnSet()
{
    const auto chosen = AskAlone(
        *this, [this] { return DoTitleListUI(GetStockMgr()->GetTitleMgr(), this, CString(Settings().m_titleListID)); });
    // The command is tested only now: the column sets can be edited on a locked page too, but its
    // table does not switch to another set.
    if (chosen && IsCommandEnabled(ID_COLUMN_SETTINGS))
        ChangeSettings([&](CQuoteModeData& settings) { settings.m_titleListID = *chosen; });
}

void CQuotePaneWnd::OnFitColumns()
{
    ChangeSettings([](CQuoteModeData& settings) { settings.m_columnWidths.clear(); });
}

void CQuotePaneWnd::OnGridCount(UINT command)
{
    if (IsCommandEnabled(command))
        ChangeSettings([&](CQuoteModeData& settings) { settings.m_gridCount = command - ID_ONE_GRID + 1; });
}

void CQuotePaneWnd::OnShowTitle()
{
    if (IsCommandEnabled(ID_SHOW_TITLE))
        ChangeSettings([](CQuoteModeData& settings) { settings.m_showTitle = !settings.m_showTitle; });
}

void CQuotePaneWnd::OnWarrantReturns()
{
    // Closing comes before the test, so an open chart can be closed even when the list has no
    // warrants any more.
    if (m_warrantChart) {
        m_warrantChart.reset();
    } else if (IsCommandEnabled(ID_WARRANT_RETURNS)) {
        m_warrantChart = std::make_unique<CEffectChartWnd>();
        m_warrantChart->Create(nullptr, "", WS_CHILD, {}, this, ID_WARRANT_CHART);
    }
    ShowRows();
}

void CQuotePaneWnd::OnWarrantChosen()
{
    SelectRow(m_rows->FindRow(m_warrantChart->GetChosen()));
}

// The handlers ask this as well as the menu items, since a command can come without a menu, as the
// Delete key does through OnKeyDown.
bool CQuotePaneWnd::IsCommandEnabled(UINT command) const
{
    switch (command) {
    case ID_EDIT_LISTS: return true;
    case ID_WARRANT_RETURNS: return !m_rows->GetWarrants().empty();
    case ID_EDIT_SYMBOLS: return m_rows->GetList().CanEdit();
    case ID_DELETE_SYMBOL: return m_rows->GetList().CanEdit() && m_rows->GetCount() > 0;
    case PaneCommand::SetAlert:
    case PaneCommand::AddToList: return m_rows->GetStockKey(m_rows->GetCursor()) != nullptr;
    case FrameCommand::CategoryBox: return !Settings().m_lockGroup;
    // A command that has no case of its own lands here and depends on the page lock alone, like
    // those for the title, the columns and the number of grids.
    default: return !IsPageLocked();
    }
}

// The present list is accepted whatever the locks say. Another list must pass FollowsList and, if
// the category is locked, be among the siblings of the present one.
bool CQuotePaneWnd::MayShowList(const CListID& list) const
{
    const CQuoteModeData& settings = Settings();
    if (list == settings.m_listID)
        return true;
    return settings.FollowsList(list)
           && (!settings.m_lockGroup || std::ranges::count(SiblingsOf(settings.m_listID), list) > 0);
}

void CQuotePaneWnd::ChangeSettings(const std::function<void(CQuoteModeData&)>& change)
{
    // The change is made to a copy, so the settings in use stay as they are until ApplyModeData
    // gets the complete result.
    CQuoteModeData edited = Settings();
    change(edited);
    ApplyModeData(&edited);
    SetPageModified(Modified::Settings);
}

CQuoteListEditor CQuotePaneWnd::MakeListEditor()
{
    ChooseCursorRow();
    // The callback holds the window's handle instead of `this`, because the editor may outlive the
    // pane; the handle is looked up at each call. The braces construct the editor directly in the
    // caller, which is necessary as it cannot be copied.
    return {m_rows, [self = m_hWnd] {
                if (auto* pane = FromHandleAs<CQuotePaneWnd>(self))
                    pane->OnRowsEdited();
            }};
}
