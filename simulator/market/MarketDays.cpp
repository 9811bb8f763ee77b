// How the market's days begin and end.

#include "simulator/clock/TradingDays.h"
#include "simulator/market/Market.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <malloc.h>
#include <utility>

namespace {

constexpr double GAP_SHARE = 0.4;             // how far prices jump overnight, as a part of the symbol's daily move
constexpr double LIVELY_DAILY_MOVE = 0.022;   // a stock must move this much a day for HandOutStories to choose it
constexpr double CONTINUOUS_SHARE = 0.92;     // part of a day's volume that is traded between the two auctions
constexpr double USUAL_OPEN_INTEREST = 0.95;  // open interest to begin with, as a part of a usual day's volume
constexpr int INSTRUMENTS_BETWEEN_TRIMS = 64;

int CloseOf(const Quote& quote)
{
    return quote.settlement != NO_VALUE ? quote.settlement : quote.LastOrReference();
}

int NextReference(const CInstrument& instrument)
{
    return instrument.HasPast() ? CloseOf(instrument.Current()) : static_cast<int>(instrument.GetProfile().startPrice);
}

// Returns how far the price may move from `reference`, in the same unit as `reference`. 0: no limits.
double LimitDistance(const CInstrument& instrument, int reference, double indexLevel)
{
    const BaseAttr& attr = instrument.Attr();
    switch (instrument.GetProfile().pricing) {
    case Pricing::Option: return PRICE_LIMIT * indexLevel * PriceScale(attr);
    case Pricing::Warrant: return PRICE_LIMIT * instrument.source->Current().reference * instrument.GetProfile().shares;
    case Pricing::Spread: return 0;
    default: return HasPriceLimits(attr) ? PRICE_LIMIT * reference : 0;
    }
}

void NoteUsualDay(CInstrument& instrument, double tradesPerActivity)
{
    double activity = instrument.GetProfile().activity;
    double lots = instrument.Attr().averageVolume;
    if (!instrument.members.empty() && instrument.GetProfile().pricing != Pricing::Spread) {
        lots = 0;
        for (const CInstrument* member : instrument.members) {
            activity += member->GetProfile().activity;
            lots += member->Attr().averageVolume;
        }
    }
    instrument.SetUsualDay(activity * tradesPerActivity, lots);
}

}  // namespace

// RepeatDaysBefore brings the market to the close of the day before `date`. Days in the diary get their stored prices.
// The first day that is missing there was left unfinished by an earlier start, and is simulated in full. All later days
// are passed through quickly. Listeners are not told of any of these days.
void CMarket::RepeatDaysBefore(int date)
{
    const std::vector<IMarketListener*> listeners = std::exchange(m_listeners, {});
    bool isFirstUnknownDay = true;
    for (int day = m_diary.ResumeBefore(date); day < date; day = NextTradingDay(day)) {
        OpenDay(day);
        if (m_diary.Has(day)) {
            OpenThoseDueBy(m_dayEnd);
            for (CInstrument* instrument : m_quoted)
                m_floor.Publish(*instrument, Lot::Board, m_diary.Closed(*instrument));
            CloseDay();
        } else if (std::exchange(isFirstUnknownDay, false)) {
            CatchUpTo(m_dayEnd, Keep::IndicesOnly);
        } else {
            SkimToClose();
        }
    }
    m_listeners = listeners;
}

