#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string Gzip(std::string_view bytes);

// Unpacks a gzip stream. Returns nullopt if it is incomplete, or would unpack to more than `maxBytes`.
std::optional<std::string> Gzip2A(std::string_view packed, std::size_t maxBytes = 64 << 20);
