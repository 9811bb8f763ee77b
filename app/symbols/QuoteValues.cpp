/*
 * Decides whether a stock's quote shows the simulated matches of an auction, and which fields then
 * replace the usual ones. MapPeriodCodeToField knows no state, so the check by
 * IsSimulatedMatchingQuote has to come first.
 */
#include "app/symbols/QuoteValues.h"

#include "app/settings/SysParam.h"
#include "modules/records/StockKey.h"

namespace {

constexpr int LAST_AUCTIONED_SUB_TYPE = 7;

bool ShowsSimulation(char state)
{
    switch (state) {
    case TradingState::OpeningAuction:
    case TradingState::OpenDeferred:
    case TradingState::OtherAuction:
    case TradingState::Simulated: return true;
    // Around the close the setting decides, while the states above show simulated matches in any
    // case.
    case TradingState::CloseDeferred:
    case TradingState::ClosingAuction: return GetSysParam().ShowSimQuote;
    default: return false;
    }
}

}  // namespace

bool IsSimulatedMatchingQuote(const CStockKey* symbol)
{
    // The null test must stay first, as the rest reads the symbol. A quote without a valid
    // simulated time, such as 0, does not count, whatever its state.
    return symbol && symbol->GetSymbolType() == SymbolType::Stock && symbol->GetExchID() == Exchange::Taiwan
           && symbol->GetSubType() >= 0 && symbol->GetSubType() <= LAST_AUCTIONED_SUB_TYPE
           && ShowsSimulation(symbol->GetQuote().state) && IsValidSecondOfDay(symbol->GetQuote().simulated.time);
}

int MapPeriodCodeToField(int field)
{
    switch (field) {
    case Field::Time: return Field::SimulatedTime;
    case Field::Last: return Field::SimulatedPrice;
    case Field::Volume: return Field::SimulatedVolume;
    case Field::TotalVolume: return Field::SimulatedTotalVolume;
    case Field::Side: return Field::SimulatedSide;
    case Field::Change: return Field::SimulatedChange;
    case Field::ChangePercent: return Field::SimulatedChangePercent;
    default: return field;
    }
}