void CMarket::OpenDay(int date)
{
    const CInstrument& index = *m_table.Find(MARKET_INDEX_ID);
    const double indexLevel = NextReference(index) / PriceScale(index.Attr());
    m_date = date;
    m_seconds = DAY_START;
    m_beat = 0;
    m_isDayClosed = false;
    m_tradeDraws = CRandom(m_seed, date, "trades");
    m_bookDraws = CRandom(m_seed, date, "books");
    m_context.clock.Set(CTime(date, ToHhmmss(DAY_START)));
    m_floor.SetTime(DAY_START);
    m_model.StartDay(m_seed, date, indexLevel);
    m_outbox.SealChanges();

    ListDay(date, indexLevel);
    int opened = 0;
    for (CInstrument* instrument : m_quoted) {
        instrument->motion = {CRandom(m_seed, date, instrument->Attr().id),
                              CRandom(m_seed, date, instrument->Attr().id, "book")};
        if (!instrument->HasPast() || !KeepsLastDay(instrument->Attr()))
            OpenInstrument(*instrument);
        // Gives the memory of the day before back to the system in small parts: a single large step would hold up other
        // programs.
        if (m_isDayTurning && ++opened % INSTRUMENTS_BETWEEN_TRIMS == 0)
            malloc_trim(0);
    }
    SetInMotion();
    HandOutStories();
    m_model.ApplyGap();
    m_statistics.OpenDay(m_table, m_seed, date);
    m_statistics.FollowMembers();
    for (CInstrument* instrument : m_quoted) {
        if (instrument->Attr().exchange == Exchange::UnitedStates)
            m_floor.TradeNight(*instrument);
        else if (HasNight(instrument->Attr()))
            m_floor.TradeUntilMorning(*instrument);
    }
    UpdateStates();

    for (IMarketReporter* reporter : m_reporters)
        reporter->OnDayOpened(date);
    for (IMarketListener* listener : m_listeners)
        listener->OnDayOpened(date);
}

void CMarket::ListDay(int date, double indexLevel)
{
    const std::vector<CInstrument*> before = m_table.Listed();
    std::vector<Listing> contracts = ListAllContracts(date, indexLevel);
    const auto isTraded = [&](int expiry) {
        return std::ranges::any_of(contracts,
                                   [&](const Listing& listed) { return listed.attr.lastTradingDate == expiry; });
    };
    for (CInstrument* instrument : before) {
        const int expiry = instrument->Attr().lastTradingDate;
        if (instrument->Attr().exchange == Exchange::TaiwanFutures && !instrument->GetProfile().isMadeUp && expiry != 0)
            instrument->isListed = isTraded(expiry);
    }
    for (Listing& contract : contracts) {
        if (CInstrument* known = m_table.Find(contract.attr.id);
            known && !known->isListed && contract.attr.readId.empty())
            known->ForgetPast();  // forgets the stored days: they belong to last year's contract, which had the same ID
        m_table.List(std::move(contract));
    }
    for (CInstrument* instrument : before) {
        if (!instrument->isListed)
            instrument->Retire();
    }

    const std::vector<CInstrument*> listed = m_table.Listed();
    if (listed != before)
        AnnounceContracts();
    m_quoted.clear();
    std::ranges::copy_if(listed, std::back_inserter(m_quoted), [](const CInstrument* instrument) {
        return instrument->GetProfile().pricing != Pricing::None && instrument->GetProfile().pricing != Pricing::Mirror;
    });
}

void CMarket::AnnounceContracts()
{
    for (const int event : {NyDEvent::ExchChangeStart, NyDEvent::ExchChange, NyDEvent::ExchChangeEnd})
        m_outbox.Add(NyDNotify{.event = event, .detail = ExchangeDetail{Exchange::TaiwanFutures}});
    m_outbox.Add(NyDNotify{.event = NyDEvent::GroupTypeChange, .detail = GroupDetail{GroupClass::Sectors}});
}

// Opens the symbols whose own session begins now. Until then they have shown the day before.
void CMarket::OpenThoseDueBy(int seconds)
{
    m_outbox.SealChanges();
    for (CInstrument* instrument : m_quoted) {
        if (instrument->Current().tradingDate != m_date && SessionStart(instrument->Attr().sessions[0]) <= seconds)
            OpenInstrument(*instrument);
    }
}

