#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"
#include "protocol/feed/News.h"

#include <functional>

// Reports single trades and signals to receivers that must not miss any. Callbacks run on the module's thread, and
// never after the function that removes them has returned. A symbol or list that was added twice must be removed twice.

struct MatchRecord {
    SharedAttr attr;
    Trade trade{};
    int previousTrade = NO_VALUE;
    int reference = NO_VALUE;
    int limitUp = NO_VALUE;
    int limitDown = NO_VALUE;
};

using MatchCallback = std::function<void(const MatchRecord&)>;

// For touch orders: reports each trade of the symbols added by NyDSymbolAddTick.
void NyDAddAlertEvent(MatchCallback callback);
void NyDRemoveAlertEvent();
BOOL NyDSymbolAddTick(SymbolHandle symbol);
BOOL NyDSymbolRemoveTick(SymbolHandle symbol);

// For the match monitors: reports each trade of the symbols added by NyDAddAlertTS.
void NyDAddAlertTSEvent(MatchCallback callback);
void NyDRemoveAlertTSEvent();
void NyDAddAlertTS(const CString& symbols);
void NyDRemoveAlertTS(const CString& symbols);

// Calls `callback` with each new signal of the lists that NyDAddCallBackData has added. That function itself reports
// the day's earlier signals, so the same signal can come twice.
void NyDAddCallBackDataEvent(std::function<void(const SignalBlock&)> callback);
void NyDRemoveCallBackDataEvent();
void NyDAddCallBackData(const CString& alertLists);
void NyDRemoveCallBackData(const CString& alertLists);
