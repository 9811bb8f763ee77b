/*
 * Simulates the time that a download takes. The first request for an item with a delay puts it
 * under way, TakeArrivals later moves it to the items at hand and hands out its notice, and from
 * then on IsAtHand says yes until Forget. Both collections are changed together inside
 * m_state.With.
 */
#include "simulator/host/Downloads.h"

bool CDownloads::IsAtHand(NyDNotify arrival, std::chrono::milliseconds delay)
{
    // Worked out before the arrival is moved away below.
    const Key key = KeyOf(arrival);
    return m_state.With([&](State& state) {
        if (state.atHand.contains(key))
            return true;
        if (delay.count() == 0)
            return state.atHand.insert(key).second;
        // If the item is already under way, its first due time stands, so asking again does not
        // prolong the wait.
        state.underWay.try_emplace(key, Download{Clock::now() + delay, std::move(arrival)});
        return false;
    });
}

bool CDownloads::Has(const NyDNotify& arrival) const
{
    return m_state.With([&](const State& state) { return state.atHand.contains(KeyOf(arrival)); });
}

std::vector<NyDNotify> CDownloads::TakeArrivals(Clock::time_point by)
{
    std::vector<NyDNotify> arrivals;
    m_state.With([&](State& state) {
        for (const auto& [key, download] : state.underWay) {
            if (download.due <= by) {
                state.atHand.insert(key);
                arrivals.push_back(download.arrival);
            }
        }
        // Erased in a second pass, since erasing inside the loop above would invalidate its
        // iterator. Both passes use the same limit, so exactly the items handed out are removed.
        std::erase_if(state.underWay, [&](const auto& entry) { return entry.second.due <= by; });
    });
    return arrivals;
}

// Items still under way are kept and will arrive as planned.
void CDownloads::Forget(SymbolHandle symbol)
{
    m_state.With(
        [&](State& state) { std::erase_if(state.atHand, [&](const Key& key) { return std::get<0>(key) == symbol; }); });
}

CDownloads::Key CDownloads::KeyOf(const NyDNotify& arrival)
{
    // A provider marks the arrival as news, which is told apart by date, provider and first
    // sequence.
    if (const NewsDetail& news = arrival.As<NewsDetail>(); !news.provider.empty())
        return {arrival.handle, arrival.event, news.date, fmt::format("{} {}", news.provider, news.firstSequence)};
    const HistoryDetail& history = arrival.As<HistoryDetail>();
    // Adds up three numbers, of which an arrival has only one: the others are 0.
    const int number = arrival.As<NumberDetail>().number + arrival.As<TimeDetail>().date + history.dataType;
    return {arrival.handle, arrival.event, number, history.key};
}
