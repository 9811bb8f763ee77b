#include "modules/quotes/Monitors.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

namespace {

void CountMatchMonitors(const CString& symbols, int change)
{
    for (const CString& id : SplitSymbols(symbols))
        CQuoteModule::Get().CountMonitor(Monitor::Matches, NyDGetSymbol(id), change);
}

}  // namespace

void NyDAddAlertEvent(MatchCallback callback)
{
    CQuoteModule::Get().onTouchOrderTrade.Set(std::move(callback));
}

void NyDRemoveAlertEvent()
{
    CQuoteModule::Get().onTouchOrderTrade.Set(nullptr);
}

BOOL NyDSymbolAddTick(SymbolHandle symbol)
{
    return CQuoteModule::Get().CountMonitor(Monitor::TouchOrders, symbol, 1);
}

BOOL NyDSymbolRemoveTick(SymbolHandle symbol)
{
    return CQuoteModule::Get().CountMonitor(Monitor::TouchOrders, symbol, -1);
}

void NyDAddAlertTSEvent(MatchCallback callback)
{
    CQuoteModule::Get().onMatch.Set(std::move(callback));
}

void NyDRemoveAlertTSEvent()
{
    CQuoteModule::Get().onMatch.Set(nullptr);
}

void NyDAddAlertTS(const CString& symbols)
{
    CountMatchMonitors(symbols, 1);
}

void NyDRemoveAlertTS(const CString& symbols)
{
    CountMatchMonitors(symbols, -1);
}

void NyDAddCallBackDataEvent(std::function<void(const SignalBlock&)> callback)
{
    CQuoteModule::Get().onSignals.Set(std::move(callback));
}

void NyDRemoveCallBackDataEvent()
{
    CQuoteModule::Get().onSignals.Set(nullptr);
}

void NyDAddCallBackData(const CString& alertLists)
{
    for (const CString& list : SplitSymbols(alertLists)) {
        CQuoteModule::Get().CountAlertList(list, 1);
        CQuoteModule::Get().SendSignalsOf(list);
    }
}

void NyDRemoveCallBackData(const CString& alertLists)
{
    for (const CString& list : SplitSymbols(alertLists))
        CQuoteModule::Get().CountAlertList(list, -1);
}
