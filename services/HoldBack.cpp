/*
 * Decides which notices reach the windows. Passes notes the symbol of each Hong Kong update while
 * the setting is on, and a good system status or a direct call sends the collected symbols to
 * NyDUpdateData. Several updates of one symbol take one place in that request.
 */
#include "services/HoldBack.h"

#include "app/settings/AppIni.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"

#include <fmt/ranges.h>
#include <utility>

namespace {

bool IsGoodStatus(const NyDNotify& notice)
{
    return notice.event == NyDEvent::SystemStatus && LineStatus::IsUp(notice.As<StatusDetail>().status);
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
    // This comes before the setting is read, so symbols still waiting when it was turned off are
    // asked for too.
    if (IsGoodStatus(notice))
        FlushPendingUpdates();
    if (!GetAppIni().holdsBackHongKong || !IsHongKongUpdate(notice))
        return true;
    m_pending.insert(notice.symbol);
    // A change that names no series was asked for, as by FlushPendingUpdates.
    return notice.event == NyDEvent::SymbolTickListChange
           || (notice.event == NyDEvent::SymbolChange && notice.As<SeriesDetail>().series.none());
}

void CHoldBack::FlushPendingUpdates()
{
    // The set is emptied before the call, so that symbols added during it are not wiped.
    const std::set<CString> pending = std::exchange(m_pending, {});
    if (!pending.empty())
        NyDUpdateData(Join({pending.begin(), pending.end()}, ","));
}
