// The reports that brokers and the order router push. They arrive on channels, which are named by a message ID. The
// records for a message ID and key are stored, numbered from 1. Any thread may call.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

// Posted to the window of NyTMInit: wParam is a TradeMsgNotice kind, lParam a handle for NyTMGetNotify.
constexpr UINT WM_TRADE_MESSAGE = WM_USER + 120;

namespace ChannelState {
// Whether a channel for pushed reports is connected. 101 also means connected, 201 and 202 disconnected, a negative
// number that connecting has failed.
enum : int { Connected = 100, Disconnected = 200, ServerSilent = 205 };
}  // namespace ChannelState

struct TradeMsgNotice {
    enum Kind : int {
        Invalid = -1,
        Channels = 0,
        NewDay = 1,
        OneRecord = 2,
        Records = 3,
        Closed = 4,
        InstantText = 5,
        Pushed = 10
    };

    Kind kind = Invalid;
    CString messageId, messageKey;
    int first = 0, count = 0;
    CString channels;  // channel names, joined with ","
    int state = 0;
    CString text;
};

class ITradeMsgEvent {
public:
    // Called on a thread of the module with kind Pushed. Must return at once: only store the handle.
    virtual BOOL TradeMsgNotify(int kind, LPARAM handle) = 0;

protected:
    ~ITradeMsgEvent() = default;
};

BOOL NyTMInit(HWND window, ITradeMsgEvent* event);
void NyTMFini();  // after its return, the event is not called any more

// NyTMsgConnect and NyTMsgDisconnect are answered by a notice of kind Channels. The day's records are stored by then.
void NyTMsgConnect(cstr channel);
void NyTMsgDisconnect(cstr channel);

// NyTAddMsg asks for notices about new records with this message ID and key. Each call needs a call of NyTRemoveMsg.
BOOL NyTAddMsg(cstr messageId, cstr messageKey);
void NyTRemoveMsg(cstr messageId, cstr messageKey);

int NyTGetMsgSymbolCount(cstr messageId, cstr messageKey);
// Returns up to `count` records, beginning with the one that has the number `first`.
std::vector<CString> NyTGetMsgSymbolData(cstr messageId, cstr messageKey, int first, int count);

// Returns the posted notice and forgets it. An unknown or used handle gives kind Invalid.
TradeMsgNotice NyTMGetNotify(LPARAM handle);

// Other names of NyTMsgConnect and NyTMsgDisconnect, for the channels of the order router.
inline constexpr auto& NyDMsgConnect = NyTMsgConnect;
inline constexpr auto& NyDMsgDisconnect = NyTMsgDisconnect;
