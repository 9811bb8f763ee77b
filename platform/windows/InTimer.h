#pragma once

// IsInTimer is true while a timer's message is handled. What changes then was not caused by the user.
bool IsInTimer();
