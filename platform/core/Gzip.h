#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string Gzip(std::string_view bytes);

// Nothing when the bytes are no complete gzip stream, or unpack to more than the limit.
std::optional<std::string> Gzip2A(std::string_view packed, std::size_t maxBytes = 64 << 20);
