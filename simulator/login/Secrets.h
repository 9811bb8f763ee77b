#pragma once

#include "platform/core/String.h"

// 32 hexadecimal digits that nobody can guess.
CString RandomKey();

// Hashes slowly on purpose. The answer is hexadecimal.
CString HashPassword(cstr password, cstr salt);

// A key for the broker's site. It is valid as long as the trade key, and does not give that away.
CString WebKeyOf(cstr tradeKey);

// Compares in the same time wherever the texts differ.
bool SecretsMatch(std::string_view a, std::string_view b);
