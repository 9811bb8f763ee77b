// COptionPaneWnd: its menus and their commands.
#include "trade/options/OptionPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/spreadsheet/Spreadsheet.h"

namespace {

constexpr UINT IDM_OPTION_PANE = 9150;

// Works on a copy of the point, so that FindSymbolAt can test the same screen point against
// several windows.
CPoint InClientOf(const CWnd& window, CPoint screenPoint)
{
    window.ScreenToClient(&screenPoint);
    return screenPoint;
}

}  // namespace

void COptionPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    if (!IsReady() || m_gridCall.IsSizing() || m_gridPut.IsSizing())
        return;
    // Must be set before the menu opens, because OnUpdateCommand enables items by it. Without a
    // symbol menu, the pane's own menu appears.
    m_menuSymbol = FindSymbolAt(screenPoint);
    CMenu menu;
    if (!AppendSymbolMenu(menu, *this, m_menuSymbol))
        menu = CMenu::LoadPopup(IDM_OPTION_PANE);
    ShowContextMenu(menu, screenPoint);
}

// The commands for a symbol need only a symbol. The display commands stay enabled in every
// display, so that the user can leave the spreads; the others are disabled there.
void COptionPaneWnd::OnUpdateCommand(CCmdUI* item)
{
    const COptionModeData& settings = Settings();
    const UINT command = item->m_nID;
    if (command == PaneCommand::AddToList || command == PaneCommand::SetAlert)
        return item->Enable(!m_menuSymbol.empty());
    const bool isDisplay = command >= ID_SHOW_BOTH && command <= ID_SHOW_SPREADS;
    item->Enable(isDisplay || !settings.ShowsSpreads());
    // The command numbers must run in the order of the enumeration: ID_SHOW_BOTH + 2 gives 3,
    // which is Puts. OnShowType relies on the same rule.
    if (isDisplay)
        item->SetRadio(settings.m_showType == OptionDisplay(command - ID_SHOW_BOTH + 1));
    else if (command == ID_BY_MONTH || command == ID_BY_STRIKE)
        item->SetRadio(settings.GetListKind() == OptionListKind(command - ID_BY_MONTH + 1));
}

void COptionPaneWnd::OnRowKind(UINT command)
{
    ChangeSettings([&](COptionModeData& settings) { settings.m_type = OptionListKind(command - ID_BY_MONTH + 1); });
}

void COptionPaneWnd::OnShowType(UINT command)
{
    ChangeSettings([&](COptionModeData& settings) { settings.m_showType = OptionDisplay(command - ID_SHOW_BOTH + 1); });
}

void COptionPaneWnd::OnFitColumns()
{
    // OnColumnSized clears this flag when the user drags a column. Once it is set again, the next
    // drag discards the widths stored before.
    Settings().m_fitColumnWidth = true;
    SetupGridColumns();
    FitColumns();
}

void COptionPaneWnd::OnToSpreadsheet()
{
    std::vector<CString> symbols;
    for (const OptionSide side : {OptionSide::Call, OptionSide::Put}) {
        // Takes the whole table, not just the visible rows: first the calls, then the puts,
        // without a hidden side or missing contracts.
        for (int row = 0; Settings().Shows(side) && row < m_table.GetRowCount(); ++row) {
            if (cstr symbol = m_table.GetRow(row).GetSymbol(side); !symbol.empty())
                symbols.push_back(symbol);
        }
    }
    std::vector<int> fields = {Field::ID, Field::Name};
    // Uses m_titleID instead of GetFields, so the arbitrage columns are left out.
    std::ranges::copy(Settings().m_titleID, std::back_inserter(fields));
    CSingleDBChecker guard;
    if (!guard.Check(this))
        return;
    if (const Result<> sent =
            ddeQuoteSeltitle(GetTabTitle(TRUE), Join(symbols, ","), AttrText<std::vector<int>>::Write(fields));
        !sent)
        ShowError(this, sent.error());
}

// Returns the symbol at a point, for the context menu: the one named in the title, that of a marker or a strike, or the
// contract of a column in a transposed table. Empty if there is none.
CString COptionPaneWnd::FindSymbolAt(CPoint screenPoint) const
{
    const COptionModeData& settings = Settings();
    for (const CQuoteStripWnd* strip : {&m_spotQuote, &m_relatedQuote}) {
        if (strip->GetNameRect().PtInRect(InClientOf(*strip, screenPoint)))
            return strip->GetSymbol();
    }
    if (const auto spot = m_strikes.HitTest(InClientOf(m_strikes, screenPoint)); spot.row >= 0) {
        // The hit test counts from the first visible row, hence the added m_topRow.
        const OptionPair& pair = m_table.GetRow(m_topRow + spot.row);
        // With one side shown, the whole strike stands for its contract. With both, only a marker
        // tells which one is meant.
        if (settings.m_showType != OptionDisplay::Both)
            return settings.Shows(OptionSide::Call) ? pair.call : pair.put;
        return spot.marker ? pair.GetSymbol(*spot.marker) : CString();
    }
    for (const COptGrid* grid : {&m_gridCall, &m_gridPut}) {
        if (const CPoint point = InClientOf(*grid, screenPoint);
            settings.IsTransposed() && grid->HitTestItem(point) >= 0)
            return m_table.GetRow(grid->HitTestColumn(point)).GetSymbol(GetSide(*grid));
    }
    return {};
}

// The change is made to a copy, so that it can be compared with the current settings. Choosing
// what is already chosen neither rebuilds the pane nor marks the page as modified.
void COptionPaneWnd::ChangeSettings(const std::function<void(COptionModeData&)>& change)
{
    COptionModeData edited = Settings();
    change(edited);
    if (edited.HasSameSettings(Settings()))
        return;
    ApplyModeData(&edited);
    SetPageModified(Modified::Settings);
}
