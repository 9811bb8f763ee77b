/*
 * Lists a stock's trial matches with the trade list of the base class, which gets its rows and
 * columns from MakeRows. For any other type of symbol, the view has a notice to show instead.
 */
#include "modules/records/StockAttr.h"
#include "panes/tick/auction/TrialRows.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_TRIAL_PRICE = 39026;       // 試撮價
constexpr UINT IDS_TRIAL_VOLUME = 39027;      // 試撮量
constexpr UINT IDS_NO_TRIAL_MATCHES = 41099;  // 本商品不提供模擬試撮

// The trial matches of a stock's auctions.
class CTickStockSimulate : public CTickTSWnd {
protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override
    {
        std::vector<TradeColumn> columns = MakeTradeColumns({Field::Time, Field::Bid, Field::Ask});
        // Price and volume get headings of their own, so that trial figures are not taken for real
        // trades. The order of the columns here is the order on the screen.
        columns.push_back({Field::Last, LoadString(IDS_TRIAL_PRICE)});
        columns.push_back({Field::Volume, LoadString(IDS_TRIAL_VOLUME)});
        return std::make_unique<CTrialRows>(symbol, TickSeries::TrialMatches, columns);
    }

    CString GetUnsupportedNotice() const override { return LoadString(IDS_NO_TRIAL_MATCHES); }
};

bool IsStock(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == SymbolType::Stock;
}

const TickView<CTickStockSimulate> view{TickKind::TrialMatches, IsStock};

}  // namespace
