#pragma once

#include "platform/core/String.h"

class CWnd;

// Greets a customer on the birthday, above all windows, for a few seconds.
void ShowBirthdayGreeting(CWnd* owner, cstr customer);
