#pragma once

#include "platform/core/String.h"

#include <optional>

enum class ListVersion { Ours, Theirs };

// Merges the changes that two machines have made to a list file since `common`. An entry that both have changed is that
// of the winner; without a winner there is no result then.
std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner = {});
