// The look: the named colours of the current style, and the fonts and measures that all styles share.
#pragma once

#include "platform/drawing/Font.h"

#include <array>

enum class ThemeStyle { Black, Blue, White, BlackProjector, BlueProjector, WhiteProjector };

struct Theme {
    COLORREF page;       // behind the panes
    COLORREF ground;     // everything that shows data
    COLORREF ink;        // texts, values
    COLORREF name;       // names of symbols
    COLORREF label;      // titles, units, icons
    COLORREF faint;      // off, not chosen
    COLORREF panel;      // heads, bars, menus, dialogs
    COLORREF raised;     // under the mouse
    COLORREF field;      // entry fields, lists
    COLORREF line;       // borders, dividers
    COLORREF grid;       // dotted lines in charts
    COLORREF stripe;     // every other row
    COLORREF accent;     // here: focus, cursor, chosen tab
    COLORREF select;     // ground of what is chosen or pressed
    COLORREF flash;      // ground of a cell that just changed
    COLORREF up;         // rising text; own buy orders
    COLORREF down;       // falling text
    COLORREF rise;       // rising bars and lines
    COLORREF fall;       // falling bars and lines
    COLORREF sell;       // own sell orders
    COLORREF limitUp;    // ground of a limit-up price, buy button
    COLORREF limitDown;  // ground of a limit-down price
    COLORREF limitInk;   // text on both
    COLORREF volume;     // how much
    COLORREF state;      // not normal: suspended, simulated, wrong
    COLORREF slip;       // order slips and ladders, with black text
    COLORREF stale;      // old: delayed, closed, warning
    COLORREF water;      // large texts behind charts

    // Notices and tips are the same in every style.
    static constexpr COLORREF notice = 0xC8F6FF;
    static constexpr COLORREF noticeInk = 0x202020;

    static const Theme& ForStyle(ThemeStyle style);
};

// Black until another is set. Windows ask at each paint and keep no colour.
const Theme& GetTheme();
// Only changes the answer above; ApplyTheme (platform/windows/WinApp.h) also repaints all windows.
void SetTheme(const Theme& theme);

enum class ThemeFont {
    Dialog,     // menus, buttons, dialogs: 15 pixels
    PageTab,    // 13
    PaneTab,    // 12
    Text,       // names, codes, heads of tables: even width, 16
    Figures,    // the same, bold
    PaneTitle,  // the same, bold, 18
};
const CFont& GetThemeFont(ThemeFont role = ThemeFont::Dialog);

// Pixels
namespace Measure {
constexpr int row = 23, tableHead = 26, paneTitle = 28;
constexpr int menuBar = 30, toolBar = 40, statusBar = 28;
constexpr int uprightTabs = 25, paneTabs = 16, innerTabs = 18;
constexpr int control = 30, toolButton = 30;
constexpr int cellPadding = 4, groupGap = 12, dialogEdge = 16, paneGap = 2;
constexpr int focusLine = 2, chosenRowMark = 3;
constexpr int smallIcon = 16, toolIcon = 20, barIcon = 24, largeIcon = 32;
}  // namespace Measure

// `percent` of `other` in `base`.
COLORREF MixColors(COLORREF base, COLORREF other, int percent);
COLORREF Lighter(COLORREF color, int percent = 10);
COLORREF Darker(COLORREF color, int percent = 10);
// 1 (the same) ... 21 (black on white).
double ContrastRatio(COLORREF first, COLORREF second);
