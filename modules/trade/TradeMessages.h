// Reports that brokers and the order router push. A channel is named by a message ID; a message symbol,
// named by ID and key, is a store of records that are numbered from 1. Any thread may call.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

// Posted to the window of NyTMInit: wParam is a TradeMsgNotice kind, lParam a handle for NyTMGetNotify.
constexpr UINT WM_TRADE_MESSAGE = WM_USER + 120;

namespace ChannelState {
enum : int { Connected = 100, Disconnected = 200 };  // 101, 201 and 202 mean the same; negative: failed
}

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
    CString channels;  // names with commas
    int state = 0;
    CString text;
};

class ITradeMsgEvent {
public:
    // Kind Pushed, on a thread of the module: only queue the handle.
    virtual BOOL TradeMsgNotify(int kind, LPARAM handle) = 0;

protected:
    ~ITradeMsgEvent() = default;
};

BOOL NyTMInit(HWND window, ITradeMsgEvent* event);
void NyTMFini();  // the event is not called any more when it returns

// Connecting and disconnecting are answered by a notice of kind Channels. The day's records are in the stores by then.
void NyTMsgConnect(cstr channel);
void NyTMsgDisconnect(cstr channel);

// Registrations are counted. Without one, a symbol has no notices.
BOOL NyTAddMsg(cstr messageId, cstr messageKey);
void NyTRemoveMsg(cstr messageId, cstr messageKey);

int NyTGetMsgSymbolCount(cstr messageId, cstr messageKey);
// fewer than `count` at the end
std::vector<CString> NyTGetMsgSymbolData(cstr messageId, cstr messageKey, int first, int count);

// Takes the record of a notice. An unknown or used handle gives Invalid.
TradeMsgNotice NyTMGetNotify(LPARAM handle);

// Channels of the order router are channels like any other.
inline constexpr auto& NyDMsgConnect = NyTMsgConnect;
inline constexpr auto& NyDMsgDisconnect = NyTMsgDisconnect;
