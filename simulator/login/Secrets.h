#pragma once

#include "platform/core/String.h"

// 32 hexadecimal digits that nobody can guess.
CString RandomKey();

// Hashes a password, slowly on purpose. The result is hexadecimal.
CString HashPassword(cstr password, cstr salt);

// The key for the broker's site that belongs to a trade key. The trade key cannot be worked out from it.
CString WebKeyOf(cstr tradeKey);

// Compares two secrets. The time it takes does not tell where they differ.
bool SecretsMatch(std::string_view a, std::string_view b);
