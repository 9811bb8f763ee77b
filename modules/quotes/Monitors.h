#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"
#include "protocol/feed/News.h"

#include <functional>

// Single trades and signals for those who must see every one. Callbacks come on the module's
// thread, and never after their removal has returned. Symbols and lists are counted.

struct MatchRecord {
    SharedAttr attr;
    Trade trade{};
    int previousTrade = NO_VALUE;
    int reference = NO_VALUE;
    int limitUp = NO_VALUE;
    int limitDown = NO_VALUE;
};

using MatchCallback = std::function<void(const MatchRecord&)>;

// These functions are for touch orders.
void NyDAddAlertEvent(MatchCallback callback);
void NyDRemoveAlertEvent();
BOOL NyDSymbolAddTick(SymbolHandle symbol);
BOOL NyDSymbolRemoveTick(SymbolHandle symbol);

// These functions are for the match monitors.
void NyDAddAlertTSEvent(MatchCallback callback);
void NyDRemoveAlertTSEvent();
void NyDAddAlertTS(const CString& symbols);
void NyDRemoveAlertTS(const CString& symbols);

// For the signal pane. A list that is added brings its signals of the day at once, in one block,
// on the thread of the caller; a signal may so come twice, under the same serial.
void NyDAddCallBackDataEvent(std::function<void(const SignalBlock&)> callback);
void NyDRemoveCallBackDataEvent();
void NyDAddCallBackData(const CString& alertLists);
void NyDRemoveCallBackData(const CString& alertLists);
