#pragma once

#include "platform/core/String.h"

#include <optional>

enum class ListVersion { Ours, Theirs };

// Merges the changes that two machines have made to a list since `common`. If both have changed the same entry, that of
// `winner` is taken. Without a winner nothing is returned then.
std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner = {});
