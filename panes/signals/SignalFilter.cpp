/*
 * Decides whether a signal passes the settings of a pane. PassesSignalFilter joins the tests with
 * &&, so the first failure ends the check: exchange, symbol list, the limits of the symbol's
 * market, and the user's condition for the signal's alert list. A test that is switched off lets
 * the signal through. Nothing is stored between calls.
 */
#include "panes/signals/SignalFilter.h"

#include "modules/records/StockAttr.h"
#include "panes/signals/SignalModeData.h"

namespace {

constexpr int HUNDREDTHS = 100;

bool IsExchangeLetIn(const CStockAttr& symbol, const CSignalModeData& settings)
{
    const int exchange = symbol.GetExchID();
    // A symbol that isn't known is turned away even if its exchange is chosen.
    if (!symbol.IsKnown() || std::ranges::count(settings.m_exchIDs, exchange) == 0)
        return false;
    switch (exchange) {
    case Exchange::Taiwan:
        return (settings.m_listed && symbol.GetSubExchange() == "T")
               || (settings.m_overTheCounter && symbol.GetSubExchange() == "O");
    case Exchange::HongKong:
        return symbol.GetSymbolType() == SymbolType::ForeignStock ? settings.m_hkStocks : settings.m_hkDerivatives;
    case Exchange::Shanghai: return settings.m_shanghai;
    case Exchange::Shenzhen: return settings.m_shenzhen;
    default: return false;
    }
}

// Returns the CSignalModeData::Market of a symbol. Mainland stocks count as A shares unless they are known to be B
// shares.
int MarketOf(const CStockAttr& symbol)
{
    const bool isB = EqualsNoCase(symbol.GetSubExchange(), "B");
    switch (symbol.GetExchID()) {
    case Exchange::HongKong: return CSignalModeData::HongKong;
    case Exchange::Shanghai: return isB ? CSignalModeData::ShanghaiB : CSignalModeData::ShanghaiA;
    case Exchange::Shenzhen: return isB ? CSignalModeData::ShenzhenB : CSignalModeData::ShenzhenA;
    // Whatever the exchange, the result is a valid index into m_limits.
    default: return CSignalModeData::Taiwan;
    }
}

bool IsWithinLimits(const CSignalItem& item, const CStockAttr& symbol, const CSignalModeData::Limits& limits)
{
    // A limit of 1050 means 10.50, and a price of exactly 10.50 fails. The factor 1.0 makes the
    // division keep the hundredths.
    if (limits.filtersPrice && !(symbol.PriceToDouble(item.price) > 1.0 * limits.price / HUNDREDTHS))
        return false;
    const int averageVolume = symbol.GetBaseAttr().averageVolume;
    // An average volume of 0 fails here, although it is below the limit.
    return !limits.filtersAverageVolume || (averageVolume > 0 && averageVolume < limits.averageVolume);
}

}  // namespace

bool PassesSignalFilter(const CSignalItem& item, const CSignalModeData& settings,
                        const std::set<CString, LessNoCase>& symbols)
{
    const CStaticKey symbol(item.symbol);
    const AlertCondition* condition = settings.FindCondition(item.alertKey);
    return (!settings.m_filterByExch || IsExchangeLetIn(symbol, settings))
           && (!settings.m_symbolList || symbols.contains(item.symbol))
           && IsWithinLimits(item, symbol, settings.m_limits[MarketOf(symbol)])
           && (!condition
               || condition->IsExceededBy(item.volume, item.previousVolume, symbol.GetBaseAttr().tradingUnit));
}
