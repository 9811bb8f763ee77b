#pragma once

#include "platform/core/String.h"

#include <optional>

// What two machines have made of a list file since `common`, in one. Nothing: both have changed the same entry.
std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs);
