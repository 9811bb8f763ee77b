#pragma once

#include "platform/core/String.h"

#include <optional>

enum class ListVersion { Ours, Theirs };

// Merges the changes that two machines have made to a list since `common`. If both have changed the same entry, the
// entry of `winner` is kept. Without a `winner` such lists are not merged, and nothing is returned.
std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner = {});
