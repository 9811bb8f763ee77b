#pragma once

#include "platform/core/Types.h"

#include <optional>

struct KeyStroke {
    UINT key = 0;
    bool withShift = false;
    bool withControlOrAlt = false;
    bool isRepeat = false;
};

// The KeyFunction that a stroke stands for. Of a held key only the steps of the price count more than once.
std::optional<int> FindKeyFunction(const KeyStroke& stroke);
