#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Calendar.h"
#include "platform/windows/Messaging.h"
#include "protocol/feed/Channels.h"

#include <functional>

// Life of the quote module, its line and its events.

class IQuoteFeed;

// Posted to the window of NyDSInit: wParam is a NyDEvent, lParam a handle for NyDGetNotify.
// Sent on from there to every registered window with lParam = const NyDNotify*.
constexpr UINT WM_QUOTE_EVENT = WM_USER + 100;

// Start: call these in this order. Queries answer from NyDInitData on, and are empty after NyDFiniData.
void NyDInit();                                      // keeps the servers until NyDFini
BOOL NyDInitData();                                  // with the feed of GetServers
BOOL NyDInitData(std::shared_ptr<IQuoteFeed> feed);  // with any other source
BOOL NyDSInit(HWND window);

// End: call these in this order.
void NyDSFini();
void NyDFiniData();
void NyDFini();  // no callback is left, no refresh open

// What the login has granted. Without its key neither channel opens.
void NyDSetAuth(const FeedRights& rights);
void NyDSetExch(const CString& substitutes);  // "code:number;code:number", for both channels

// The login's date and time. They go on by the local clock while the feed tells none; -1 forgets them.
void NyDSetServerTime(int date, int time);

// The channel of bars, data series and tables, then that of the quotes. Disconnecting twice does no harm.
BOOL NyDDBConnect(const CString& server);
void NyDDBDisconnect();
BOOL NyDRTConnect(const ConnectionInfo& info);  // TRUE: started; the outcome comes as NyDEvent::SystemStatus
void NyDRTDisconnect();
BOOL NyDRTGetPullState();  // whether the quotes are pulled over HTTP

// Has a whole exchange pushed. FALSE: the login has not granted it.
BOOL NyDAddExchange(int exchange);
void NyDRemoveExchange(int exchange);

// Further LineOptions.
void NyDSetPullFreq(int exchange, int frequency);
void NyDRTSetEcho(int echo);
void NyDRTSetNoDelay(int noDelay);
void NyDRTSetEchoPeriod(int period);
void NyDRTSetMonitorSymbol(const CString& symbol);

// Takes the record of a posted event. A handle that is unknown, used or overtaken by a new
// trading day gives NyDEvent::Invalid. Until it is taken, further changes of its symbol join it.
NyDNotify NyDGetNotify(LPARAM handle);

// Posts an event that comes back as NyDEvent::MsgData on the window's thread; equal kinds merge. Any thread may ask.
void NyDAddMsgDataNotify(int kind);

int NyDGetServerDate();  // yyyymmdd; 0: unknown
int NyDGetServerTime();  // hhmmss; -1: unknown

// A forced logout or relogin waits a random time of at most this.
int NyDGetLongestLogoutDelaySecs();

struct FrameSummary {
    long long bytes = 0;
    long long frames = 0;
    long long errors = 0;  // how often the line failed
    CTime lastDataTime;
};
FrameSummary NyDGetFrameSummary();

bool NyDStandsStill(int lineStatus);  // no quote comes from then on

// NyDDescribeLoss tells the user since when prices stand still. Empty while quotes flow.
CString NyDDescribeLoss();

// Callbacks come on the module's thread, and never after their removal has returned.
void NyDAddTimerEvent(std::function<void(int date, int time)> callback);  // about once a second
void NyDRemoveTimerEvent();
void NyDAddMsgEvent(std::function<void(MessageKind kind, const CString& data)> callback);
void NyDRemoveMsgEvent();
