/*
 * Fills an area of a board from top to bottom with lists of orders: best levels, order details,
 * cards of dealers or brokers, and the brokers queueing at each price. The lists share m_rest, the
 * part of the area still free, and cut their rows from its top, so the order of calls is the order
 * on the board. Bids are in the left half and asks in the right one, and the values of Side also
 * serve as 0 for left and 1 for right. Long lists ask m_scroller where to start, given their
 * length and how much fits.
 */
#include "panes/tick/orders/OrderLists.h"

#include "modules/records/StockKey.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/orders/TickData.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "panes/tick/quote/BrokerTable.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDS_BID = 39007;            // 買進
constexpr UINT IDS_ASK = 39008;            // 賣出
constexpr UINT IDS_BID_VOLUME = 39011;     // 委買
constexpr UINT IDS_ASK_VOLUME = 39012;     // 委賣
constexpr UINT IDS_DETAIL_BIDS = 24614;    // 前委買
constexpr UINT IDS_DETAIL_ASKS = 24615;    // 前委賣
constexpr UINT IDS_BROKER_NUMBER = 24616;  // 經紀代號
constexpr UINT IDS_BROKER_NAME = 24617;    // 經紀名稱
constexpr UINT IDS_BROKER = 39141;         // 券商

enum Side { Bids, Asks };

constexpr int GAP = 5;
constexpr int SHORTEST_BAR = 30;
constexpr int TOTAL_DIGITS = 7;      // the width of the volumes in digits: enough for "(99999)"
constexpr int QUEUE_HEAD_LINES = 2;  // lines above the brokers of each price level

CRect HalfOf(CRect rect, int side)
{
    const int middle = rect.CenterPoint().x;
    (side == Bids ? rect.right : rect.left) = middle;
    return rect;
}

CRect InnerHalfOf(const CRect& rect, int side)
{
    return HalfOf(rect, side).Deflated(GAP, 0);
}

std::vector<CTickBrokerData> BrokersOf(const CStockKey& symbol, int side)
{
    return BrokersOfSide(ReadBrokerQuotes(symbol), side == Bids);
}

// Both sides share the lines of a level, so the longer one counts: 3 bid and 5 ask brokers need 2
// + 5 = 7 lines.
int LinesOf(const CTickHKBrokerData& queue, int level)
{
    return QUEUE_HEAD_LINES + std::max(queue.GetBrokerCount(level, Bids), queue.GetBrokerCount(level, Asks));
}

}  // namespace

COrderLists::COrderLists(CBoard& board, const CStockKey& symbol, const QuoteCellStyle& style, const CRect& area,
                         int rowHeight, Scroller scroller)
    : m_board(board)
    , m_symbol(symbol)
    , m_style(style)
    , m_rest(area)
    , m_rowHeight(rowHeight)
    , m_scroller(std::move(scroller))
{
}

void COrderLists::AddBestLevels()
{
    AddLevels(ReadBestLevels(m_symbol), {IDS_BID, IDS_ASK}, 0);
    m_rest.top += GAP;
}

void COrderLists::AddOrderDetail()
{
    const OrderLevels detail = BuildOrderDetail(m_symbol);
    // The scroller is asked before AddLevels takes the row of heads, hence one row less: 210
    // pixels with rows of 20 hold 10 rows, that is 9 levels.
    AddLevels(detail, {IDS_DETAIL_BIDS, IDS_DETAIL_ASKS},
              m_scroller(detail.RowCount(), m_rest.Height() / m_rowHeight - 1));
}

void COrderLists::AddLevels(const OrderLevels& levels, std::array<UINT, 2> headIds, int first)
{
    const CRect heads = TakeRow();
    for (const int side : {Bids, Asks}) {
        const auto [volume, bar, price] = SplitSide(heads, side);
        const CString total = "(" + FormatFieldValue(m_symbol, Field::BidVolume1, levels.Total(side)) + ")";
        m_board.AddText(volume, total, m_style.colors.GetColor(Color::PriceNormal), m_style.digitFont, DT_RIGHT);
        AddWord(price, LoadString(headIds[side]), DT_RIGHT);
    }
    // One scale for both sides, so that the bars of bids and asks can be compared.
    const int largest = levels.LargestVolume();
    for (int level = first; level < levels.RowCount() && m_rest.Height() >= m_rowHeight; ++level) {
        const CRect row = TakeRow();
        for (const int side : {Bids, Asks}) {
            // The sides can differ in length; the shorter one leaves its half of the row empty.
            if (level < std::ssize(levels.sides[side]))
                AddLevel(row, side, levels.sides[side][level], largest);
        }
    }
}

