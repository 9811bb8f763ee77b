#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Calendar.h"
#include "platform/windows/Messaging.h"
#include "protocol/feed/Channels.h"

#include <functional>

// Starts and ends the quote module, connects it to the servers and delivers its events.

class IQuoteFeed;

// Posted to the window of NyDSInit: wParam is a NyDEvent, lParam a handle for NyDGetNotify. The stock manager then
// sends the message to every registered window, with a const NyDNotify* as lParam.
constexpr UINT WM_QUOTE_EVENT = WM_USER + 100;

// To start the module, call these functions in this order. Queries return data from NyDInitData on; after NyDFiniData
// they return nothing.
void NyDInit();                                      // keeps the result of GetServers alive until NyDFini
BOOL NyDInitData();                                  // with the feed of GetServers
BOOL NyDInitData(std::shared_ptr<IQuoteFeed> feed);  // with any other source
BOOL NyDSInit(HWND window);

// To end the module, call these functions in this order.
void NyDSFini();
void NyDFiniData();
void NyDFini();  // removes all callbacks and ends an open refresh

// Sets what the login has granted. Without FeedRights::key no connection can be opened.
void NyDSetAuth(const FeedRights& rights);
void NyDSetExch(const CString& substitutes);  // replaces exchanges, such as by one with late data: "code:number;..."

// Sets the date and time from the login, which then continue by the local clock. Used only while the feed does not tell
// the time; -1 forgets them.
void NyDSetServerTime(int date, int time);

// NyDDBConnect opens the connection for price bars, data series and tables; NyDRTConnect the one for quotes.
// Disconnecting twice does no harm.
BOOL NyDDBConnect(const CString& server);
void NyDDBDisconnect();
BOOL NyDRTConnect(const ConnectionInfo& info);  // TRUE: it has begun; NyDEvent::SystemStatus tells whether it worked
void NyDRTDisconnect();
BOOL NyDRTGetPullState();  // TRUE: quotes are fetched by repeated HTTP requests

// Makes the server send the quotes of a whole exchange. FALSE: the login has not granted the exchange.
BOOL NyDAddExchange(int exchange);
void NyDRemoveExchange(int exchange);

// Functions that tune the connection to the quote server: each sets one member of LineOptions.
void NyDSetPullFreq(int exchange, int frequency);
void NyDRTSetEcho(int echo);
void NyDRTSetNoDelay(int noDelay);
void NyDRTSetEchoPeriod(int period);
void NyDRTSetMonitorSymbol(const CString& symbol);

// Returns the posted event and forgets it. Until then, further changes of the same symbol are added to the event.
// NyDEvent::Invalid when the handle is unknown or used, or when a new trading day has begun meanwhile.
NyDNotify NyDGetNotify(LPARAM handle);

// Posts NyDEvent::MsgData with this kind, a MsgDataKind. If the same kind is still waiting, there is only one event.
// Any thread may call.
void NyDAddMsgDataNotify(int kind);

int NyDGetServerDate();  // yyyymmdd; 0: unknown
int NyDGetServerTime();  // hhmmss; -1: unknown

// Returns how long the client waits at most before a forced logout or relogin. The actual time is random.
int NyDGetLongestLogoutDelaySecs();

struct FrameSummary {
    long long bytes = 0;
    long long frames = 0;
    long long errors = 0;  // how often the connection failed
    CTime lastDataTime;
};
FrameSummary NyDGetFrameSummary();

bool NyDStandsStill(int lineStatus);  // true: in this LineStatus quotes have stopped, as after a lost connection

// The text that tells the user since when no quotes have come. Empty while they come.
CString NyDDescribeLoss();

// Callbacks run on the module's thread, and never after the function that removes them has returned.
void NyDAddTimerEvent(std::function<void(int date, int time)> callback);  // called about once a second
void NyDRemoveTimerEvent();
void NyDAddMsgEvent(std::function<void(MessageKind kind, const CString& data)> callback);
void NyDRemoveMsgEvent();
