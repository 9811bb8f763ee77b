#include "modules/trade/plugin/PluginTimer.h"

#include <condition_variable>

CPluginTimer::CPluginTimer(Ts::ITSObj& plugin, Hooks hooks, std::chrono::milliseconds period)
    : m_plugin(plugin)
    , m_hooks(std::move(hooks))
    , m_thread([this, period](std::stop_token stop) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any pause;
        while (!pause.wait_for(lock, stop, period, [&] { return stop.stop_requested(); }))
            TakeTurn();
    })
{
}

void CPluginTimer::TakeTurn()
{
    using namespace Ts::Market;
    bool isResetDue = false;
    for (const int marketType : {Securities, Futures}) {
        // Takes all resets that are due, since the plug-in reports one for each missed day. onReset is then called only
        // once.
        while (m_plugin.IsResetDue(marketType))
            isResetDue = true;
    }
    if (!m_hooks.isLoggedIn())
        return;
    if (isResetDue)
        m_hooks.onReset();
    for (const int marketType : {Securities, Futures, SubBrokerage})
        m_plugin.CheckTradeConnection(marketType);
}
