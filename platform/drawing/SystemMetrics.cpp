#include "platform/drawing/SystemMetrics.h"

#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/QtBridge.h"

#include <QGuiApplication>
#include <QScreen>

namespace {

CBrush s_brushes[COLOR_HOTLIGHT + 1];

CSize ScreenSize()
{
    EnsureQtApplication();
    return FromQt(QGuiApplication::primaryScreen()->size());
}

}  // namespace

int GetSystemMetrics(int index)
{
    // clang-format off
    switch (index) {
    case SM_CXSCREEN: return ScreenSize().cx;
    case SM_CYSCREEN: return ScreenSize().cy;
    case SM_CXBORDER: case SM_CYBORDER: case SM_CXEDGE: case SM_CYEDGE: return 1;
    case SM_CXDLGFRAME: case SM_CYDLGFRAME: return 3;
    case SM_CXFRAME: case SM_CYFRAME: return 4;
    case SM_CXDOUBLECLK: case SM_CYDOUBLECLK: case SM_CXDRAG: case SM_CYDRAG: return 4;
    case SM_CXVSCROLL: case SM_CYVSCROLL: case SM_CXHSCROLL: case SM_CYHSCROLL: case SM_CXHTHUMB: case SM_CYVTHUMB: return 17;
    case SM_CXSIZE: case SM_CYSIZE: case SM_CXMENUSIZE: case SM_CYMENUSIZE: return 18;
    case SM_CYCAPTION: case SM_CYSMCAPTION: return 19;
    case SM_CYMENU: return Measure::menuBar;
    case SM_CXSMICON: case SM_CYSMICON: return Measure::smallIcon;
    case SM_CXICON: case SM_CYICON: case SM_CXCURSOR: case SM_CYCURSOR: return Measure::largeIcon;
    default: return 0;
    }
    // clang-format on
}

COLORREF GetSysColor(int index)
{
    const Theme& theme = GetTheme();
    // clang-format off
    switch (index) {
    case COLOR_WINDOW: return theme.field;
    case COLOR_APPWORKSPACE: return theme.page;
    case COLOR_ACTIVECAPTION: return theme.raised;
    case COLOR_HIGHLIGHT: return theme.select;
    case COLOR_HOTLIGHT: return theme.accent;
    case COLOR_GRAYTEXT: return theme.faint;
    case COLOR_INACTIVECAPTIONTEXT: return theme.label;
    case COLOR_INFOBK: return Theme::notice;
    case COLOR_INFOTEXT: return Theme::noticeInk;
    case COLOR_MENUTEXT: case COLOR_WINDOWTEXT: case COLOR_CAPTIONTEXT: case COLOR_HIGHLIGHTTEXT: case COLOR_BTNTEXT:
        return theme.ink;
    case COLOR_WINDOWFRAME: case COLOR_BTNSHADOW: case COLOR_BTNHIGHLIGHT: case COLOR_3DDKSHADOW: case COLOR_3DLIGHT:
        return theme.line;
    default: return theme.panel;
    }
    // clang-format on
}

HBRUSH GetSysColorBrush(int index)
{
    index = std::clamp(index, 0, COLOR_HOTLIGHT);
    s_brushes[index] = CBrush(GetSysColor(index));
    return &s_brushes[index];
}

void RefreshSysColorBrushes()
{
    for (int index = 0; index <= COLOR_HOTLIGHT; ++index)
        GetSysColorBrush(index);
}
