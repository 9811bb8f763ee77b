/*
 * Gives the name of an alert's source from the string resources; whatever is neither General nor
 * StrategyCenter gets the name of the warrant strategies.
 */
#include "modules/alerts/AlertItem.h"

#include "platform/resources/Resources.h"

namespace {
constexpr UINT IDS_WARRANT_STRATEGY = 63007;  // 權證策略
constexpr UINT IDS_STRATEGY_CENTER = 64119;   // 遠帆訊號台
constexpr UINT IDS_GENERAL_ALERTS = 64126;    // 一般警示
}  // namespace

CString GetSourceName(AlertSource source)
{
    return LoadString(source == AlertSource::General          ? IDS_GENERAL_ALERTS
                      : source == AlertSource::StrategyCenter ? IDS_STRATEGY_CENTER
                                                              : IDS_WARRANT_STRATEGY);
}
