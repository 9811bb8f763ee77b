/*
 * Holds the tables of the fields that the quote panel shows for each type of symbol, and of their
 * labels. GetPanelLayout looks up the type, copies its layout and adapts the copy where the depth
 * of bids and asks depends on the symbol. The counts of rows and GetLabel then work on that copy,
 * so the tables themselves stay unchanged. A type that is in no row gets an empty layout.
 */
#include "panes/tick/quote/PanelLayout.h"

#include "modules/records/StockAttr.h"
#include "panes/tick/quote/Book.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/SymbolTypes.h"

#include <utility>

namespace {

using namespace Field;
using Fields = std::vector<int>;

// the panel is laid out for so many rows of brokers; more are shown if there is room
constexpr int USUAL_BROKER_ROWS = 6;

// Types of symbols that exist only on foreign markets
constexpr int PRICE_ONLY_A = 7, PRICE_ONLY_B = 10, PRICE_ONLY_C = 14, PRICE_WITHOUT_AVERAGE = 19;
constexpr int FOREIGN_FUTURES = 13, FOREIGN_FUTURES_WITH_SIZES = 18, PRICE_AND_VOLUME = 26;

// clang-format off
const Fields plain{Last, Change, ChangePercent, High, Low, Average,
                   Time, Volume, TotalVolume, PreviousVolume, Reference, Open};
// The first line is the left column and the second the right, nine fields each, so InnerVolume
// stands beside OuterVolume in the eighth row. A field added to one line only would move the
// border between the columns and break up such pairs.
const Fields stock{Last, Change, ChangePercent, High, Low, Average, Amplitude, InnerVolume, EstimatedVolume,
                   Time, Volume, TotalVolume, PreviousVolume, Reference, Open, TradedValue, OuterVolume, PriceEarningsRatio};
const Fields futures{Last, Change, ChangePercent, PriceGap, High, Low, Average,
                     Time, Volume, TotalVolume, PreviousVolume, OpenInterest, Reference, Open};
const Fields option{Last, Change, ChangePercent, Field::IntrinsicValue, High, Low, Average,
                    Time, Volume, TotalVolume, PreviousVolume, OpenInterest, Reference, Open};
const Fields market{Last, Change, ChangePercent, High, Low, Average, EstimatedVolume,
                    Time, Volume, TotalVolume, PreviousVolume, Reference, Open, PriceGap};
// ORDER_RATIO_FIELD has a label in marketIndexLabels only. In a layout for another type it would
// have an empty label unless the layout brings its own.
const Fields marketBreadth{Advancing, Declining, Unchanged, BuyOrderVolume, SellOrderVolume, OrderVolumeGap,
                           TradedVolume, InnerVolume, OuterVolume, VolumePerBuyOrder, VolumePerSellOrder, ORDER_RATIO_FIELD};
const Fields indexBreadth{StocksAtBid, StocksAtAsk, Unchanged, Advancing, Declining, AtLimitUp,
                          InnerVolume, OuterVolume, UnchangedTurnover, AdvancingTurnover, DecliningTurnover, AtLimitDown};
// Differs from indexBreadth in the last row only: the volumes of buy and sell orders replace the
// counts of stocks at their limits.
const Fields quantityBreadth{StocksAtBid, StocksAtAsk, Unchanged, Advancing, Declining, BuyOrderVolume,
                             InnerVolume, OuterVolume, UnchangedTurnover, AdvancingTurnover, DecliningTurnover, SellOrderVolume};

// The layouts copy the lists above when the program starts. Globals of one source file are
// initialized from top to bottom, so the lists have to be defined before this table. A type should
// be in one row only, because the search takes the first row that has it.
const std::pair<std::vector<int>, PanelLayout> layouts[] = {
    {{SymbolType::Stock, SymbolType::ForeignStock},  {stock, true, BOOK_LEVELS}},
    {{SymbolType::Futures},                          {futures, true, BOOK_LEVELS}},
    {{SymbolType::Option},                           {option, true, BOOK_LEVELS}},
    {{SymbolType::EmergingStock},                    {plain, true, BOOK_LEVELS}},
    {{SymbolType::MarketIndex},                      {market, true, 0, marketBreadth, true}},
    {{SymbolType::Index, SymbolType::OrderIndex},    {plain, true, 0, indexBreadth}},
    {{SymbolType::QuantityIndex},                    {plain, true, 0, quantityBreadth}},
    {{SymbolType::DerivativesIndex},                 {futures}},
    {{SymbolType::ForeignIndex, PRICE_AND_VOLUME},   {plain}},
    {{SymbolType::BrokerQuoted},                     {.upper = plain, .hasBrokers = true}},
    {{SymbolType::Rate},                         {{Last, Bid, Change, ChangePercent, PreviousRate, High, Low, Average,
                                                   Time, Ask, Bank, Volume, TotalVolume, PreviousVolume, Reference, Open}}},
    {{PRICE_ONLY_A, PRICE_ONLY_B, PRICE_ONLY_C}, {{Last, Change, ChangePercent, High, Time, Reference, Open, Low}}},
    {{PRICE_WITHOUT_AVERAGE},                    {{Last, Change, ChangePercent, High, Low, Time, Reference, Open}}},
    {{FOREIGN_FUTURES},                          {{Last, Bid, Change, ChangePercent, PriceGap, High, Low, Average,
                                                   Time, Ask, Volume, TotalVolume, PreviousVolume, OpenInterest, Reference, Open}}},
    {{FOREIGN_FUTURES_WITH_SIZES},               {{Last, Bid, Change, ChangePercent, PriceGap, High, Low, Average, BidVolume1,
                                                   Time, Ask, Volume, TotalVolume, PreviousVolume, OpenInterest, Reference, Open, AskVolume1}}},
};

constexpr UINT IDS_INDEX = 39004;             // 指數
constexpr UINT IDS_BID_SIZE = 39011;          // 委買
constexpr UINT IDS_ASK_SIZE = 39012;          // 委賣
constexpr UINT IDS_LIMIT_UP_COUNT = 40021;    // 漲停家
constexpr UINT IDS_LIMIT_DOWN_COUNT = 40023;  // 跌停家
constexpr UINT IDS_RISING = 40045;            // 上漲
constexpr UINT IDS_FALLING = 40046;           // 下跌
constexpr UINT IDS_SYMBOL_WITHOUT_SIZES = 60085;  // TPFI.TW

// A second id of 0 means that the label is a single text. Otherwise FindLabel joins both with a
// slash: Advancing of a market index becomes 上漲/漲停家.
struct Label {
    int field;
    UINT textId;
    UINT secondTextId = 0;
};

// The fallback for every type of symbol. A field shown in a panel needs an entry here, or in a
// table that GetLabel asks earlier, or else its label is empty.
const std::vector<Label> usualLabels{
    {Last, 39001},                // 成交
    {Time, 39003},                // 時間
    {Volume, 39005},              // 單量
    {TotalVolume, 39006},         // 總量
    {Bid, 39007},                 // 買進
    {Ask, 39008},                 // 賣出
    {BidPrice1, 39007},
    {AskPrice1, 39008},
    {BidVolume1, IDS_BID_SIZE},
    {AskVolume1, IDS_ASK_SIZE},
    {BuyOrderVolume, IDS_BID_SIZE},
    {SellOrderVolume, IDS_ASK_SIZE},
    {Bank, 39017},                // 銀行
    {TradedVolume, 39139},        // 成交(萬張)
    {EstimatedVolume, 39140},     // 估計量
    {Change, 40001},              // 漲跌
    {ChangePercent, 40002},       // 漲跌幅
    {High, 40004},                // 最高
    {Low, 40005},                 // 最低
    {Average, 40006},             // 均價
    {PreviousVolume, 40007},      // 昨量
    {Reference, 40008},           // 昨收
    {OpenInterest, 40009},        // 未平倉
    {Open, 40010},                // 開盤
    {StocksAtBid, 40011},         // 內盤家
    {InnerVolume, 40012},         // 內盤量
    {StocksAtAsk, 40013},         // 外盤家
    {OuterVolume, 40014},         // 外盤量
    {Unchanged, 40015},           // 平盤家
    {UnchangedTurnover, 40016},   // 平盤量
    {Advancing, 40017},           // 上漲家
    {AdvancingTurnover, 40018},   // 上漲量
    {Declining, 40019},           // 下跌家
    {DecliningTurnover, 40020},   // 下跌量
    {AtLimitUp, IDS_LIMIT_UP_COUNT},
    {AtLimitDown, IDS_LIMIT_DOWN_COUNT},
    {VolumePerBuyOrder, 40029},   // 均買張
    {VolumePerSellOrder, 40030},  // 均賣張
    {PreviousRate, 40036},        // 前匯價
    {EarningsPerShare, 40047},    // 每股盈餘
    {ShownUnit, 40048},           // 交易單位
    {PriceGap, 40050},            // 價差
    {Amplitude, 40051},           // 振幅
    {TradedValue, 40052},         // 成交值
    {OrderVolumeGap, 40053},      // 委買賣差
    {PriceEarningsRatio, 40059},  // 本益比
    {Field::IntrinsicValue, 43344},  // 內含值
};

// Asked before usualLabels, so it only needs the fields whose text differs for a market index.
// BuyOrderVolume, for example, has its unit in the label here.
const std::vector<Label> marketIndexLabels{
    {BuyOrderVolume, 39137},   // 委買(萬張)
    {SellOrderVolume, 39138},  // 委賣(萬張)
    {Advancing, IDS_RISING, IDS_LIMIT_UP_COUNT},
    {Declining, IDS_FALLING, IDS_LIMIT_DOWN_COUNT},
    {ORDER_RATIO_FIELD, IDS_BID_SIZE, IDS_ASK_SIZE},
};
// clang-format on

std::optional<CString> FindLabel(const std::vector<Label>& table, int field)
{
    const auto label = std::ranges::find(table, field, &Label::field);
    if (label == table.end())
        return std::nullopt;
    return LoadString(label->textId) + (label->secondTextId ? "/" + LoadString(label->secondTextId) : "");
}

// Adds one field at the bottom of each column. From {a, b, c, d}, with x at the left and y at the
// right, it makes {a, b, x, c, d, y}. The middle is the end of the left column only if the list
// has two columns and an even number of fields.
void AppendRow(Fields& fields, int left, int right)
{
    fields.insert(fields.begin() + std::ssize(fields) / 2, left);
    fields.push_back(right);
}

// AdaptToForeignStock changes the layout for a foreign stock. If there is only one level of bids and asks, the best
// prices are shown among the other fields.
void AdaptToForeignStock(PanelLayout& layout, const CStockAttr& symbol)
{
    constexpr int subTypesWithEarnings[] = {2, 201, 202, 203, 204};
    // A missing attribute keeps the bar too, because an empty optional is not equal to 1.
    layout.hasInOutBar = symbol.GetExtAttrIntField(ExtAttr::NoInnerOuterBar) != 1;
    if (layout.bookLevels > 1) {
        if (std::ranges::count(subTypesWithEarnings, symbol.GetSubType()) > 0)
            AppendRow(layout.upper, EarningsPerShare, ShownUnit);
        return;
    }
    layout.upper = plain;
    // Reads the depth and sets it to 0 in one step, so that the single level isn't also shown and
    // counted as a book in the lower part. With one level, the 12 plain fields become 16, which is
    // eight rows, or 14 for the symbol without sizes.
    const bool hasBestPrices = std::exchange(layout.bookLevels, 0) == 1;
    if (hasBestPrices)
        AppendRow(layout.upper, BidPrice1, AskPrice1);
    if (!hasBestPrices || symbol.GetID() != LoadString(IDS_SYMBOL_WITHOUT_SIZES))
        AppendRow(layout.upper, BidVolume1, AskVolume1);
}

}  // namespace

