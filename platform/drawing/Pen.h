#pragma once

#include "platform/drawing/DrawingConstants.h"

// How lines are drawn. A plain value; a device context keeps its own copy of the selected one.
class CPen {
public:
    constexpr CPen() = default;
    // Width 0 is one device pixel in every mapping mode.
    constexpr CPen(int style, int width, COLORREF color)
        : m_style(style)
        , m_width(width)
        , m_color(color)
    {
    }

    int GetStyle() const { return m_style & PS_STYLE_MASK; }
    bool HasFlatEnds() const { return (m_style & PS_ENDCAP_FLAT) != 0; }
    int GetWidth() const { return m_width; }
    COLORREF GetColor() const { return m_color; }
    bool operator==(const CPen&) const = default;

private:
    int m_style = PS_SOLID;
    int m_width = 1;
    COLORREF m_color = 0;
};
