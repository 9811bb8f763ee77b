#pragma once

#include "protocol/feed/Channels.h"
#include "protocol/feed/Events.h"
#include "protocol/feed/History.h"
#include "protocol/feed/News.h"
#include "protocol/feed/Quote.h"

#include <stop_token>

// Hears what a feed has to tell, on the feed's thread. The data are readable before each call.
class IFeedListener {
public:
    virtual ~IFeedListener() = default;

    virtual void OnNotify(const NyDNotify& notice) = 0;
    virtual void OnMessage(MessageKind kind, const CString& data) = 0;
    virtual void OnSignals(const SignalBlock& block) = 0;
    virtual void OnSecond(TimeDetail now) = 0;  // comes without a connection, too
};

// A source of market data: the embedded market, or a link to real servers.
// Any thread may call. Only the calls with a stop token wait for the network. Unknown things answer empty.
class IQuoteFeed {
public:
    virtual ~IQuoteFeed() = default;

    // Line. The old listener is not called any more when SetListener returns.
    virtual void SetListener(IFeedListener* listener) = 0;
    virtual void SetRights(const FeedRights& rights) = 0;
    virtual void SetLineOptions(const LineOptions& options) = 0;
    virtual bool Connect(const ConnectionInfo& info) = 0;  // true: started; the outcome comes as NyDEvent::SystemStatus
    virtual void Disconnect() = 0;
    virtual bool ConnectDatabase(const CString& server) = 0;  // the channel of bars, data series and tables
    virtual void DisconnectDatabase() = 0;
    virtual void Watch(SymbolHandle symbol, bool on) = 0;  // events come for watched symbols only
    virtual TimeDetail Now() const = 0;
    virtual int LongestLogoutDelaySecs() const = 0;

    // Directory. Refresh fetches a RefreshItem anew.
    virtual bool Refresh(const CString& server, const CString& key, unsigned item, std::stop_token stop) = 0;
    virtual std::vector<ExchangeInfo> Exchanges() const = 0;
    virtual std::vector<SharedAttr> AllSymbols() const = 0;
    virtual SymbolHandle Find(const CString& id) const = 0;
    virtual SymbolHandle FindByTradeCode(const CString& code) const = 0;
    virtual SharedAttr Attr(SymbolHandle symbol) const = 0;
    virtual std::vector<SharedAttr> Related(SymbolHandle symbol, int relation) const = 0;
    virtual std::vector<SharedAttr> Benchmarks(SymbolHandle symbol) const = 0;
    virtual std::vector<SymbolGroup> Groups(int groupClass) const = 0;
    virtual TextTable InformationTable(int table) const = 0;

    // Today
    virtual QuoteSnapshot Snapshot(SymbolHandle symbol) const = 0;
    virtual MinuteSeries Minutes(SymbolHandle symbol, Lot lot) const = 0;
    virtual FieldSeries Series(SymbolHandle symbol, int series) const = 0;
    virtual std::vector<FixPage> FixPages(SymbolHandle symbol) const = 0;
    virtual SignalBlock Signals(const CString& listId) const = 0;

    // Finished days. What is not at hand answers empty and is sent for; its event tells when it has come.
    virtual void Forget(SymbolHandle symbol) = 0;  // drops the data at hand
    virtual SharedSeries<VELHistData> Bars(SymbolHandle symbol, BarLength length) const = 0;
    virtual QuoteSnapshot PastDay(SymbolHandle symbol, int date) const = 0;
    virtual int DataKind(SymbolHandle symbol, int dataType) const = 0;
    virtual std::vector<TAData> DataSeries(SymbolHandle symbol, int dataType, BarLength length,
                                           const CString& key) const = 0;
    virtual std::vector<DBItem> Table(SymbolHandle symbol, int block) const = 0;

    virtual bool LacksTable(SymbolHandle symbol, int block) const = 0;  // true: the table still has to come

    // Fetching ahead of need. Data type 0 means the bars. FetchHistory answers whether they are at hand now.
    virtual bool LacksHistory(SymbolHandle symbol, int dataType, BarLength length, const CString& key) const = 0;
    virtual bool FetchHistory(SymbolHandle symbol, int dataType, BarLength length, std::stop_token stop) = 0;

    // News
    virtual std::vector<NewsProviderInfo> NewsProviders() const = 0;
    virtual std::vector<NewsCategoryInfo> NewsCategories() const = 0;
    virtual std::vector<NewsDayInfo> NewsDays(const CString& provider) const = 0;
    virtual std::vector<NewsHeadline> Headlines(const CString& provider, int date) const = 0;
    virtual CString NewsText(const CString& provider, int date, int sequence) const = 0;
};
