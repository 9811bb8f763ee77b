// Talks to the desktop itself, for what Qt doesn't ask of it. Only while there is a desktop: see IsOffscreen().
#pragma once

#include <cstdlib>
#include <memory>
#include <vector>
#include <xcb/xcb.h>

xcb_connection_t* DesktopLink();
xcb_window_t DesktopRoot();
std::vector<std::uint32_t> ReadDesktopProperty(xcb_window_t window, xcb_atom_t property);

// An answer of the desktop, which the caller must free.
template <class Record>
auto Owned(Record* record)
{
    return std::unique_ptr<Record, decltype([](Record* owned) { std::free(owned); })>(record);
}
