/*
 * Keeps trade messages in memory and tells the client about them. Writers add records under a
 * message ID and key; the client's window then gets WM_TRADE_MESSAGE with a handle, trades it for
 * the notice with NyTMGetNotify and reads the records by position with NyTGetMsgSymbolData. Pushed
 * records are not stored but reach the client's event through such a handle. Records are stored
 * whether or not anyone listens, while notices about them need both a connected channel and a
 * registration.
 */
#include "modules/trade/TradeMessages.h"

#include "modules/login/NoticeTable.h"
#include "modules/trade/messages/MessageFeed.h"
#include "platform/core/Guarded.h"

#include <set>

namespace {

// Counts registrations, so a message added twice is heard until it has been removed twice.
struct Store {
    std::vector<CString> records;
    int registrations = 0;
};

struct Messages {
    // Creates an empty store for an unknown pair, so callers need no check and a query for it
    // finds 0 records.
    Store& StoreOf(cstr id, cstr key) { return stores[{id, key}]; }
    // The message ID is also the name of the channel that has to be connected.
    bool IsHeard(cstr id, cstr key) { return channels.contains(id) && StoreOf(id, key).registrations > 0; }

    void Post(TradeMsgNotice notice)
    {
        // Read before the notice is moved: the arguments of a call have no fixed order, so the
        // move could come first.
        const int kind = notice.kind;
        // Without a window the notice is not added either, as nobody would ever fetch it.
        // PostMessage does not wait for the window, so it can be called under the lock.
        if (window)
            PostMessage(window, WM_TRADE_MESSAGE, kind, notices.Add(std::move(notice)));
    }

    void PostState(cstr names, int state)
    {
        Post({.kind = TradeMsgNotice::Channels, .channels = names, .state = state});
    }

    // Positions count from 1. If 3 records join 10 others, `first` is 11, the size 13 and the
    // count 3. If nothing was added, the count is 0 and no notice goes out.
    void AnnounceFrom(cstr id, cstr key, int first)
    {
        const int count = static_cast<int>(StoreOf(id, key).records.size()) - first + 1;
        if (count > 0 && IsHeard(id, key))
            Post({count == 1 ? TradeMsgNotice::OneRecord : TradeMsgNotice::Records, id, key, first, count});
    }

    void AnnounceAnew(cstr id, cstr key)
    {
        // NewDay is posted first, so that the client hears of it before the new records.
        if (IsHeard(id, key))
            Post({TradeMsgNotice::NewDay, id, key});
        AnnounceFrom(id, key, 1);
    }

    HWND window;
    int lineState = ChannelState::Connected;
    std::set<CString> channels;
    std::map<std::pair<CString, CString>, Store> stores;
    CNoticeTable<TradeMsgNotice> notices;
};

// Where both locks are needed, s_event is taken first, as in PushMessage. The opposite order
// elsewhere could lead to a deadlock.
Guarded<Messages> s_messages;
Guarded<ITradeMsgEvent*> s_event;  // has its own lock, because the event may call NyTMGetNotify at once

}  // namespace

BOOL NyTMInit(HWND window, ITradeMsgEvent* event)
{
    s_messages.With([&](Messages& messages) { messages.window = window; });
    s_event.Exchange(event);
    // The window and event are kept even if this returns FALSE.
    return IsWindow(window);
}

void NyTMFini()
{
    s_event.Exchange(nullptr);
    // Drops everything: records, registrations, channels, open notices and the window.
    s_messages.Exchange({});
}

void NyTMsgConnect(cstr channel)
{
    s_messages.With([&](Messages& messages) {
        messages.channels.insert(channel);
        // Posted on every call, so connecting a channel again repeats its state.
        messages.PostState(channel, messages.lineState);
    });
}

void NyTMsgDisconnect(cstr channel)
{
    s_messages.With([&](Messages& messages) {
        // A channel that was not connected gets no notice. Stores and registrations stay, so they
        // count again after the next connect.
        if (messages.channels.erase(channel) > 0)
            messages.PostState(channel, ChannelState::Disconnected);
    });
}

