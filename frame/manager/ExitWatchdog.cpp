/*
 * Waits on its own thread and ends the process unless destroyed in time.
 */
#include "frame/manager/ExitWatchdog.h"

#include "modules/log/Log.h"

#include <cstdlib>

CExitWatchdog::CExitWatchdog(std::chrono::milliseconds patience)
    : m_thread([this, patience](const std::stop_token& stop) {
        std::unique_lock lock(m_mutex);
        // The constant false lets only a stop request or the timeout end the wait.
        m_over.wait_for(lock, stop, patience, [] { return false; });
        if (stop.stop_requested())
            return;
        MainLog().Error("The program does not come to its end, so it is ended.");
        std::_Exit(EXIT_FAILURE);
    })
{
}
