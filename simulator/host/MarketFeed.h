#pragma once

#include "protocol/feed/QuoteFeed.h"
#include "simulator/catalog/Directory.h"
#include "simulator/history/DataSeries.h"
#include "simulator/host/Downloads.h"
#include "simulator/news/NewsDesk.h"
#include "simulator/news/SignalDesk.h"

#include <chrono>
#include <deque>

// The embedded market as the quote module sees it, over a connection that a tester can cut or slow down.
class CMarketFeed : public IQuoteFeed {
public:
    using KeyCheck = std::function<bool(const CString& key)>;  // true when a running login has this key

    CMarketFeed(ServiceContext& context, CMarket& market, KeyCheck isKeyValid);

    // Deliver sends the events of the market to the listener, TellTime sends the time. Call both without the services'
    // lock, since the listener may call any function.
    void Deliver();
    void TellTime();

    // Functions of IQuoteFeed, through which the quote module reads the market
    void SetListener(IFeedListener* listener) override;
    void SetRights(const FeedRights& rights) override { m_rights.Exchange(rights); }
    void SetLineOptions(const LineOptions& options) override;
    bool Connect(const ConnectionInfo& info) override;
    void Disconnect() override;
    bool ConnectDatabase(const CString& server) override;
    void DisconnectDatabase() override { m_isDatabaseConnected = false; }
    void Watch(SymbolHandle symbol, bool on) override;
    TimeDetail Now() const override;
    int LongestLogoutDelaySecs() const override { return m_logoutDelaySecs; }

    bool Refresh(const CString& server, const CString& key, unsigned item, std::stop_token stop) override;
    std::vector<ExchangeInfo> Exchanges() const override { return AllExchanges(); }
    std::vector<SharedAttr> AllSymbols() const override;
    SymbolHandle Find(const CString& id) const override { return m_market.Find(id); }
    SymbolHandle FindByTradeCode(const CString& code) const override { return m_market.FindByTradeCode(code); }
    SharedAttr Attr(SymbolHandle symbol) const override;
    std::vector<SharedAttr> Related(SymbolHandle symbol, int relation) const override;
    std::vector<BenchmarkInfo> Benchmarks(SymbolHandle symbol) const override;
    std::vector<SymbolGroup> Groups(int groupClass) const override { return GroupsOf(m_table.Directory(), groupClass); }
    TextTable InformationTable(int table) const override { return InformationRows(table); }

    QuoteSnapshot Snapshot(SymbolHandle symbol) const override;
    bool FetchQuotes(std::span<const SymbolHandle> symbols, std::stop_token stop) override;
    MinuteSeries Minutes(SymbolHandle symbol, Lot lot) const override;
    FieldSeries Series(SymbolHandle symbol, int series) const override;
    std::vector<FixPage> FixPages(SymbolHandle symbol) const override;
    SignalBlock Signals(const CString& listId) const override { return m_signals.Signals(listId); }

    void Forget(SymbolHandle symbol) override { m_downloads.Forget(symbol); }
    SharedSeries<VELHistData> Bars(SymbolHandle symbol, BarLength length) const override;
    QuoteSnapshot PastDay(SymbolHandle symbol, int date) const override;
    int DataKind(SymbolHandle symbol, int dataType) const override;
    std::vector<TAData> DataSeries(SymbolHandle symbol, int dataType, BarLength length,
                                   const CString& key) const override;
    std::vector<DBItem> Table(SymbolHandle symbol, int block) const override;
    bool LacksTable(SymbolHandle symbol, int block) const override;
    bool LacksHistory(SymbolHandle symbol, int dataType, BarLength length, const CString& key) const override;
    bool FetchHistory(SymbolHandle symbol, int dataType, BarLength length, std::stop_token stop) override;

    std::vector<NewsProviderInfo> NewsProviders() const override { return CNewsDesk::Providers(); }
    std::vector<NewsCategoryInfo> NewsCategories() const override { return CNewsDesk::Categories(); }
    std::vector<NewsDayInfo> NewsDays(const CString& provider) const override { return m_news.Days(provider); }
    std::vector<NewsHeadline> Headlines(const CString& provider, int date) const override;
    CString NewsText(const CString& provider, int date, int sequence) const override;

    // The finished days, read directly and not over the simulated connection.
    const CPastDays& PastDays() const { return m_past; }
    const CDataSeries& Data() const { return m_data; }
    CNewsDesk& News() { return m_news; }
    CSignalDesk& SignalDesk() { return m_signals; }

private:
    using Clock = std::chrono::steady_clock;

    struct Parcel {
        Clock::time_point due;
        int connection;  // number of the connection that carries the events; once it is cut, they never arrive
        std::vector<Announcement> announcements;
    };

    // LastReceived: the quotes as they stood when the connection was lost or closed. Readers get these until it is
    // back.
    struct LastReceived {
        int seconds = 0;                     // second of the day
        std::vector<QuoteSnapshot> symbols;  // the symbol with handle N is at index N - 1
        std::vector<CInstrument*> listed;
    };

    void FollowLine(bool isUp);
    bool IsLate(int exchange) const { return (m_lateExchanges >> exchange & 1) != 0; }
    // HeldBack returns nullopt if readers get the symbol's live data. Else it returns the older quotes that they get
    // instead, and the second of the day up to which these go.
    std::optional<std::pair<QuoteSnapshot, int>> HeldBack(SymbolHandle symbol) const;
    std::optional<std::pair<QuoteSnapshot, int>> LateDayOf(SymbolHandle symbol) const;
    void AddCommands();
    CommandAnswer SetLine(int status);
    void AnnounceSince(const LastReceived& last);
    void Hand(const Announcement& announcement);
    bool IsDatabaseReachable() const;

    template <class Read>
    auto Ask(SymbolHandle symbol, Read read) const;
    template <class Read>
    auto Download(SymbolHandle symbol, NyDNotify arrival, Read read) const;
    std::vector<SharedAttr> AttrsOf(const std::vector<CString>& ids) const;

    ServiceContext& m_context;
    CMarket& m_market;
    const CInstrumentTable& m_table = m_market.Instruments();
    CPastDays m_past{m_table, m_market.Seed()};
    CDataSeries m_data{m_table, m_past, m_market.Seed()};
    CNewsDesk m_news{m_market, m_past};
    CSignalDesk m_signals{m_market};

    const KeyCheck m_isKeyValid;
    Guarded<FeedRights> m_rights;
    // What the client has set for its connection. Only `substitutes` has an effect here: it makes data late.
    Guarded<LineOptions> m_options;
    // The exchanges whose data the client gets late, with a bit for each.
    std::atomic<std::uint64_t> m_lateExchanges = 0;
    Guarded<std::optional<LastReceived>> m_lastReceived;
    mutable CDownloads m_downloads;
    std::atomic<bool> m_isConnected = false;
    std::atomic<int> m_connection = 0;  // number of the present connection; changes with each opening and closing
    std::atomic<bool> m_isDatabaseConnected = false;
    std::atomic<int> m_lineStatus = LineStatus::Connected;
    std::atomic<int> m_delayMs = 0;
    std::atomic<int> m_logoutDelaySecs = 60;

    std::recursive_mutex m_deliveryMutex;  // held while the client gets events; never lock it after the services' lock
    std::atomic<IFeedListener*> m_listener = nullptr;
    std::deque<Parcel> m_underWay;
};
