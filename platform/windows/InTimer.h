#pragma once

// True while a WM_TIMER is being handled: nobody has pressed anything for what changes now.
bool IsInTimer();
