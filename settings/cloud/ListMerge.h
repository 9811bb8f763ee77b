#pragma once

#include "platform/core/String.h"

#include <optional>

enum class ListVersion { Ours, Theirs };

// What two machines have made of a list file since `common`, in one. An entry that both have changed is that of the
// winner; without one there is no result then.
std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner = {});