int PanelLayout::CountUpperRows() const
{
    // An incomplete last row isn't counted: 13 fields in two columns give 6 rows. Lists therefore
    // have to fill their rows, if need be with NO_FIELD.
    return static_cast<int>(upper.size()) / columns;
}

int PanelLayout::CountLowerRows() const
{
    // The brokers take the place of everything else in the lower part, so its other members are
    // not counted.
    if (hasBrokers)
        return USUAL_BROKER_ROWS;
    // Each flag counts as one row, and a book needs one more row than it has levels, for its
    // heads. A market index has 1 + 1 + 12 / 2 = 8 rows; a stock with three levels and an in-out
    // bar has 1 + 4 = 5.
    return hasInOutBar + hasMarketButtons + static_cast<int>(lower.size()) / columns
           + (bookLevels > 0 ? bookLevels + 1 : 0);
}

bool HasBreadth(const CStockAttr& symbol)
{
    return IsIndexWithBreadth(symbol.GetSymbolType(), symbol.GetSubType());
}

PanelLayout GetPanelLayout(const CStockAttr& symbol)
{
    // A foreign index with breadth borrows the layout of OrderIndex, which has the figures of the
    // members. The row for ForeignIndex has an upper part only.
    const bool isLikeOurs = symbol.GetSymbolType() == SymbolType::ForeignIndex && HasBreadth(symbol);
    const int type = isLikeOurs ? SymbolType::OrderIndex : symbol.GetSymbolType();
    const auto found =
        std::ranges::find_if(layouts, [&](const auto& row) { return std::ranges::count(row.first, type) > 0; });
    if (found == std::end(layouts))
        return {};
    // A copy, because the steps below change it for this symbol alone.
    PanelLayout layout = found->second;
    // A symbol that doesn't tell its depth gets the full BOOK_LEVELS, and other values are limited
    // to what the book can show. This has to come before AdaptToForeignStock, which decides by the
    // depth.
    if (type == SymbolType::Futures || type == SymbolType::ForeignStock)
        layout.bookLevels =
            std::clamp(symbol.GetExtAttrIntField(ExtAttr::BookDepth).value_or(BOOK_LEVELS), 0, BOOK_LEVELS);
    if (type == SymbolType::ForeignStock)
        AdaptToForeignStock(layout, symbol);
    return layout;
}

CString PanelLayout::GetLabel(int field, int symbolType) const
{
    // The most specific label wins: first the layout's own, then the text for the value of a home
    // index, then the table for market indices, and last the usual one.
    if (labels.contains(field))
        return labels.at(field);
    // Has to precede the tables, since usualLabels also has an entry for Last and would label the
    // index as a trade.
    if (field == Last && IsHomeIndexType(symbolType))
        return LoadString(IDS_INDEX);
    const auto own = symbolType == SymbolType::MarketIndex ? FindLabel(marketIndexLabels, field) : std::nullopt;
    return own ? *own : FindLabel(usualLabels, field).value_or("");
}
