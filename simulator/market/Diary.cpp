/*
 * Stores six figures per symbol and day in one text file per market and gives them back as closed
 * quotes. The constructor loads the file, ResumeBefore cuts the days off before a date and says
 * where to start, Note adds figures and Save writes them. The methods share m_days, ordered by
 * date, and m_hasChanged, without which Save writes nothing.
 */
#include "simulator/market/Diary.h"

#include "platform/core/Calendar.h"
#include "simulator/clock/TradingDays.h"

#include <fmt/ranges.h>
#include <sstream>
#include <utility>

namespace {

// The number of days is limited, because each day that is kept or missed costs time at the start.
constexpr int MOST_DAYS_KEPT = 120;
constexpr int MOST_DAYS_MISSED = 21;
constexpr std::size_t MOST_BYTES = 16 << 20;

// Note, Closed and the lines of the file share this order. After a change of order, files already
// written would still match their seal but fill the wrong figures.
constexpr std::array KEPT_FIGURES = {&Quote::open, &Quote::high,       &Quote::low,
                                     &Quote::last, &Quote::settlement, &Quote::totalVolume};

// SealOf: the last line of the file, a checksum of all before it.
CString SealOf(std::string_view text)
{
    return fmt::format("{:016x}\n", CRandom(0, text).Next());
}

}  // namespace

// m_file is declared before m_market, so the file name is formatted before `market` is moved from.
CMarketDiary::CMarketDiary(const Path& folder, CString market)
    : m_file(folder.empty() ? Path() : folder / fmt::format("days-{}", market))
    , m_market(std::move(market))
{
    if (!Load()) {
        m_firstDate = 0;
        m_days.clear();
    }
}

void CMarketDiary::BeginOn(int date)
{
    m_hasChanged |= !m_days.empty() || m_firstDate != date;
    m_days.clear();
    m_firstDate = date;
}

int CMarketDiary::ResumeBefore(int date)
{
    m_days.erase(m_days.lower_bound(date), m_days.end());
    const int lastKnown = m_days.empty() ? m_firstDate : m_days.rbegin()->first;
    // The diary starts anew if its first day lies after `date` or too far before it, or if the
    // last kept day is more than 21 days back. After a failed load the first date is 0, which ends
    // here too.
    if (m_firstDate > date || m_firstDate < AddDays(date, -MOST_DAYS_KEPT)
        || lastKnown < AddDays(date, -MOST_DAYS_MISSED))
        BeginOn(date);
    return m_firstDate;
}

Quote CMarketDiary::Closed(const CInstrument& instrument) const
{
    // The day must be stored, or at() below throws, so ask Has first. A symbol that was not noted
    // on that day keeps its current figures.
    Quote quote = instrument.Current();
    quote.state = TradingState::Closed;
    const auto& day = m_days.at(quote.tradingDate);
    if (const auto found = day.find(instrument.Attr().id); found != day.end()) {
        for (std::size_t i = 0; i < KEPT_FIGURES.size(); ++i)
            quote.*KEPT_FIGURES[i] = found->second[i];
    }
    return quote;
}

void CMarketDiary::Note(const CInstrument& instrument)
{
    if (m_file.empty())
        return;
    const Quote& quote = instrument.Current();
    const auto [entry, isNew] = m_days[quote.tradingDate].try_emplace(instrument.Attr().id);
    std::ranges::transform(KEPT_FIGURES, entry->second.begin(), [&](int Quote::*figure) { return quote.*figure; });
    m_hasChanged |= isNew;
}

Result<> CMarketDiary::Save()
{
    if (m_file.empty() || !std::exchange(m_hasChanged, false))
        return {};
    // Load splits the text at whitespace, so neither the market nor an id may contain any.
    std::string text = fmt::format("{} {}\n", m_market, m_firstDate);
    for (const auto& [date, symbols] : m_days) {
        for (const auto& [id, figures] : symbols)
            text += fmt::format("{} {} {}\n", date, id, fmt::join(figures, " "));
    }
    return WriteFileAtomically(m_file, text + SealOf(text));
}

bool CMarketDiary::Load()
{
    const Result<std::string> text = ReadFile(m_file, MOST_BYTES);
    // The number in a seal is padded to 16 digits, so the seal of an empty text shows how much to
    // cut off.
    const std::size_t sealSize = SealOf("").size();
    if (!text || text->size() < sealSize)
        return false;
    const std::string body = text->substr(0, text->size() - sealSize);
    if (!text->ends_with(SealOf(body)))
        return false;

    std::istringstream words(body);
    std::string market, id;
    words >> market >> m_firstDate;
    for (int date = 0; words >> date >> id;) {
        for (int& figure : m_days[date][id])
            words >> figure;
    }
    return market == m_market && IsValidDate(m_firstDate) && IsTradingDay(m_firstDate);
}