BOOL NyTAddMsg(cstr messageId, cstr messageKey)
{
    // The message need not have records yet, nor its channel be connected.
    if (messageId.empty() || messageKey.empty())
        return FALSE;
    s_messages.With([&](Messages& messages) { ++messages.StoreOf(messageId, messageKey).registrations; });
    return TRUE;
}

void NyTRemoveMsg(cstr messageId, cstr messageKey)
{
    s_messages.With([&](Messages& messages) {
        int& registrations = messages.StoreOf(messageId, messageKey).registrations;
        // Stops at 0, because a surplus removal would otherwise cancel out the next NyTAddMsg.
        registrations = std::max(registrations - 1, 0);
    });
}

int NyTGetMsgSymbolCount(cstr messageId, cstr messageKey)
{
    return s_messages.With(
        [&](Messages& messages) { return static_cast<int>(messages.StoreOf(messageId, messageKey).records.size()); });
}

std::vector<CString> NyTGetMsgSymbolData(cstr messageId, cstr messageKey, int first, int count)
{
    return s_messages.With([&](Messages& messages) {
        const std::vector<CString>& records = messages.StoreOf(messageId, messageKey).records;
        // Positions outside the records give an empty list, while a count that is too high is cut:
        // of 5 records, first 4 and count 10 return the last two.
        if (first < 1 || first > std::ssize(records) || count < 1)
            return std::vector<CString>();
        const auto begin = records.begin() + (first - 1);
        return std::vector<CString>(begin, begin + std::min<std::ptrdiff_t>(count, records.end() - begin));
    });
}

TradeMsgNotice NyTMGetNotify(LPARAM handle)
{
    // An unknown handle gives a default notice.
    return s_messages.With(
        [&](Messages& messages) { return messages.notices.Take(handle).value_or(TradeMsgNotice()); });
}

void AppendMessages(cstr messageId, cstr messageKey, std::vector<CString> records)
{
    s_messages.With([&](Messages& messages) {
        std::vector<CString>& stored = messages.StoreOf(messageId, messageKey).records;
        // Must be taken before the new records are moved in, as it is the position of the first of
        // them.
        const int first = static_cast<int>(stored.size()) + 1;
        std::ranges::move(records, std::back_inserter(stored));
        messages.AnnounceFrom(messageId, messageKey, first);
    });
}

void ReplaceMessages(cstr messageId, cstr messageKey, std::vector<CString> records)
{
    s_messages.With([&](Messages& messages) {
        messages.StoreOf(messageId, messageKey).records = std::move(records);
        messages.AnnounceAnew(messageId, messageKey);
    });
}

void PushMessage(cstr messageId, cstr messageKey, CString record)
{
    // The lock on the event is held during the call, so NyTMFini cannot take the event away in the
    // middle of it.
    s_event.With([&](ITradeMsgEvent* event) {
        const LPARAM handle = s_messages.With([&](Messages& messages) {
            const bool isHeard = event && messages.IsHeard(messageId, messageKey);
            // Here 0 means that nobody listens, and the record is dropped.
            return isHeard ? messages.notices.Add({.kind = TradeMsgNotice::Pushed, .text = std::move(record)}) : 0;
        });
        if (handle != 0)
            event->TradeMsgNotify(TradeMsgNotice::Pushed, handle);
    });
}

void SetMessageLine(BrokerLine line)
{
    const int state = line == BrokerLine::Up       ? ChannelState::Connected
                      : line == BrokerLine::Silent ? ChannelState::ServerSilent
                                                   : ChannelState::Disconnected;
    s_messages.With([&](Messages& messages) {
        // The new state is stored even if no channel is open, because NyTMsgConnect reports it
        // later. Only a real change is posted, in one notice for all channels, with names joined
        // as in "A,B".
        if (std::exchange(messages.lineState, state) != state && !messages.channels.empty())
            messages.PostState(Join({messages.channels.begin(), messages.channels.end()}, ","), state);
    });
}
