#pragma once

#include "protocol/feed/BenchmarkInfo.h"
#include "protocol/feed/Channels.h"
#include "protocol/feed/Events.h"
#include "protocol/feed/History.h"
#include "protocol/feed/News.h"
#include "protocol/feed/Quote.h"

#include <span>
#include <stop_token>

// Receives the events of a feed, on the feed's thread. The new data can be read from the feed as soon as the call
// comes.
class IFeedListener {
public:
    virtual ~IFeedListener() = default;

    virtual void OnNotify(const NyDNotify& notice) = 0;
    virtual void OnMessage(MessageKind kind, const CString& data) = 0;
    virtual void OnSignals(const SignalBlock& block) = 0;
    virtual void OnSecond(TimeDetail now) = 0;  // called every second, even without a connection
};

// A source of market data: the embedded market, or a connection to real servers. Any thread may call. Only functions
// with a stop token wait for the network. For unknown symbols, dates and codes the functions return empty results.
class IQuoteFeed {
public:
    virtual ~IQuoteFeed() = default;

    // Sets the listener that gets the feed's events. After SetListener has returned, the former listener gets no more
    // calls.
    virtual void SetListener(IFeedListener* listener) = 0;
    virtual void SetRights(const FeedRights& rights) = 0;
    virtual void SetLineOptions(const LineOptions& options) = 0;
    // true: connecting has begun; a NyDEvent::SystemStatus tells how it has ended
    virtual bool Connect(const ConnectionInfo& info) = 0;
    virtual void Disconnect() = 0;
    // Opens the connection for price bars, data series and tables
    virtual bool ConnectDatabase(const CString& server) = 0;
    virtual void DisconnectDatabase() = 0;
    virtual void Watch(SymbolHandle symbol, bool on) = 0;  // events come for watched symbols only
    virtual TimeDetail Now() const = 0;
    virtual int LongestLogoutDelaySecs() const = 0;

    // Fetches one part of the symbol directory anew; `item` is a RefreshItem.
    virtual bool Refresh(const CString& server, const CString& key, unsigned item, std::stop_token stop) = 0;
    virtual std::vector<ExchangeInfo> Exchanges() const = 0;
    virtual std::vector<SharedAttr> AllSymbols() const = 0;
    virtual SymbolHandle Find(const CString& id) const = 0;
    virtual SymbolHandle FindByTradeCode(const CString& code) const = 0;
    virtual SharedAttr Attr(SymbolHandle symbol) const = 0;
    virtual std::vector<SharedAttr> Related(SymbolHandle symbol, int relation) const = 0;
    virtual std::vector<BenchmarkInfo> Benchmarks(SymbolHandle symbol) const = 0;
    virtual std::vector<SymbolGroup> Groups(int groupClass) const = 0;
    virtual TextTable InformationTable(int table) const = 0;

    // Data of the current day
    virtual QuoteSnapshot Snapshot(SymbolHandle symbol) const = 0;
    // Brings the snapshots of symbols up to date that are not watched. Returns true when that is done.
    virtual bool FetchQuotes(std::span<const SymbolHandle> symbols, std::stop_token stop) = 0;
    virtual MinuteSeries Minutes(SymbolHandle symbol, Lot lot) const = 0;
    virtual FieldSeries Series(SymbolHandle symbol, int series) const = 0;
    virtual std::vector<FixPage> FixPages(SymbolHandle symbol) const = 0;
    virtual SignalBlock Signals(const CString& listId) const = 0;

    // These functions return data of finished days. Data that are not loaded yet are requested: the result is then
    // empty, and an event tells when they have come. After Forget, a symbol's data are requested again.
    virtual void Forget(SymbolHandle symbol) = 0;
    virtual SharedSeries<VELHistData> Bars(SymbolHandle symbol, BarLength length) const = 0;
    virtual QuoteSnapshot PastDay(SymbolHandle symbol, int date) const = 0;
    virtual int DataKind(SymbolHandle symbol, int dataType) const = 0;
    virtual std::vector<TAData> DataSeries(SymbolHandle symbol, int dataType, BarLength length,
                                           const CString& key) const = 0;
    virtual std::vector<DBItem> Table(SymbolHandle symbol, int block) const = 0;

    virtual bool LacksTable(SymbolHandle symbol, int block) const = 0;  // true: the table has not been loaded yet

    // LacksHistory and FetchHistory are for loading history before it is needed. Data type 0 means price bars.
    // FetchHistory returns true when the data are loaded.
    virtual bool LacksHistory(SymbolHandle symbol, int dataType, BarLength length, const CString& key) const = 0;
    virtual bool FetchHistory(SymbolHandle symbol, int dataType, BarLength length, std::stop_token stop) = 0;

    virtual std::vector<NewsProviderInfo> NewsProviders() const = 0;
    virtual std::vector<NewsCategoryInfo> NewsCategories() const = 0;
    virtual std::vector<NewsDayInfo> NewsDays(const CString& provider) const = 0;
    virtual std::vector<NewsHeadline> Headlines(const CString& provider, int date) const = 0;
    virtual CString NewsText(const CString& provider, int date, int sequence) const = 0;
};
