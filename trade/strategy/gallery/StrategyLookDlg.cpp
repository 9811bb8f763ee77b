/*
 * Builds the combinations that a strategy rule allows for the chosen month and strike spacing, and
 * lists them with their figures. Fill makes the candidates and their rows, Recalculate computes
 * the texts for the current ranges, and Sort orders the rows by reading those texts back from the
 * cells. Sorting moves rows but not candidates, so a row must be turned into a combination through
 * its item data, as PackAt does. OnOK copies the selected combinations for the caller to fetch
 * with GetChosen.
 */
#include "trade/strategy/gallery/StrategyLookDlg.h"

#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/controls/ComboBox.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDD_COMPARE = 413;
constexpr UINT ID_SPACING_LABEL = 650, ID_SPACING = 670, ID_MONTH = 671, ID_RECALCULATE = 740, ID_ORDER = 741,
               ID_LIST = 26089;
constexpr UINT IDS_UNLIMITED = 37351;      // 無限
constexpr UINT IDS_CHOOSE_FIRST = 37359;   // 請選擇下單商品
constexpr UINT IDS_COLUMNS_BASE = 38070;   // 商品 ... 損益兩平點
constexpr UINT IDS_NOTHING_FITS = 63584;   // 無符合條件商品
constexpr UINT IDS_MONTHLY_LEG = 25710;    // %c %d %d月%s
constexpr UINT IDS_WEEKLY_LEG = 25711;     // %c %d %d月W%d %s
constexpr UINT IDS_LEG_SEPARATOR = 25712;  // ／

// ids of the words for near month, next month and short-dated options
constexpr UINT monthNames[] = {37492, 37493, 64150};
// The usual spacing must be one of the listed ones, since OnInitDialog looks it up among the
// entries.
constexpr int spacings[] = {50, 100, 200, 300, 400, 500}, usualSpacing = 100;
constexpr int figureCount = 7;

constexpr COLORREF recommendedInk = RGB(255, 0, 0), recommendedPaper = RGB(255, 225, 96);

// Joins the texts of the legs. A monthly option with strike 18000 in month 6 reads "18000 6月CALL"
// after its side; one with sub-series 2 reads "18000 6月W2 CALL".
CString Describe(const CStrategyPack& pack)
{
    std::vector<CString> texts;
    for (const auto& [contract, side] : pack.legs) {
        const char* kind = contract.isCall ? "CALL" : "PUT";
        if (contract.kind != SymbolType::Option)
            texts.push_back(fmt::format("{} {}", side, contract.name));
        else if (contract.subSeries.empty())
            texts.push_back(Format(LoadString(IDS_MONTHLY_LEG), side, contract.strike, contract.month, kind));
        else
            texts.push_back(Format(LoadString(IDS_WEEKLY_LEG), side, contract.strike, contract.month,
                                   ToInt(contract.subSeries), kind));
    }
    return Join(texts, LoadString(IDS_LEG_SEPARATOR));
}

// Returns the texts of the figures; all are empty if a leg has no price.
std::array<CString, figureCount> Evaluate(const CStrategyPack& pack, double ranges)
{
    std::vector<COrder> legs;
    for (const auto& [contract, side] : pack.legs)
        legs.push_back(MakeLegOrder(contract, side, 1));
    const auto analysis = AnalyseLegs(legs, ranges, GetSmallestRemainingDays(legs));
    if (!analysis)
        return {};
    const OptionCalcEng::StatData& stat = analysis->stat;
    // The order is that of the columns from 1 on. Two break-even points at most are shown; the
    // minimum is needed because taking more elements from a span than it has is undefined.
    return {FormatFigure(stat.premium, 2),
            FormatFigure(stat.expectedReturn, 2),
            FormatFigure(stat.profitChance * 100, 2) + "%",
            FormatFigure(stat.profitTarget, 2),
            FormatRisk(stat, 2),
            FormatRewardToRisk(stat, 4),
            FormatBreakEvens(std::span(stat.breakEvens).first(std::min<std::size_t>(stat.breakEvens.size(), 2)))};
}

}  // namespace

