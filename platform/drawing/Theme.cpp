#include "platform/drawing/Theme.h"

#include "platform/drawing/SystemMetrics.h"

namespace {

Theme& CurrentTheme()
{
    static Theme theme = Theme::ForStyle(ThemeStyle::Black);
    return theme;
}

double Luminance(COLORREF color)
{
    const auto linear = [](int level) {
        const double share = level / 255.0;
        return share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(GetRValue(color)) + 0.7152 * linear(GetGValue(color)) + 0.0722 * linear(GetBValue(color));
}

}  // namespace

Theme Theme::ForStyle(ThemeStyle style)
{
    return {LoadStyleTokens(static_cast<int>(style))};
}

const Theme& GetTheme()
{
    return CurrentTheme();
}

void SetTheme(const Theme& theme)
{
    CurrentTheme() = theme;
    RefreshSysColorBrushes();
}

const CFont& GetThemeFont(ThemeFont role)
{
    static const CFont fonts[] = {
        {FACE_INTERFACE, 15}, {FACE_INTERFACE, 13},        {FACE_INTERFACE, 12},
        {FACE_FIGURES, 16},   {FACE_FIGURES, 16, FW_BOLD}, {FACE_FIGURES, 18, FW_BOLD},
    };
    return fonts[static_cast<int>(role)];
}

COLORREF MixColors(COLORREF base, COLORREF other, int percent)
{
    const auto mix = [&](BYTE (*level)(COLORREF)) {
        return (level(base) * (100 - percent) + level(other) * percent + 50) / 100;
    };
    return RGB(mix(GetRValue), mix(GetGValue), mix(GetBValue));
}

COLORREF Lighter(COLORREF color, int percent)
{
    return MixColors(color, RGB(255, 255, 255), percent);
}

COLORREF Darker(COLORREF color, int percent)
{
    return MixColors(color, RGB(0, 0, 0), percent);
}

double ContrastRatio(COLORREF first, COLORREF second)
{
    const double ratio = (Luminance(first) + 0.05) / (Luminance(second) + 0.05);
    return std::max(ratio, 1 / ratio);
}

COLORREF BlackOrWhiteOn(COLORREF ground)
{
    constexpr COLORREF black = RGB(0, 0, 0), white = RGB(255, 255, 255);
    return ContrastRatio(ground, black) > ContrastRatio(ground, white) ? black : white;
}
