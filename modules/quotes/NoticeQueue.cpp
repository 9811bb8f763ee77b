#include "modules/quotes/NoticeQueue.h"

namespace {

constexpr std::int64_t NEVER_MERGES = -1;

std::int64_t KeyOf(int event, int subject)
{
    return std::int64_t{event} << 32 | static_cast<std::uint32_t>(subject);
}

std::int64_t MergeKeyOf(const NyDNotify& notice)
{
    switch (notice.event) {
    case NyDEvent::SymbolChange:
    case NyDEvent::SymbolTick:
    case NyDEvent::ServerTime: return KeyOf(notice.event, notice.handle);
    case NyDEvent::MsgData: return KeyOf(notice.event, notice.As<NumberDetail>().number);
    default: return NEVER_MERGES;
    }
}

void Join(SeriesDetail& waiting, const SeriesDetail& later)
{
    const bool isEverything = waiting.series.none() || later.series.none();
    waiting.series = isEverything ? SeriesSet() : waiting.series | later.series;
}

}  // namespace

void CNoticeQueue::SetWindow(HWND window)
{
    const std::scoped_lock lock(m_mutex);
    m_window = window;
    m_waiting.clear();
    m_joinable.clear();
}

void CNoticeQueue::Post(NyDNotify notice)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_window || JoinWaiting(notice))
        return;

    // Drops the waiting changes of the day before. Otherwise their receiver would load today's shorter series before he
    // hears of the new day.
    if (notice.event == NyDEvent::Sunrise) {
        DropWaiting(KeyOf(NyDEvent::SymbolChange, notice.handle));
        DropWaiting(KeyOf(NyDEvent::SymbolTick, notice.handle));
    }

    const LPARAM handle = ++m_lastHandle;
    if (!PostMessage(m_window, WM_QUOTE_EVENT, notice.event, handle))
        return;
    if (const MergeKey key = MergeKeyOf(notice); key != NEVER_MERGES)
        m_joinable[key] = handle;
    m_waiting.emplace(handle, std::move(notice));
}

NyDNotify CNoticeQueue::Take(LPARAM handle)
{
    const std::scoped_lock lock(m_mutex);
    auto taken = m_waiting.extract(handle);
    if (!taken)
        return {};
    m_joinable.erase(MergeKeyOf(taken.mapped()));
    return std::move(taken.mapped());
}

void CNoticeQueue::DropLineEvents()
{
    const std::scoped_lock lock(m_mutex);
    std::erase_if(m_waiting, [](const std::pair<const LPARAM, NyDNotify>& entry) {
        const int event = entry.second.event;
        return event == NyDEvent::SystemStatus || event == NyDEvent::Relogin || event == NyDEvent::DiffSession;
    });
}

bool CNoticeQueue::JoinWaiting(const NyDNotify& notice)
{
    const auto found = m_joinable.find(MergeKeyOf(notice));
    if (found == m_joinable.end())
        return false;
    if (auto* waiting = std::get_if<SeriesDetail>(&m_waiting.at(found->second).detail))
        Join(*waiting, notice.As<SeriesDetail>());
    return true;
}

void CNoticeQueue::DropWaiting(MergeKey key)
{
    if (const auto dropped = m_joinable.extract(key))
        m_waiting.erase(dropped.mapped());
}
