// The colours that the six colour styles are made of. The numbered colours of data windows are in raw resource 141.
#pragma once

#include "platform/core/Types.h"

#include <optional>

constexpr int colorStyleCount = 6;  // black, blue, white, then the same three for projectors

// StyleTokens: the colours named in resources/colors/tokens.txt.
struct StyleTokens {
    COLORREF page;       // background behind the panes
    COLORREF ground;     // background of everything that shows data
    COLORREF ink;        // texts
    COLORREF name;       // names of symbols
    COLORREF label;      // titles, units, unused icons
    COLORREF faint;      // what is off, not chosen or deleted
    COLORREF panel;      // background of heads, bars, menus, dialogs
    COLORREF raised;     // background of what is under the mouse
    COLORREF field;      // background of entry fields
    COLORREF line;       // borders, dividers
    COLORREF grid;       // dotted lines in charts
    COLORREF stripe;     // background of every other row
    COLORREF accent;     // focus, cursor, chosen tab
    COLORREF select;     // background of what is selected
    COLORREF flash;      // background of a cell that has just changed
    COLORREF up;         // rising price as text; own buy orders
    COLORREF down;       // falling price as text
    COLORREF rise;       // rising bars and lines
    COLORREF fall;       // falling bars and lines
    COLORREF sell;       // own sell orders
    COLORREF limitUp;    // background of a limit-up price
    COLORREF limitDown;  // background of a limit-down price
    COLORREF limitInk;   // text on limitUp and limitDown
    COLORREF negative;   // figures below zero
    COLORREF noData;     // name of a symbol without data
    COLORREF volume;     // quantities
    COLORREF state;      // states that are not normal: suspended, simulated, error
    COLORREF slip;       // background of order slips and price ladders, whose text is black
    COLORREF stale;      // data that may be old: delayed or closed; warnings
    COLORREF water;      // large pale texts behind charts
};

// Returns the colours of a style. A style outside 0 to 5 is taken as 0.
StyleTokens LoadStyleTokens(int style);

enum class ColorTable {
    Kit,    // colours of bars, menus and popups; their numbers are those of the system colours
    Trade,  // order windows
};

std::optional<COLORREF> LoadTableColor(ColorTable table, int number, int style);
