/*
 * Loads a symbol's quote and bars and keeps them current as quote events arrive. Open must succeed
 * before events are passed in, because OnDataNotify uses `symbol` unchecked. New bars don't change
 * `series` until Measure is called again.
 */
#include "panes/effect/EffectSymbol.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/History.h"
#include "modules/utility/Frequency.h"

bool EffectSymbol::Open(cstr id, int frequency)
{
    symbol = std::make_unique<CStockKey>();
    if (!symbol->Setup(id))
        return false;
    symbol->UpdateQuote();
    LoadHistory(frequency);
    return true;
}

bool EffectSymbol::OnDataNotify(int event, const NyDNotify* notice)
{
    if (!symbol->OnNyDSDataNotify(event, notice))
        return false;
    // These two events only add trades to the existing bars; other events that concern the symbol
    // reload the history.
    if (event == NyDEvent::SymbolChange || event == NyDEvent::SymbolTick)
        TakeTrades();
    else
        LoadHistory(bars.GetFrequency());
    return true;
}

void EffectSymbol::LoadHistory(int wantedFrequency)
{
    // A symbol without adjusted data falls back to the unadjusted bars of the same period.
    const int frequency =
        symbol->IsAdjustDataAvailable() ? wantedFrequency : CFrequencyUtility::Unadjusted(wantedFrequency);
    bars = {frequency, GetTradeSessions(symbol.get())};
    bars.SetHistory(symbol->GetHistData(frequency));
    TakeTrades();
}

// Adds the latest trades to the bars, but not before the history has arrived: today's bar alone would look like the
// whole period.
void EffectSymbol::TakeTrades()
{
    if (bars.GetCount() > 0 || !NyDLacksHistory(symbol->GetBaseAttr().handle, bars.GetFrequency()))
        bars.Update(BarSources::Of(*symbol));
}