void CMarket::OpenInstrument(CInstrument& instrument)
{
    const BaseAttr& attr = instrument.Attr();
    const bool isPricedByFormula = (attr.lastTradingDate != 0 || attr.exchange == Exchange::TaiwanFutures)
                                   && instrument.GetProfile().pricing != Pricing::Carrier;
    Quote quote;
    quote.tradingDate = m_date;
    quote.state = attr.type == SymbolType::Stock ? TradingState::OpeningAuction : TradingState::BeforeOpen;
    quote.reference = isPricedByFormula && !instrument.HasPast() ? NearestPrice(attr, m_model.FairPrice(instrument))
                                                                 : NextReference(instrument);
    quote.previousVolume = instrument.HasPast() ? instrument.Current().totalVolume : attr.averageVolume;
    if (attr.multiplier != 0) {
        const int before = instrument.HasPast() ? instrument.Current().openInterest
                                                : static_cast<int>(attr.averageVolume * USUAL_OPEN_INTEREST);
        quote.openInterest = static_cast<int>(attr.averageVolume * instrument.motion.book.Between(0.92, 0.98));
        instrument.motion.openInterestChange = quote.openInterest - before;
    }
    SetLimits(quote, LimitDistance(instrument, quote.reference, m_model.IndexLevel()), *attr.spreadRule);

    instrument.OpenDay(quote);
    m_outbox.AddAbout(instrument, {NyDEvent::Sunrise});
    for (CInstrument* mirror : instrument.mirrors) {
        mirror->OpenDay(quote);
        m_outbox.AddAbout(*mirror, {NyDEvent::Sunrise});
    }
}

void CMarket::SetInMotion()
{
    m_traded = m_followers = {};
    m_activitySums.clear();
    double activity = 0;
    for (CInstrument* instrument : m_table.Listed()) {
        const Profile& profile = instrument->GetProfile();
        if (profile.activity == 0)
            continue;
        m_traded.push_back(instrument);
        // A contract with a night session adds nothing to the sum, so it is never drawn: the others trade as they would
        // without it.
        m_activitySums.push_back(activity += HasNight(instrument->Attr()) ? 0 : profile.activity);
        if (instrument->Attr().lastTradingDate != 0 && !profile.isMadeUp)
            m_followers.push_back(instrument);
    }

    const double tradesPerDay = std::max(1.0, m_tradesPerSecond) * (STOCKS_CLOSE - STOCKS_OPEN);
    for (CInstrument* instrument : m_traded) {
        Motion& motion = instrument->motion;
        const double volume = instrument->Attr().averageVolume * CONTINUOUS_SHARE * motion.trades.Skewed(0.3);
        motion.tradeSize = volume / (tradesPerDay * instrument->GetProfile().activity / activity);
        motion.walk = GAP_SHARE * instrument->GetProfile().dailyMove * motion.trades.Normal();
        motion.waveSeed = motion.trades.Next();
        motion.walkedUntil = SessionStart(instrument->Attr().sessions[0]);
    }
    for (CInstrument* instrument : m_quoted)
        NoteUsualDay(*instrument, tradesPerDay / activity);
}

// Picks lively stocks for the stories of the day: one rises to its limit, one falls to its limit, and one is halted for
// a while.
void CMarket::HandOutStories()
{
    std::vector<CInstrument*> lively;
    std::ranges::copy_if(m_traded, std::back_inserter(lively), [](const CInstrument* instrument) {
        return instrument->GetProfile().dailyMove >= LIVELY_DAILY_MOVE && !instrument->GetProfile().isMadeUp;
    });
    CRandom random(m_seed, m_date.load(), "stories");
    const auto takeOne = [&]() -> Motion& {
        const auto chosen = lively.begin() + random.Below(static_cast<int>(lively.size()));
        Motion& motion = (*chosen)->motion;
        lively.erase(chosen);
        return motion;
    };
    for (const double story : {0.135, -0.14}) {
        Motion& motion = takeOne();
        motion.story = story;
        motion.tradeSize *= 2;
    }
    takeOne().haltsAt = Hms(103000) + 300 * random.Below(24);
}

void CMarket::CloseDay()
{
    m_isDayClosed = true;
    m_outbox.SealChanges();
    for (CInstrument* instrument : m_table.Listed()) {
        if (instrument->Current().tradingDate != m_date)
            continue;
        instrument->CloseDay();
        m_diary.Note(*instrument);
        m_outbox.AddAbout(*instrument, {.event = NyDEvent::HistDataChange, .detail = HistoryDetail{}});
        m_outbox.AddAbout(*instrument, {.event = NyDEvent::DBDataChange, .detail = NumberDetail{}});
    }
    if (m_floor.IsLive())
        SaveDiary();
    for (IMarketListener* listener : m_listeners)
        listener->OnDayClosed(m_date);
}

void CMarket::SaveDiary()
{
    if (const Result<> saved = m_diary.Save(); !saved)
        m_context.settings.Complain(saved.error().detail);
}