const MessageMap CStrategyLookDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {WM_DESTROY, &CStrategyLookDlg::OnDestroy},
        {WM_QUOTE_EVENT, &CStrategyLookDlg::OnQuoteEvent},
        {ControlEvent{CBN_SELCHANGE, ID_SPACING, ID_MONTH}, &CStrategyLookDlg::Fill},
        {Command{ID_RECALCULATE}, &CStrategyLookDlg::OnRecalculate},
        {Command{ID_ORDER}, &CStrategyLookDlg::OnOK},
        {ControlEvent{EN_CHANGE, CRangesSpin::ID_FIELD}, &CStrategyLookDlg::OnRangesTyped},
        {Notification{LVN_COLUMNCLICK, ID_LIST}, &CStrategyLookDlg::OnColumnClick},
        {Notification{NM_CUSTOMDRAW, ID_LIST}, &CStrategyLookDlg::OnDrawCell},
    }};

CStrategyLookDlg::CStrategyLookDlg(const StrategyRule& rule, cstr name, CWnd* parent)
    : CXTResizeDialog(IDD_COMPARE, parent)
    , m_rule(rule)
    , m_name(name)
{
}

BOOL CStrategyLookDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetWindowText(GetWindowText() + " " + m_name);
    SetResize(ID_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const UINT id : {ID_RECALCULATE, ID_ORDER})
        SetResize(id, SZ_TOP_RIGHT, SZ_TOP_RIGHT);
    m_ranges.Attach(*this, CRangesSpin::Typing::Free);

    m_list = GetDlgItemAs<CListCtrl>(ID_LIST);
    // Removing these styles allows several combinations to be selected at once and makes the
    // header report clicks for sorting.
    m_list->ModifyStyle(LVS_SINGLESEL | LVS_NOSORTHEADER, 0);
    for (int column = 0; column <= figureCount; ++column)
        m_list->InsertColumn(column, LoadString(IDS_COLUMNS_BASE + column), column == 0 ? LVCFMT_LEFT : LVCFMT_RIGHT);

    CComboBox &months = *GetDlgItemAs<CComboBox>(ID_MONTH), &spacing = *GetDlgItemAs<CComboBox>(ID_SPACING);
    for (const UINT name : monthNames)
        months.AddString(LoadString(name));
    months.SetCurSel(0);
    for (const int points : spacings)
        spacing.AddString(std::to_string(points), points);
    // A rule that doesn't use the spacing gets a blank box, which is disabled below.
    spacing.SetCurSel(m_rule.UsesStrikeSpacing() ? spacing.FindItemData(usualSpacing) : -1);
    for (const UINT id : {ID_SPACING_LABEL, ID_SPACING})
        EnableDlgItem(id, m_rule.UsesStrikeSpacing());

    TradeHub()->AddNotifyWnd(m_hWnd);
    // Posted rather than called, because Fill may open a message box and gives the focus to the
    // list. Returning TRUE from here would set the focus to the first control afterwards.
    PostCall(m_hWnd, [this] { Fill(); });
    return TRUE;
}

void CStrategyLookDlg::OnOK()
{
    if (m_list->GetSelectedCount() == 0) {
        ShowMessageBoxById(this, IDS_CHOOSE_FIRST);
        return;
    }
    // m_chosen is filled nowhere else, so it stays empty when the dialog is cancelled.
    for (const int row : m_list->GetSelectedItems())
        m_chosen.push_back(PackAt(row));
    CXTResizeDialog::OnOK();
}

void CStrategyLookDlg::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    CXTResizeDialog::OnDestroy();
}

LRESULT CStrategyLookDlg::OnQuoteEvent(WPARAM event, LPARAM)
{
    // ExchSymbolChange also comes when a trading day begins. Filling the list again would then put other contracts
    // under the user's hand.
    if (event == NyDEvent::ExchSymbolChange && m_candidates.empty())
        PostCall(m_hWnd, [this] { Fill(); });
    return 0;
}

