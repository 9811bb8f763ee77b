/*
 * Shows the orders behind a symbol as a figure table or as lists, and a market's match statistics
 * in a second view. The symbol's type is first mapped to a kind of content, which then decides the
 * series to follow, the notice and the way the board is filled. A new symbol starts its series and
 * composes the view again. The market's buttons only write their choice to the mode data and
 * compose again, so the mode data is the one place where scope and filter are kept.
 */
#include "panes/tick/orders/TickBATableWnd.h"

#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/orders/OrderLists.h"
#include "panes/tick/orders/StatisticsTables.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SYMBOL_HAS_NO = 39122;        // 本商品無
constexpr UINT IDS_NO_MATCH_STATISTICS = 63563;  // 本商品不提供成交統計!
constexpr UINT IDS_WITHOUT_LIMITS = 24608;       // 不含漲跌停
constexpr UINT IDS_WITH_LIMITS = 24609;          // 含漲跌停
constexpr UINT IDS_WHOLE = 24606;                // 整體
constexpr UINT IDS_STOCKS = 24607;               // 股票
constexpr UINT IDS_FUNDS = 24602;                // 基金
constexpr UINT IDS_WARRANTS = 24603;             // 權證

// Captions in the order of the button ids from ID_WITHOUT_LIMITS on. CreateButtons pairs them by
// position, so a moved entry would put the wrong caption on a button.
constexpr UINT SWITCH_TEXTS[] = {IDS_WITHOUT_LIMITS, IDS_WITH_LIMITS, IDS_WHOLE, IDS_STOCKS, IDS_FUNDS, IDS_WARRANTS};
constexpr int BAND_HEIGHT = 28;
constexpr int SWITCH_PADDING = 10;
constexpr int SWITCH_GAP = 2;

// A new kind needs its place in ContentOf, GetTickListIDs and the composing functions. Where it is
// left out, it falls to their defaults: no series and only the best levels.
enum class Content { None, StockBook, Market, Statistics, Dealers, Brokers, Queue, BestLevels };

Content ContentOf(const CStockAttr& symbol)
{
    using namespace SymbolType;
    switch (symbol.GetSymbolType()) {
    case Stock: return Content::StockBook;
    case MarketIndex: return Content::Market;
    case Futures:
    case DerivativesIndex:
    case Option:
    case QuantityIndex:
    case QuantityQuote: return Content::Statistics;
    case EmergingStock: return Content::Dealers;
    case BrokerQuoted: return Content::Brokers;
    case ForeignStock:
        // Foreign stocks differ by subtype: some have a queue of brokers, and the rest show only
        // the best levels of the quote.
        return IsSpecialSubType16(ForeignStock, symbol.GetSubType()) ? Content::Queue : Content::BestLevels;
    default: return Content::None;
    }
}

std::vector<int> GetTickListIDs(Content content)
{
    using namespace TickSeries;
    switch (content) {
    case Content::StockBook: return {BookEntries};
    // Lists the series for all scopes at once, because a click on a scope composes the view again
    // without following further series.
    case Content::Market: return {Orders, MarketOrders, FundOrders, StockOrders, CallWarrantOrders, PutWarrantOrders};
    case Content::Statistics: return {Orders};
    case Content::Dealers:
    case Content::Brokers: return {BrokerQuotes};
    case Content::Queue: return {std::begin(CTickHKBrokerData::SERIES), std::end(CTickHKBrokerData::SERIES)};
    // The best levels come from the quote itself, so they need no series.
    default: return {};
    }
}

void FollowSeries(CStockKey* symbol)
{
    // A null symbol gives an empty list, so the loop does not run and the pointer is not used.
    for (const int series : symbol ? GetTickListIDs(ContentOf(*symbol)) : std::vector<int>())
        symbol->UpdateTick(series);
}

}  // namespace

// Only the order book has a test that can rule it out for a symbol. The match statistics have none
// and answer other symbols with a notice.
static const TickView<CTickBATableWnd> orders{TickKind::OrderBook, CTickBATableWnd::IsContentApplicable};
static const TickView<CTickMatchStatisticsWnd> matches{TickKind::MatchStatistics};

// Each handler serves a range of ids and tells the buttons apart by the id it receives. The base
// class's map is linked in first.
const MessageMap CTickBATableWnd::s_messages{
    &CTickScrollWnd::s_messages,
    {
        {Command{ID_WITHOUT_LIMITS, ID_WITH_LIMITS}, &CTickBATableWnd::OnLimitCommand},
        {Command{ID_FIRST_SCOPE, ID_LAST_SCOPE}, &CTickBATableWnd::OnScopeCommand},
    }};

