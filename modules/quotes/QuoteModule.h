// The module behind the NyD functions. For this folder only.
#pragma once

#include "modules/quotes/Monitors.h"
#include "modules/quotes/NoticeQueue.h"
#include "modules/quotes/Quotes.h"
#include "platform/core/Guarded.h"
#include "protocol/feed/QuoteFeed.h"

#include <set>

// A function that can be replaced. When Set returns, the old function has ended and is not called again, unless Set was
// called from within it.
template <class... Args>
class Callback {
public:
    void Set(std::function<void(Args...)> function)
    {
        const std::scoped_lock lock(m_mutex);
        m_function = std::move(function);
    }

    void operator()(Args... args) const
    {
        const std::scoped_lock lock(m_mutex);
        if (const auto function = m_function)  // calls a copy, because the function may remove itself while it runs
            function(args...);
    }

private:
    mutable std::recursive_mutex m_mutex;
    std::function<void(Args...)> m_function;
};

// The client's settings for its connection to the quote server.
struct LineState {
    FeedRights rights;
    LineOptions options;
    DataMode dataMode = DataMode::Auto;
    std::optional<std::int64_t> serverAheadSecs;  // seconds by which the server's time is ahead of the local clock
};

enum class Monitor { TouchOrders, Matches };

// Knows which data the parts of the program want from the feed, and passes the feed's events on to them.
class CQuoteModule : private IFeedListener {
public:
    static CQuoteModule& Get();
    ~CQuoteModule() override;

    // Forgets all subscriptions and monitors of the old feed.
    void SetFeed(std::shared_ptr<IQuoteFeed> feed);
    std::shared_ptr<IQuoteFeed> Feed() const { return m_feed.Get(); }

    bool Connect(const ConnectionInfo& info);
    void Disconnect();
    FrameSummary Frames() const;
    std::optional<CTime> LostAt() const;  // while disconnected: the server's time of the last data

    // Replaces the symbols of a subscription, or makes a new one for 0. Returns 0 if the subscription is unknown.
    Subscription Subscribe(Subscription subscription, const CString& symbols);
    bool Unsubscribe(Subscription subscription);

    // Adds a monitor of the symbol if `change` is 1, removes one if it is -1.
    bool CountMonitor(Monitor monitor, SymbolHandle symbol, int change);
    void CountAlertList(const CString& listId, int change);
    void SetNewsOn(const CString& provider, bool isOn);

    void SendSignalsOf(const CString& listId);

    // Called by the feed, and by the module itself to post an event again.
    void OnNotify(const NyDNotify& notice) override;

    Guarded<LineState> line;
    CNoticeQueue notices;
    Callback<int, int> onTimer;
    Callback<MessageKind, const CString&> onMessage;
    Callback<const SignalBlock&> onSignals;
    Callback<const MatchRecord&> onTouchOrderTrade;
    Callback<const MatchRecord&> onMatch;

private:
    // Holders: how many subscriptions and monitors want a symbol, and which of the day's trades the monitors have got.
    struct Holders {
        int subscriptions = 0;
        std::array<int, 2> monitors{};
        QuoteSnapshot read;

        bool IsMonitored() const { return monitors[0] + monitors[1] > 0; }
        int FindUnread(const QuoteSnapshot& now) const;
        void MarkRead(const QuoteSnapshot& now, int count);
    };

    struct Wishes {
        bool isConnected = false;
        Subscription lastSubscription = 0;
        std::unordered_map<Subscription, std::vector<SymbolHandle>> subscriptions;
        std::unordered_map<SymbolHandle, Holders> holders;
        std::map<CString, int, LessNoCase> alertLists;  // how often each alert list is watched, by the list's code
        std::set<CString> newsProviders;
        FrameSummary frames;
        CTime lastDataAt;  // by the server's clock
        std::optional<CTime> lostAt;

        void NoteLine(int status);
        void CountSubscriptions(IQuoteFeed& feed, const std::vector<SymbolHandle>& symbols, int change);
        void UpdateWatch(IQuoteFeed& feed, SymbolHandle symbol);
        bool Wants(const NyDNotify& notice) const;
    };

    void OnMessage(MessageKind kind, const CString& data) override;
    void OnSignals(const SignalBlock& block) override;
    void OnSecond(TimeDetail now) override;
    void SendNewTrades(SymbolHandle symbol);
    void AnnounceHistoryAgain(const Wishes& wishes);

    Guarded<std::shared_ptr<IQuoteFeed>> m_feed;
    Guarded<Wishes> m_wishes;
};

// Returns the feed's answer to a query, or an empty answer while there is no feed.
template <class Answer, class... Parameters, class... Args>
Answer AskFeed(Answer (IQuoteFeed::*query)(Parameters...) const, Args&&... args)
{
    const std::shared_ptr<IQuoteFeed> feed = CQuoteModule::Get().Feed();
    return feed ? ((*feed).*query)(std::forward<Args>(args)...) : Answer{};
}

// Calls a function that changes the feed, and returns its result. While there is no feed, the result is empty.
template <class Answer, class... Parameters, class... Args>
Answer TellFeed(Answer (IQuoteFeed::*call)(Parameters...), Args&&... args)
{
    const std::shared_ptr<IQuoteFeed> feed = CQuoteModule::Get().Feed();
    return feed ? ((*feed).*call)(std::forward<Args>(args)...) : Answer();
}

// The bar length of a chart's frequency code.
std::optional<BarLength> BarLengthOf(int frequency);

// The IDs of a list, trimmed.
std::vector<CString> SplitSymbols(const CString& symbols);
