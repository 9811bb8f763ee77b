// The look: the named colours of the current style, and the fonts and measures that all styles share.
#pragma once

#include "platform/drawing/Font.h"
#include "platform/resources/StyleColors.h"

enum class ThemeStyle { Black, Blue, White, BlackProjector, BlueProjector, WhiteProjector };

// page, ground, ink, label, panel, raised, field, line, accent, select ...: see StyleTokens.
struct Theme : StyleTokens {
    // Notices and tips are the same in every style.
    static constexpr COLORREF notice = RGB(255, 246, 200);
    static constexpr COLORREF noticeInk = RGB(32, 32, 32);

    static Theme ForStyle(ThemeStyle style);
};

// Black until another is set. Windows ask at each paint and keep no colour.
const Theme& GetTheme();
// Changes the answer of GetTheme. ApplyTheme (platform/windows/WinApp.h) also repaints all windows.
void SetTheme(const Theme& theme);

enum class ThemeFont {
    Dialog,     // menus, buttons, dialogs: 15 pixels
    PageTab,    // 13
    PaneTab,    // 12
    Text,       // names, codes, heads of tables: even width, 16
    Figures,    // Text, bold
    PaneTitle,  // Text, bold, 18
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
