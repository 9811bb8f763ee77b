// The plain types of window messages and module interfaces.
#pragma once

#include <cstdint>

using BOOL = int;
using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using INT = std::int32_t;
using UINT = std::uint32_t;
using LONG = std::int32_t;  // must have 32 bits; the long of C++ has 64 here
using INT_PTR = std::intptr_t;
using UINT_PTR = std::uintptr_t;
using DWORD_PTR = std::uintptr_t;
using WPARAM = std::intptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;

constexpr BOOL FALSE = 0;
constexpr BOOL TRUE = 1;

constexpr WORD LOWORD(std::intptr_t value)
{
    return static_cast<WORD>(value);
}

// The result is 0 to 65535, without a sign. A coordinate that may be negative has to be cast to a
// signed 16-bit type: -5 comes back as 65531.
constexpr WORD HIWORD(std::intptr_t value)
{
    return static_cast<WORD>(value >> 16);
}

// Each half is cut to 16 bits before they are joined; otherwise a negative `low` would fill the
// upper half with ones. MAKELONG(-1, 2) gives 0x0002FFFF.
constexpr DWORD MAKELONG(int low, int high)
{
    return static_cast<WORD>(low) | static_cast<DWORD>(static_cast<WORD>(high)) << 16;
}

constexpr WPARAM MAKEWPARAM(int low, int high)
{
    return MAKELONG(low, high);
}

constexpr LPARAM MAKELPARAM(int low, int high)
{
    return MAKELONG(low, high);
}

using COLORREF = DWORD;  // a colour, written 0x00BBGGRR; files store the same number

// A channel keeps just its low 8 bits, so 256 becomes 0 and does not spill into the next channel.
// RGB(255, 128, 0) gives 0x000080FF.
constexpr COLORREF RGB(int red, int green, int blue)
{
    return static_cast<BYTE>(red) | static_cast<BYTE>(green) << 8 | static_cast<BYTE>(blue) << 16;
}

constexpr BYTE GetRValue(COLORREF color)
{
    return static_cast<BYTE>(color);
}

constexpr BYTE GetGValue(COLORREF color)
{
    return static_cast<BYTE>(color >> 8);
}

constexpr BYTE GetBValue(COLORREF color)
{
    return static_cast<BYTE>(color >> 16);
}