void COrderLists::AddLevel(const CRect& row, int side, const BookLevel& level, int largestVolume)
{
    auto [volume, bar, price] = SplitSide(row, side);
    // Keeps the digits in line with those of the total, which ends with ")"
    volume.right -= m_style.digitFont.CalcTextSize(")").cx;
    AddNumber(volume, Field::BidVolume1, level.volume);
    AddNumber(price, Field::BidPrice1, level.price);
    // Without a positive volume there is no bar, which also keeps the division below from meeting
    // a largest volume of 0.
    if (level.volume <= 0 || bar.Width() < SHORTEST_BAR)
        return;
    bar.DeflateRect(0, m_rowHeight / 4);
    // Rounded up so that a small volume still shows: 1 of 400 in a place 60 wide is 0.15, which
    // becomes 1 pixel.
    const int length = static_cast<int>(std::ceil(1.0 * bar.Width() * level.volume / largestVolume));
    // Bars grow outward from the price, which is next to the middle on both sides.
    m_board.AddBox(side == Bids ? TakeRight(bar, length) : TakeLeft(bar, length),
                   m_style.colors.GetColor(side == Bids ? Color::BarBid : Color::BarAsk));
}

// Returns the places of volume, bar and price. They do not depend on the figures, so that best levels and details line
// up and do not move.
std::array<CRect, 3> COrderLists::SplitSide(const CRect& row, int side) const
{
    // The limit-up price is taken as the highest the column has to hold; the reference price
    // serves where the limit is lower, for example 0.
    const int highest = std::max(m_symbol.GetQuote().limitUp, m_symbol.GetQuote().reference);
    const int priceWidth = std::max(m_style.textFont.CalcTextSize(LoadString(IDS_DETAIL_BIDS)).cx,
                                    m_style.digitFont.CalcTextSize(m_symbol.GetPriceString(highest)).cx
                                        + m_style.digitFont.GetDigitWidth());
    const int volumeWidth = TOTAL_DIGITS * m_style.digitFont.GetDigitWidth();
    CRect rest = HalfOf(row, side);
    // The price is cut from the inner edge and the volume from the outer one; what remains between
    // them is for the bar.
    const CRect price = side == Bids ? TakeRight(rest, priceWidth) : TakeLeft(rest, priceWidth);
    const CRect volume = side == Bids ? TakeLeft(rest, volumeWidth) : TakeRight(rest, volumeWidth);
    return {volume, rest.Deflated(GAP, 0), price};
}

void COrderLists::AddInOutStrip()
{
    // The field counts in 1/100000: 45000 becomes a share of 0.45. An unknown share is passed on
    // as nullopt, not as a number.
    const int share = m_symbol.GetField(Field::InnerShare);
    AddInOutBar(m_board, TakeRow(), share == NO_VALUE ? std::nullopt : std::optional(share / 1e5), m_style);
}

void COrderLists::AddBestHeads()
{
    const CRect row = TakeRow();
    for (const int side : {Bids, Asks}) {
        // Each half is halved again, into price and volume. AddBestStrip and AddQueueRow split
        // their rows the same way, which keeps the figures under these heads.
        AddWord(InnerHalfOf(HalfOf(row, side), 0), LoadString(side == Bids ? IDS_BID : IDS_ASK), DT_RIGHT);
        AddWord(InnerHalfOf(HalfOf(row, side), 1), LoadString(side == Bids ? IDS_BID_VOLUME : IDS_ASK_VOLUME),
                DT_RIGHT);
    }
}