bool CTickBATableWnd::IsContentApplicable(const CStockAttr& symbol)
{
    // With a depth of 0 or 1 there are no further levels to list. A symbol without this attribute
    // matches neither number and goes on to the next test.
    if (const std::optional<int> depth = symbol.GetExtAttrIntField(ExtAttr::BookDepth); depth == 0 || depth == 1)
        return false;
    // Only stocks depend on the account's right to sub-brokerage. All other types pass at once.
    return symbol.GetSymbolType() != SymbolType::Stock
           || (DealMgr()->GetAccountSupportTrade() & SupportTrade::SubBrokerage) != 0;
}

void CTickBATableWnd::OnSymbolChanged()
{
    // The old position belongs to another symbol's rows, so the new list starts at the top.
    m_topRow = 0;
    FollowSeries(GetStockKey());
    Recompose();
}

CString CTickBATableWnd::GetNotice() const
{
    // Needs a symbol, as the key is used without a test. The notice is put together from the
    // general text and the caption of this view.
    if (ContentOf(*GetStockKey()) == Content::None)
        return LoadString(IDS_SYMBOL_HAS_NO) + GetTickKindCaption(TickKind::OrderBook);
    return CTickScrollWnd::GetNotice();
}

void CTickBATableWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    const CRect area = GetClientRect().Deflated(SIDE_MARGIN, 1);
    // Cleared for each composition, because only the scroller in ComposeLists sets it. Without
    // this, a table shown after a long list would keep the scroll bar.
    m_needsScrollBar = false;
    if (ContentOf(symbol) == Content::Market)
        ComposeMarket(board, symbol, area);
    else if (ContentOf(symbol) == Content::Statistics)
        AddFigureTable(board, MakeDerivativeTable(symbol), area, GetRowHeight(),
                       {GetColors(), GetTextFont(), GetDigitFont()});
    else
        ComposeLists(board, symbol);
}

// Leaves out the best bids and asks and the in-out bar when the quote panel beside this view shows them.
void CTickBATableWnd::ComposeLists(CBoard& board, const CStockKey& symbol)
{
    const Content content = ContentOf(symbol);
    // Relies on the order of TickLayout: the values before QuoteInLeft are the layouts without the
    // quote panel beside this view.
    const bool isFull = GetModeData().GetEffectiveLayout() < TickLayout::QuoteInLeft;
    COrderLists lists(board, symbol, {GetColors(), GetTextFont(), GetDigitFont()}, GetContentRect(), GetRowHeight(),
                      [&](int rowCount, int rowsInView) {
                          // A stock's book gets the bar only when rows are left over, for example
                          // 30 rows where 20 fit. The other lists that ask the scroller get it in
                          // any case. OnContentShown reads the result later.
                          m_needsScrollBar = content != Content::StockBook || rowCount > rowsInView;
                          return SetScrollState(rowCount, rowsInView, m_topRow);
                      });
    switch (content) {
    case Content::StockBook:
        if (isFull)
            lists.AddBestLevels();
        return lists.AddOrderDetail();
    case Content::Dealers:
        if (isFull)
            lists.AddInOutStrip();
        lists.AddBestStrip();
        return lists.AddDealerCards();
    case Content::Brokers: return lists.AddBrokerBoard();
    case Content::Queue: return lists.AddQueue();
    // The best levels are the whole content here, so they are shown even when the quote panel has
    // them too.
    default: return lists.AddBestLevels();
    }
}

void CTickBATableWnd::ComposeMarket(CBoard& board, const CStockKey& index, CRect area)
{
    // The buttons take the top band, and the title and table are placed below it.
    LayoutControls({area.left, area.top, area.right, area.top + BAND_HEIGHT});
    const CRect title(area.left, area.top + BAND_HEIGHT, area.right, area.top + BAND_HEIGHT + GetRowHeight() + 2);
    board.AddBox(title, GetColor(Color::HeadingBG));
    board.AddText(title, LoadString(GetScopeNameId(GetScope())), GetColor(Color::Text), GetTextFont(), DT_CENTER);

    // The area is a copy, so it can be cut down to what is left. With its top at 1 and rows of 20,
    // the band ends at 29, the title at 51, and the table starts at 52.
    area.top = title.bottom + 1;
    const AtLimits atLimits = GetModeData().m_noUpDown ? AtLimits::Excluded : AtLimits::Included;
    AddFigureTable(board, MakeMarketTable(index, GetScope(), atLimits), area, GetRowHeight(),
                   {GetColors(), GetTextFont(), GetDigitFont()});
}

