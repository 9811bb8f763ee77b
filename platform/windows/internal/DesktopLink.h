// Talks to the X server directly, for what Qt doesn't offer. Must not be used offscreen: see IsOffscreen().
#pragma once

#include <cstdlib>
#include <memory>
#include <string_view>
#include <vector>
#include <xcb/xcb.h>

xcb_connection_t* DesktopLink();
xcb_window_t DesktopRoot();
xcb_atom_t FindDesktopAtom(std::string_view name);
std::vector<std::uint32_t> ReadDesktopProperty(xcb_window_t window, xcb_atom_t property);

// Owned: a reply of the X server, freed with the returned pointer.
template <class Record>
auto Owned(Record* record)
{
    return std::unique_ptr<Record, decltype([](Record* owned) { std::free(owned); })>(record);
}
