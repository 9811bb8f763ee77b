/*
 * Shows the cooling-off and closing auction figures of a Hong Kong stock as a two-column table in
 * the tick pane. MakeLayout names the fields and their labels, and MakeCell turns the value of one
 * field into a cell. A symbol that fails HasMarketRules gets an empty layout, and GetNotice then
 * supplies the text that explains why.
 */
#include "modules/records/StockKey.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

using namespace Field;

constexpr UINT IDS_COOLING_OFF = 42160;       // 市調冷卻期(VCM)
constexpr UINT IDS_CLOSING_AUCTION = 42161;   // 收市競價
// LabelOf adds the distance of a field from AuctionReference to this ID, so the strings must stand
// in the order of the Field values. The twelve fields of ROWS have room from 42162 to 42173,
// because 42174 is already the first direction text.
constexpr UINT IDS_FIRST_FIELD_BASE = 42162;  // CAS參考價, and one for each further field
constexpr UINT IDS_MORE_TO_BUY = 42174;       // 買多於賣
constexpr UINT IDS_BALANCED = 42175;          // 買賣股數相同
constexpr UINT IDS_MORE_TO_SELL = 42176;      // 賣多於買
constexpr UINT IDS_NO_MARKET_RULES = 42177;   // 本商品不支援市場制度

// These stand among field numbers in ROWS and in the label map, so they must differ from the
// fields used there.
constexpr int COOLING_OFF_TITLE = 6011, CLOSING_AUCTION_TITLE = 6012;

// Each pair is one line of the table, left and right. NO_FIELD keeps a place empty, so that the
// entries below it stay level with their neighbours.
constexpr std::pair<int, int> ROWS[] = {
    {COOLING_OFF_TITLE, NO_FIELD},         {CoolingOffReference, CoolingOffStart},
    {CoolingOffUpperLimit, CoolingOffEnd}, {CoolingOffLowerLimit, NO_FIELD},
    {CLOSING_AUCTION_TITLE, NO_FIELD},     {AuctionReference, IndicativePrice},
    {AuctionUpperLimit, IndicativeVolume}, {AuctionLowerLimit, NO_FIELD},
    {ImbalanceVolume, NO_FIELD},           {ImbalanceDirection, NO_FIELD},
};

// Both conditions count: a foreign stock of another exchange has no such rules, nor has a Hong
// Kong symbol of another type.
bool HasMarketRules(const CStockAttr& symbol)
{
    return symbol.GetExchID() == Exchange::HongKong && symbol.GetSymbolType() == SymbolType::ForeignStock;
}

CString LabelOf(int field)
{
    switch (field) {
    case NO_FIELD: return {};
    case COOLING_OFF_TITLE: return LoadString(IDS_COOLING_OFF);
    case CLOSING_AUCTION_TITLE: return LoadString(IDS_CLOSING_AUCTION);
    default: return LoadString(IDS_FIRST_FIELD_BASE + (field - AuctionReference));
    }
}

CString DirectionText(int direction)
{
    // The field holds a character code as an integer. A value such as 0, which is none of the
    // three letters, shows the placeholder.
    switch (direction) {
    case 'B': return LoadString(IDS_MORE_TO_BUY);
    case 'N': return LoadString(IDS_BALANCED);
    case 'S': return LoadString(IDS_MORE_TO_SELL);
    default: return NO_VALUE_TEXT;
    }
}

// The exchange's rules for a Hong Kong stock: the cooling-off period after a large price move, and the closing
// auction.
class CHKMarketRuleWnd : public CTickQuoteWnd {
protected:
    PanelLayout MakeLayout(const CStockKey& symbol) const override
    {
        PanelLayout layout;
        if (!HasMarketRules(symbol))
            return layout;
        layout.sectionTitles = {COOLING_OFF_TITLE, CLOSING_AUCTION_TITLE};
        // The layout takes the whole left column first and then the right one. With ten rows,
        // CoolingOffReference becomes entry 1 and CoolingOffStart, its neighbour, entry 11.
        for (const auto column : {&std::pair<int, int>::first, &std::pair<int, int>::second}) {
            for (const auto& row : ROWS) {
                layout.upper.push_back(row.*column);
                layout.labels[row.*column] = LabelOf(row.*column);
            }
        }
        return layout;
    }

    QuoteCell MakeCell(const CStockKey& symbol, int field) const override
    {
        const int value = symbol.GetField(field);
        const auto plain = [&](cstr text) { return MakePlainCell(text, GetColor(Color::PriceNormal)); };
        switch (field) {
        case IndicativeVolume:
        case ImbalanceVolume: return plain(FormatFieldValue(symbol, Volume, value));
        case ImbalanceDirection: return plain(DirectionText(value));
        case CoolingOffStart:
        case CoolingOffEnd: return plain(symbol.GetFieldText(field));
        default:
            // A price of 0 means that there is no figure yet, so it is passed on as NO_VALUE and
            // not shown as a price.
            return MakePriceCell(symbol, value == 0 ? NO_VALUE : value, {.reference = symbol.GetQuote().reference},
                                 GetColors());
        }
    }

    CString GetNotice() const override
    {
        return HasMarketRules(*GetStockKey()) ? CTickQuoteWnd::GetNotice() : LoadString(IDS_NO_MARKET_RULES);
    }
};

const TickView<CHKMarketRuleWnd> view{TickKind::MarketRules, HasMarketRules};

}  // namespace
