#pragma once

#include "simulator/control/ServiceContext.h"
#include "simulator/market/Diary.h"
#include "simulator/market/Statistics.h"

// IMarketReporter writes news or signals about the market. Its functions are also called for hours that CMarket
// simulates in one go, such as those since the opening when the program starts.
class IMarketReporter {
public:
    virtual ~IMarketReporter() = default;

    virtual void OnDayOpened(int date) = 0;
    virtual void OnSecond(CTime now) = 0;
};

// CMarket simulates the market day by day. Each call of RunBeat lets a fifth of a second pass, and draws the symbols
// that trade in it. Calls need the services' lock, except those that only look something up.
class CMarket : public ITradingMarket {
public:
    static constexpr int BEATS_PER_SECOND = 5;

    explicit CMarket(ServiceContext& context);

    // The moment at which the market starts: what the settings say, but never before `notBefore`. If they name neither
    // a moment nor the real time, the clock goes on from `lastMoment`: nothing that the client has stored may lie in
    // its future.
    CTime StartTime(CTime notBefore, CTime lastMoment);

    // Starts the market at that moment, with the days of earlier starts and today's trades since the open.
    void Start(CTime now);
    // Open and CatchUp are the two steps of Start. In between the clock already shows `now`, while the day has only
    // just opened.
    void Open(CTime now);
    void CatchUp();

    void RunBeat();

    // Moves the market forward, through closes and opens, without reporting each trade.
    void JumpTo(CTime moment);

    // Tells the client to read the day's trades anew, for each symbol that it watches.
    void AnnounceAllTrades();
    void AnnounceContracts();  // tells clients that the listed contracts and their groups have changed

    void SetHalted(CInstrument& instrument, bool isHalted);
    void AddReporter(IMarketReporter& reporter) { m_reporters.push_back(&reporter); }

    std::uint64_t Seed() const { return m_seed; }
    const CInstrumentTable& Instruments() const { return m_table; }
    CTradingFloor& Floor() { return m_floor; }
    COutbox& Outbox() { return m_outbox; }

    // Functions of ITradingMarket, through which the broker sees the market
    int TradingDate() const override { return m_date; }
    SymbolHandle Find(const CString& id) const override { return m_table.HandleOf(id); }
    SymbolHandle FindByTradeCode(const CString& code) const override { return m_table.HandleOfTradeCode(code); }
    SharedAttr Attr(SymbolHandle symbol) const override;
    Quote GetQuote(SymbolHandle symbol, Lot lot) const override;
    void AddListener(IMarketListener& listener) override { m_listeners.push_back(&listener); }
    void RemoveListener(IMarketListener& listener) override { std::erase(m_listeners, &listener); }

private:
    // Keep: whether all statistics are recorded, or only those of the indices.
    enum class Keep { All, IndicesOnly };

    // Functions that let time pass (Market.cpp)
    void PassSecond();
    void EnterSecond(int seconds, Keep keep = Keep::All);
    void RecordStatistics(Keep keep);
    void UpdateStates();
    void MatchOddLotsAfterHours();
    void DrawTrades(double tradesPerSecond);
    void StirBooks();
    CInstrument& DrawInstrument(CRandom& random) const;
    void CatchUpTo(int seconds, Keep keep);
    void SkimToClose();
    void ShowCaughtUp();

    // Functions that begin and end days (MarketDays.cpp)
    void RepeatDaysBefore(int date);
    void OpenDay(int date);
    void ListDay(int date, double indexLevel);
    void OpenThoseDueBy(int seconds);
    void OpenInstrument(CInstrument& instrument);
    void SetInMotion();
    void HandOutStories();
    void CloseDay();
    void SaveDiary();

    ServiceContext& m_context;
    const std::uint64_t m_seed;
    const int m_symbolCount;
    const double m_tradesPerSecond;
    const bool m_isAlwaysOpen;
    const int m_dayEnd;                     // second of the day at which the simulated day ends
    const std::optional<CTime> m_setClock;  // the moment at which the settings start the clock; empty: none

    CMarketDiary m_diary;
    CInstrumentTable m_table;
    COutbox m_outbox;
    std::vector<IMarketListener*> m_listeners;
    std::vector<IMarketReporter*> m_reporters;
    CPriceModel m_model;
    CTradingFloor m_floor{m_model, m_outbox, m_listeners};
    CStatistics m_statistics{m_model, m_floor, m_outbox};

    std::atomic<int> m_date = 0;
    int m_seconds = 0;
    int m_beat = 0;  // number of the beat within the second
    bool m_isDayClosed = false;
    // true while a new day begins; the old day's memory is then freed in small parts, so that other programs are not
    // held up
    bool m_isDayTurning = false;
    CRandom m_tradeDraws;
    CRandom m_bookDraws;
    std::vector<CInstrument*> m_quoted;     // today's symbols with quotes of their own
    std::vector<CInstrument*> m_traded;     // the part of m_quoted that trades
    std::vector<double> m_activitySums;     // activity of each symbol in m_traded, plus that of all before it
    std::vector<CInstrument*> m_followers;  // contracts whose order books follow the index
};
