#pragma once

// Whether a timer is being handled: what changes now, the user has not asked for.
bool ComesByItself();
