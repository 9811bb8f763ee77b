// The colours that the six colour styles are made of. The numbered colours of data windows are raw resource 141.
#pragma once

#include "platform/core/Types.h"

#include <optional>

constexpr int colorStyleCount = 6;  // black, blue, white, then the same three for projectors

// The tokens of resources/colors/tokens.txt.
struct StyleTokens {
    COLORREF page;       // behind the panes
    COLORREF ground;     // everything that shows data
    COLORREF ink;        // texts
    COLORREF name;       // names of symbols
    COLORREF label;      // titles, units, icons at rest
    COLORREF faint;      // off
    COLORREF panel;      // heads, bars, menus, dialogs
    COLORREF raised;     // under the mouse
    COLORREF field;      // entry fields
    COLORREF line;       // borders, dividers
    COLORREF grid;       // dotted lines in charts
    COLORREF stripe;     // every other row
    COLORREF accent;     // focus, cursor, chosen tab
    COLORREF select;     // ground of what is chosen
    COLORREF flash;      // ground of a cell that just changed
    COLORREF up;         // rising price as text; own buy orders
    COLORREF down;       // falling price as text
    COLORREF rise;       // rising bars and lines
    COLORREF fall;       // falling bars and lines
    COLORREF sell;       // own sell orders
    COLORREF limitUp;    // ground of a limit-up price
    COLORREF limitDown;  // ground of a limit-down price
    COLORREF limitInk;   // text on both
    COLORREF negative;   // figures below zero
    COLORREF noData;     // name of a symbol without data
    COLORREF volume;     // quantities
    COLORREF state;      // not normal: suspended, simulated, error
    COLORREF slip;       // order slips and ladders, under black text
    COLORREF stale;      // old: delayed, closed, warning
    COLORREF water;      // large texts behind charts
};

// A style outside 0 to 5 is taken as 0.
StyleTokens LoadStyleTokens(int style);

enum class ColorTable {
    Kit,    // bars, menus and popups, by system colour index
    Trade,  // order windows
};

std::optional<COLORREF> LoadTableColor(ColorTable table, int number, int style);
