#pragma once

#include "platform/core/Types.h"

#include <optional>

struct KeyStroke {
    UINT key = 0;
    char character = '\0';  // what the key types, wherever it lies on the user's keyboard
    bool withShift = false;
    bool withControlOrAlt = false;
    bool isRepeat = false;
};

// Returns the KeyFunction of a key. While a key is held down only the functions that change the price repeat.
std::optional<int> FindKeyFunction(const KeyStroke& stroke);
