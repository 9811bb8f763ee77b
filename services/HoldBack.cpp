#include "services/HoldBack.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"

#include <fmt/ranges.h>
#include <utility>

namespace {

bool IsGoodStatus(const NyDNotify& notice)
{
    const int status = notice.As<StatusDetail>().status;
    return status == LineStatus::Connected || status == LineStatus::Reconnected || status == LineStatus::Resumed;
}

bool IsHongKongUpdate(const NyDNotify& notice)
{
    const bool isUpdate = (notice.event >= NyDEvent::Sunrise && notice.event <= NyDEvent::SymbolTickListChange)
                          || notice.event == NyDEvent::SymbolTickArray;
    const SharedAttr attr = isUpdate ? NyDGetBaseAttr(notice.handle) : nullptr;
    return attr && attr->exchange == Exchange::HongKong;
}

}  // namespace

bool CHoldBack::Passes(const NyDNotify& notice)
{
    if (IsGoodStatus(notice))
        FlushPendingUpdates();
    if (!m_isOn || !IsHongKongUpdate(notice))
        return true;
    m_pending.insert(notice.symbol);
    return notice.event == NyDEvent::SymbolTickListChange
           || (notice.event == NyDEvent::SymbolChange && notice.As<SeriesDetail>().passOn);
}

void CHoldBack::FlushPendingUpdates()
{
    if (!m_pending.empty())
        NyDUpdateData(fmt::format("{}", fmt::join(std::exchange(m_pending, {}), ",")));
}
