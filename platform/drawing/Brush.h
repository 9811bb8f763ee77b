#pragma once

#include "platform/drawing/DrawingConstants.h"

// How areas are filled. A plain value; one made without arguments fills nothing.
class CBrush {
public:
    enum class Kind { Hollow, Solid, Halftone };

    constexpr CBrush() = default;
    constexpr explicit CBrush(COLORREF color)
        : m_kind(Kind::Solid)
        , m_color(color)
    {
    }

    // A brush that fills every other pixel, for inverting the outline of something being dragged.
    static constexpr CBrush Halftone(COLORREF color = RGB(255, 255, 255))
    {
        CBrush brush(color);
        brush.m_kind = Kind::Halftone;
        return brush;
    }

    Kind GetKind() const { return m_kind; }
    COLORREF GetColor() const { return m_color; }
    bool operator==(const CBrush&) const = default;

    operator const CBrush*() const { return this; }  // lets a brush be passed as an HBRUSH

private:
    Kind m_kind = Kind::Hollow;
    COLORREF m_color = 0;
};

// HBRUSH: a brush that one window lends to another, for example as its answer to WM_CTLCOLOR.
using HBRUSH = const CBrush*;