void CStrategyLookDlg::Fill()
{
    // The entries of the month box must have the order of the values of OptionMonth. The rows are
    // deleted before m_candidates is replaced, as their data are indexes in the old vector and
    // drawing them would look up the wrong elements.
    const auto month = static_cast<OptionMonth>(GetDlgItemAs<CComboBox>(ID_MONTH)->GetCurSel());
    m_list->DeleteAllItems();
    m_candidates =
        m_rule
            .BuildCandidates(m_market.GetChain(month), m_market.GetReferencePrice(), ToInt(GetDlgItemText(ID_SPACING)))
            .value_or(CStrategyPackVector());
    // The new quotes are collected while m_quotes still has the old ones, so a contract found in
    // both lists is held without a gap.
    std::vector<CHeldQuote> quotes;
    int current = 0;
    for (int row = 0; const CStrategyPack& pack : m_candidates) {
        for (const CStrategyPack::Leg& leg : pack.legs)
            quotes.emplace_back(leg.contract.id);
        // The index kept as item data also records the original order, to which sorting by column
        // 0 returns.
        m_list->SetItemData(m_list->InsertItem(row, Describe(pack)), row);
        // The last recommended candidate wins; without one, the first candidate is selected.
        current = pack.isRecommended ? row : current;
        ++row;
    }
    m_quotes = std::move(quotes);
    m_ranges.TakeRanges(false);
    Recalculate();
    // Recalculate has sorted the rows, so the row to select is searched by its data and not by its
    // old position.
    m_list->SelectItem(m_list->FindItemData(current));
    m_list->SetFocus();
    if (m_candidates.empty())
        ShowMessageBoxById(this, IDS_NOTHING_FITS);
}

void CStrategyLookDlg::OnRecalculate()
{
    // If the field yields no ranges, the list keeps the figures of the last ones.
    if (m_ranges.TakeRanges(true))
        Recalculate();
}

// Sorts by the clicked column. The third click on it sorts by strike again.
void CStrategyLookDlg::OnColumnClick(NMLISTVIEW* click)
{
    // For example, the first click on column 3 keeps the direction, the second reverses it, and
    // the third returns to column 0 in ascending order. Clicks on column 0 itself just reverse the
    // direction.
    if (std::exchange(m_sortColumn, click->iSubItem) != click->iSubItem) {
        m_repeatedClicks = 0;
    } else if (m_sortColumn != 0 && ++m_repeatedClicks == 2) {
        m_sortColumn = m_repeatedClicks = 0;
        m_sortsAscending = true;
    } else {
        m_sortsAscending = !m_sortsAscending;
    }
    Sort();
}

void CStrategyLookDlg::OnDrawCell(NMLVCUSTOMDRAW* cell)
{
    // Selected rows keep the colours that the list gives them, so the selection stays visible on
    // recommended ones too.
    if (m_list->GetItemState(cell->iItem, LVIS_SELECTED))
        return;
    const bool isRecommended = PackAt(cell->iItem).isRecommended;
    const Theme& theme = GetTheme();
    cell->clrText = isRecommended ? recommendedInk : theme.ink;
    cell->clrTextBk = isRecommended ? recommendedPaper : cell->iItem % 2 ? theme.stripe : theme.ground;
}

void CStrategyLookDlg::Recalculate()
{
    const CWaitCursor wait;
    for (int row = 0; row < m_list->GetItemCount(); ++row) {
        // Evaluate gives seven texts for columns 1 to 7. Empty ones are written as well, which
        // clears the figures of a combination that can no longer be evaluated.
        for (int column = 1; cstr text : Evaluate(PackAt(row), m_ranges.GetLastRanges()))
            m_list->SetItemText(row, column++, text);
    }
    Sort();
    CTradeUtility::AdjustListColWidth(*m_list);
}

void CStrategyLookDlg::Sort()
{
    const CString unlimited = LoadString(IDS_UNLIMITED);
    // Column 0 sorts by candidate index, the others by the number in the cell. The word for
    // "unlimited" counts as infinity and so ranks above all finite figures.
    const auto valueOf = [&](int row) {
        const CString text = m_list->GetItemText(row, m_sortColumn);
        return m_sortColumn == 0   ? static_cast<double>(m_list->GetItemData(row))
               : text == unlimited ? HUGE_VAL
                                   : ToDouble(text);
    };
    // Descending order swaps the operands instead of negating the result, since equal values must
    // compare as false in both directions.
    m_list->SortItems([&](int first, int second) {
        return m_sortsAscending ? valueOf(first) < valueOf(second) : valueOf(second) < valueOf(first);
    });
    m_list->GetHeaderCtrl()->SetSortMark(m_sortColumn, m_sortsAscending ? SortMark::Ascending : SortMark::Descending);
}
