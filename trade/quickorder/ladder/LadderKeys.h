#pragma once

#include "platform/core/Types.h"

#include <optional>

struct KeyStroke {
    UINT key = 0;
    bool withShift = false;
    bool withControlOrAlt = false;
    bool isRepeat = false;
};

// Returns the KeyFunction of a key. While a key is held down only the functions that change the price repeat.
std::optional<int> FindKeyFunction(const KeyStroke& stroke);
