#pragma once

#include <memory>
#include <type_traits>

// Owned: an object of a C library, which is given back to it by `release`.
template <class T, auto release>
using Owned = std::unique_ptr<T, std::integral_constant<decltype(release), release>>;
