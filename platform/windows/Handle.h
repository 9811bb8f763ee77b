#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>

// HWND: the number of a window, safe to keep and to hand to other threads. Calls with the number of a destroyed window
// do nothing.
class HWND {
public:
    constexpr HWND() = default;
    constexpr HWND(std::nullptr_t) {}
    // To and from a message parameter: HWND(wParam), WPARAM(hwnd).
    constexpr explicit HWND(std::intptr_t number)
        : m_number(static_cast<std::uint32_t>(number))
    {
    }
    constexpr explicit operator std::intptr_t() const { return m_number; }
    constexpr explicit operator std::uintptr_t() const { return m_number; }

    constexpr explicit operator bool() const { return m_number != 0; }
    constexpr std::uint32_t GetNumber() const { return m_number; }
    constexpr auto operator<=>(const HWND&) const = default;

private:
    std::uint32_t m_number = 0;
};

template <>
struct std::hash<HWND> {
    std::size_t operator()(HWND hwnd) const noexcept { return hwnd.GetNumber(); }
};
