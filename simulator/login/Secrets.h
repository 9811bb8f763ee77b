#pragma once

#include "platform/core/String.h"

// 32 hexadecimal digits that nobody can guess.
CString RandomKey();

// Slow on purpose; hexadecimal.
CString HashPassword(cstr password, cstr salt);

// Takes the same time wherever the texts differ.
bool SecretsMatch(std::string_view a, std::string_view b);