void COrderLists::AddBestStrip()
{
    AddBestHeads();
    const CRect row = TakeRow();
    for (const int side : {Bids, Asks}) {
        // BidPrice1 is passed for the ask as well: the first field only says how to show the
        // number, the second which one to read.
        AddNumber(InnerHalfOf(HalfOf(row, side), 0), Field::BidPrice1,
                  m_symbol.GetField(side == Bids ? Field::BidPrice1 : Field::AskPrice1));
        m_board.AddText(InnerHalfOf(HalfOf(row, side), 1),
                        m_symbol.GetFieldText(side == Bids ? Field::BidVolume1 : Field::AskVolume1),
                        m_style.colors.GetColor(Color::PriceNormal), m_style.digitFont, DT_RIGHT);
    }
}

void COrderLists::AddDealerCards()
{
    // AddDealerTexts writes 3 lines. The number must match, or the texts would run into the next
    // card.
    AddCards(3, &COrderLists::AddDealerTexts);
}

void COrderLists::AddBrokerBoard()
{
    const CRect heads = TakeRow();
    for (const int side : {Bids, Asks}) {
        double total = 0;
        for (const CTickBrokerData& broker : BrokersOf(m_symbol, side))
            total += broker.quantity;
        CRect half = InnerHalfOf(heads, side);
        const CString totalText = FormatFixed(total, 0);
        // The total is placed first, as wide as its digits; the words get what is left of the
        // half.
        m_board.AddText(TakeRight(half, m_style.digitFont.CalcTextSize(totalText).cx), totalText,
                        m_style.colors.GetColor(Color::QuoteTitle), m_style.digitFont);
        AddWord(half, LoadString(IDS_BROKER) + "/" + LoadString(side == Bids ? IDS_BID : IDS_ASK), DT_LEFT,
                Color::QuoteTitle);
    }
    AddCards(2, &COrderLists::AddBrokerTexts);
}

void COrderLists::AddCards(int lines, void (COrderLists::*addTexts)(CRect, const CTickBrokerData&))
{
    const std::array brokers = {BrokersOf(m_symbol, Bids), BrokersOf(m_symbol, Asks)};
    const int count = static_cast<int>(std::max(brokers[Bids].size(), brokers[Asks].size()));
    const int height = lines * m_rowHeight;
    // The scroller is told of whole cards only, but the loop goes on while there is any room: with
    // cards 60 high, 130 pixels hold 2 cards and the top 10 pixels of a third.
    for (int index = m_scroller(count, m_rest.Height() / height); index < count && m_rest.Height() > 0; ++index) {
        // The last row may be cut off at the bottom.
        const CRect row(m_rest.left, m_rest.top, m_rest.right, m_rest.top + height);
        m_rest.top += height;
        for (const int side : {Bids, Asks}) {
            if (index >= std::ssize(brokers[side]))
                continue;
            AddCardGround(HalfOf(row, side), side + index);
            CRect line = InnerHalfOf(row, side);
            line.bottom = line.top + m_rowHeight;
            (this->*addTexts)(line, brokers[side][index]);
        }
    }
}

void COrderLists::AddDealerTexts(CRect line, const CTickBrokerData& dealer)
{
    // Each call moves `line` down one row, so the order of the calls is the order of the lines.
    const auto addLine = [&](cstr text, const CFontRef& font, const QuoteCell& figure) {
        CRect rest = line;
        const int width = m_style.digitFont.CalcTextSize(figure.text).cx;
        m_board.AddFigure(TakeRight(rest, width), figure, m_style.digitFont);
        m_board.AddText(rest, text, m_style.colors.GetColor(Color::BrokerInfo), font);
        line.OffsetRect(0, m_rowHeight);
    };
    // The information is used only if it has exactly two parts. Otherwise both places stay blank,
    // and the price keeps its line.
    const bool hasInformation = dealer.information.size() == 2;
    // Three decimals only if there is a fraction: 12 stays "12", 12.5 becomes "12.500".
    const CString quantity = FormatFixed(dealer.quantity, dealer.quantity == std::floor(dealer.quantity) ? 0 : 3);
    addLine(dealer.code, m_style.textFont, MakePlainCell(quantity, m_style.colors.GetColor(Color::PriceNormal)));
    addLine(hasInformation ? dealer.information[0] : CString(), m_style.textFont,
            MakeValueCell(m_symbol, Field::BidPrice1, dealer.price, m_style.colors));
    addLine(hasInformation ? dealer.information[1] : CString(), m_style.digitFont, {});
}

