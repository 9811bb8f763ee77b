// The look: the named colours of the current style, and the fonts and measures that all styles share.
#pragma once

#include "platform/drawing/Font.h"
#include "platform/resources/StyleColors.h"

enum class ThemeStyle { Black, Blue, White, BlackProjector, BlueProjector, WhiteProjector };

// Theme: the colours of StyleTokens (page, ground, ink ...), and those that are the same in every style.
struct Theme : StyleTokens {
    // Colours of notices and tips, the same in every style.
    static constexpr COLORREF notice = RGB(255, 246, 200);
    static constexpr COLORREF noticeInk = RGB(32, 32, 32);

    static Theme ForStyle(ThemeStyle style);
};

// The theme of the current style, black until SetTheme. Windows ask for it at each paint and keep no colour, or they
// would miss a change.
const Theme& GetTheme();
// Sets the theme that GetTheme returns. ApplyTheme (platform/windows/WinApp.h) also repaints all windows.
void SetTheme(const Theme& theme);

enum class ThemeFont {
    Dialog,     // menus, buttons, dialogs: 15 pixels
    PageTab,    // tabs of pages: 13 pixels
    PaneTab,    // tabs of panes: 12 pixels
    Text,       // names, codes and table heads: all letters equally wide, 16 pixels
    Figures,    // numbers: like Text, but bold
    PaneTitle,  // titles of panes: like Text, but bold, 18 pixels
};
const CFont& GetThemeFont(ThemeFont role = ThemeFont::Dialog);

// Sizes in pixels.
namespace Measure {
constexpr int row = 23, tableHead = 26, paneTitle = 28;
constexpr int menuBar = 30, toolBar = 40, statusBar = 28;
constexpr int uprightTabs = 25, paneTabs = 16, innerTabs = 18;
constexpr int control = 30, toolButton = 30;
constexpr int cellPadding = 4, groupGap = 12, dialogEdge = 16, paneGap = 2;
constexpr int focusLine = 2, chosenRowMark = 3;
constexpr int smallIcon = 16, toolIcon = 20, barIcon = 24, largeIcon = 32;
}  // namespace Measure

// Mixes `percent` of `other` into `base`.
COLORREF MixColors(COLORREF base, COLORREF other, int percent);
COLORREF Lighter(COLORREF color, int percent = 10);
COLORREF Darker(COLORREF color, int percent = 10);
// 1 (the same) ... 21 (black on white).
double ContrastRatio(COLORREF first, COLORREF second);
COLORREF BlackOrWhiteOn(COLORREF ground);  // returns whichever can be read better
