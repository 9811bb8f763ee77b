#pragma once

// True while a WM_TIMER is being handled: the user has not caused what changes now.
bool IsInTimer();