void COrderLists::AddBrokerTexts(CRect line, const CTickBrokerData& broker)
{
    AddWord(line, broker.name, DT_LEFT, Color::BrokerInfo);
    line.OffsetRect(0, m_rowHeight);
    m_board.AddText(HalfOf(line, 0), FormatFixed(broker.quantity, 0), m_style.colors.GetColor(Color::PriceNormal),
                    m_style.digitFont);
    AddNumber(HalfOf(line, 1), Field::BidPrice1, broker.price);
}

void COrderLists::AddQueue()
{
    AddBestHeads();
    CTickHKBrokerData queue;
    queue.Load(m_symbol);
    int rowCount = 0;
    for (int level = 0; level < queue.GetLevelCount(); ++level)
        rowCount += LinesOf(queue, level);

    // Scrolls by lines, not by levels: with 3 to skip, the first level starts at its fourth line,
    // and its price is out of sight.
    int toSkip = m_scroller(rowCount, m_rest.Height() / m_rowHeight);
    for (int level = 0; level < queue.GetLevelCount(); ++level) {
        for (int line = 0; line < LinesOf(queue, level) && m_rest.Height() >= m_rowHeight; ++line) {
            if (--toSkip < 0)
                AddQueueRow(queue, level, line);
        }
    }
}

void COrderLists::AddQueueRow(const CTickHKBrokerData& queue, int level, int line)
{
    const CRect row = TakeRow();
    for (const int side : {Bids, Asks}) {
        const CHKBrokerItem& item = queue.GetLevel(level, side);
        const CRect half = HalfOf(row, side);
        const CRect left = InnerHalfOf(half, 0);
        const CRect right = InnerHalfOf(half, 1);
        if (line == 0) {
            AddNumber(left, Field::BidPrice1, item.price);
            // A level without a price shows no quantity either, whatever the item holds.
            AddNumber(right, Field::BookBidVolume, item.price == NO_VALUE ? NO_VALUE : item.quantity);
            continue;
        }
        m_board.AddBox(half.Deflated(1, 0),
                       m_style.colors.GetColor((level + side) % 2 == 0 ? Color::BrokerInfoBG1 : Color::BrokerInfoBG2));
        if (line < QUEUE_HEAD_LINES) {
            AddWord(left, LoadString(IDS_BROKER_NUMBER), DT_LEFT, Color::BrokerTitle);
            AddWord(right, LoadString(IDS_BROKER_NAME), DT_LEFT, Color::BrokerTitle);
        } else if (const int place = line - QUEUE_HEAD_LINES; place < std::ssize(item.brokers)) {
            m_board.AddText(left, FormatBrokerNumber(item.brokers[place]), m_style.colors.GetColor(Color::BrokerInfo),
                            m_style.digitFont);
            AddWord(right, FindBrokerName(item.brokers[place]), DT_LEFT, Color::BrokerInfo);
        }
    }
}

// Neighbouring cards have different backgrounds, like the squares of a chessboard.
void COrderLists::AddCardGround(const CRect& card, int number)
{
    const bool isEven = number % 2 == 0;
    // The second box covers all but the edge of this one, which remains as a border one pixel
    // wide.
    m_board.AddBox(card, m_style.colors.GetColor(isEven ? Color::BrokerInfoBGBorder1 : Color::BrokerInfoBGBorder2));
    m_board.AddBox(card.Deflated(1, 1), m_style.colors.GetColor(isEven ? Color::BrokerInfoBG1 : Color::BrokerInfoBG2));
}

CRect COrderLists::TakeRow()
{
    // Without room for a full row, the result is a rectangle of height 0 and m_rest stays as it
    // is. With 50 pixels and rows of 20, the third call gets height 0 and 10 pixels are left over.
    const int height = m_rest.Height() >= m_rowHeight ? m_rowHeight : 0;
    m_rest.top += height;
    return {m_rest.left, m_rest.top - height, m_rest.right, m_rest.top};
}

void COrderLists::AddWord(const CRect& place, cstr text, UINT alignment, int color)
{
    m_board.AddText(place, text, m_style.colors.GetColor(color), m_style.textFont, alignment);
}

void COrderLists::AddNumber(const CRect& place, int field, double value)
{
    m_board.AddFigure(place, MakeValueCell(m_symbol, field, value, m_style.colors), m_style.digitFont);
}