// Places the buttons for the market's segments at the left. The filter is at the right, if it fits.
void CTickBATableWnd::LayoutControls(CRect band)
{
    const auto widthOf = [&](UINT id) {
        const CVELTwoStateTextBtn& button = m_switches[id - ID_WITHOUT_LIMITS];
        return button.GetFont()->GetTextExtent(button.GetWindowText()).cx + SWITCH_PADDING;
    };
    // Places a button at the band's left edge and moves that edge past it, so the order of the
    // calls is the order on screen.
    const auto place = [&](UINT id, bool isOn) {
        CVELTwoStateTextBtn& button = m_switches[id - ID_WITHOUT_LIMITS];
        button.MoveWindow({band.left, band.top + SWITCH_GAP, band.left + widthOf(id), band.bottom - SWITCH_GAP});
        button.SetCheck(isOn ? BST_CHECKED : BST_UNCHECKED);
        band.left += widthOf(id) + SWITCH_GAP;
    };
    // The first button stands for scope 1, so ID 1105 belongs to scope 3. OnScopeCommand stores
    // the scope by the same rule, and the two must agree.
    for (UINT id = ID_FIRST_SCOPE; id <= ID_LAST_SCOPE; ++id)
        place(id, GetScope() == OrderScope(id - ID_FIRST_SCOPE + 1));
    // Aligns the filter's two buttons with the right edge but never lets them cover the scopes.
    // With a right edge of 400 and widths of 70 and 60 they start at 268. If the scopes already
    // reach 300, they start at 302 and run past the edge.
    band.left = std::max(band.left + SWITCH_GAP,
                         band.right - widthOf(ID_WITHOUT_LIMITS) - SWITCH_GAP - widthOf(ID_WITH_LIMITS));
    // Both buttons show the same flag from opposite sides, so exactly one of them is checked.
    place(ID_WITHOUT_LIMITS, GetModeData().m_noUpDown);
    place(ID_WITH_LIMITS, !GetModeData().m_noUpDown);
}

void CTickBATableWnd::OnContentShown(bool shown)
{
    // Uses what the last composition found out about the scroll bar, so it has to run after
    // Compose.
    CTickScrollWnd::OnContentShown(shown && m_needsScrollBar);
    // The symbol is only looked at when content is shown. The buttons belong to the market table
    // and are hidden for everything else.
    const bool hasSwitches = shown && ContentOf(*GetStockKey()) == Content::Market;
    const COLORREF border = GetColor(Color::BrokerInfoBGBorder1);
    for (CVELTwoStateTextBtn& button : m_switches) {
        button.SetStateColors(
            {GetColor(Color::AlertSortTypeBtnEnableFace), GetColor(Color::Text), GetColor(Color::ActiveBorder)},
            {GetColor(Color::BG), GetColor(Color::Text), border});
        // SW_SHOWNA shows a button without activating it, so the focus stays where it was.
        button.ShowWindow(hasSwitches ? SW_SHOWNA : SW_HIDE);
    }
}

void CTickBATableWnd::CreateButtons()
{
    for (UINT index = 0; CVELTwoStateTextBtn & button : m_switches) {
        button.SetNoFocus();
        // The id follows from the position in the array, which is how LayoutControls finds a
        // button again. The buttons have no size until it places them.
        button.Create(LoadString(SWITCH_TEXTS[index]), BS_PUSHBUTTON, {}, this, ID_WITHOUT_LIMITS + index);
        ++index;
    }
}

void CTickBATableWnd::OnScopeCommand(UINT id)
{
    // Stores the scope's number, counted from 1. Marking the page as modified goes with it, since
    // the choice is part of the page's view settings.
    GetModeData().m_baMarket = static_cast<int>(id - ID_FIRST_SCOPE) + 1;
    GetHost().MarkPageModified(Modified::View);
    Recompose();
}

void CTickBATableWnd::OnLimitCommand(UINT id)
{
    GetModeData().m_noUpDown = id == ID_WITHOUT_LIMITS;
    GetHost().MarkPageModified(Modified::View);
    Recompose();
}

OrderScope CTickBATableWnd::GetScope() const
{
    // The stored number can lie outside the known scopes. One that is too low gives the whole
    // market, and one that is too high gives the warrants.
    return std::clamp(OrderScope(GetModeData().m_baMarket), OrderScope::WholeMarket, OrderScope::Warrants);
}

void CTickMatchStatisticsWnd::OnSymbolChanged()
{
    if (HasContent())
        FollowSeries(GetStockKey());
    Recompose();
}

CString CTickMatchStatisticsWnd::GetNotice() const
{
    // Only a market has match statistics, so any other content gets the fixed message in place of
    // the base class's notice.
    return ContentOf(*GetStockKey()) == Content::Market ? CTickBoardWnd::GetNotice()
                                                        : LoadString(IDS_NO_MATCH_STATISTICS);
}

void CTickMatchStatisticsWnd::Compose(CBoard& board, const CStockKey& index)
{
    AddFigureTable(board, MakeMatchTable(index), GetClientRect().Deflated(SIDE_MARGIN, 1), GetRowHeight(),
                   {GetColors(), GetTextFont(), GetDigitFont()});
}
