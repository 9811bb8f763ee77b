#pragma once

#include <functional>

// Runs `handler` on the main thread when the desktop session ends or the process is asked to end (SIGTERM, SIGINT,
// SIGHUP). The handler should save without asking, and quit. The same signal a second time ends the process at once.
void OnSessionEnd(std::function<void()> handler);
