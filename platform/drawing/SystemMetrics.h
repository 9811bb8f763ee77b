// The system's measures and colours. The measures are fixed, the colours are those of the theme.
#pragma once

#include "platform/drawing/Brush.h"

constexpr int SM_CXSCREEN = 0, SM_CYSCREEN = 1, SM_CXVSCROLL = 2, SM_CYHSCROLL = 3, SM_CYCAPTION = 4;
constexpr int SM_CXBORDER = 5, SM_CYBORDER = 6, SM_CXDLGFRAME = 7, SM_CYDLGFRAME = 8, SM_CYVTHUMB = 9, SM_CXHTHUMB = 10;
constexpr int SM_CXICON = 11, SM_CYICON = 12, SM_CXCURSOR = 13, SM_CYCURSOR = 14, SM_CYMENU = 15;
constexpr int SM_CYVSCROLL = 20, SM_CXHSCROLL = 21, SM_CXSIZE = 30, SM_CYSIZE = 31, SM_CXFRAME = 32, SM_CYFRAME = 33;
constexpr int SM_CXDOUBLECLK = 36, SM_CYDOUBLECLK = 37, SM_CXEDGE = 45, SM_CYEDGE = 46, SM_CXSMICON = 49,
              SM_CYSMICON = 50;
constexpr int SM_CYSMCAPTION = 51, SM_CXMENUSIZE = 54, SM_CYMENUSIZE = 55, SM_CXDRAG = 68, SM_CYDRAG = 69;

int GetSystemMetrics(int index);  // 0 for an unknown index

constexpr int COLOR_SCROLLBAR = 0, COLOR_ACTIVECAPTION = 2, COLOR_INACTIVECAPTION = 3, COLOR_MENU = 4, COLOR_WINDOW = 5;
constexpr int COLOR_WINDOWFRAME = 6, COLOR_MENUTEXT = 7, COLOR_WINDOWTEXT = 8, COLOR_CAPTIONTEXT = 9,
              COLOR_APPWORKSPACE = 12;
constexpr int COLOR_HIGHLIGHT = 13, COLOR_HIGHLIGHTTEXT = 14, COLOR_BTNFACE = 15, COLOR_BTNSHADOW = 16,
              COLOR_GRAYTEXT = 17;
constexpr int COLOR_BTNTEXT = 18, COLOR_INACTIVECAPTIONTEXT = 19, COLOR_BTNHIGHLIGHT = 20, COLOR_3DDKSHADOW = 21;
constexpr int COLOR_3DLIGHT = 22, COLOR_INFOTEXT = 23, COLOR_INFOBK = 24, COLOR_HOTLIGHT = 26;
constexpr int COLOR_3DFACE = COLOR_BTNFACE, COLOR_3DSHADOW = COLOR_BTNSHADOW, COLOR_3DHILIGHT = COLOR_BTNHIGHLIGHT;

COLORREF GetSysColor(int index);
HBRUSH GetSysColorBrush(int index);  // returns a brush that changes its colour with the theme, and is never destroyed
void RefreshSysColorBrushes();       // gives the brushes the colours of the new theme
