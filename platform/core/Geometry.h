// Points, sizes and rectangles in pixels.
#pragma once

#include <algorithm>

// A width and a height, also used as the step between two points, so either number may be
// negative.
struct CSize {
    int cx = 0;
    int cy = 0;

    constexpr CSize() = default;
    constexpr CSize(int width, int height)
        : cx(width)
        , cy(height)
    {
    }

    constexpr bool operator==(const CSize&) const = default;
    constexpr CSize operator+(CSize other) const { return {cx + other.cx, cy + other.cy}; }
    constexpr CSize operator-(CSize other) const { return {cx - other.cx, cy - other.cy}; }
    constexpr CSize operator-() const { return {-cx, -cy}; }
};

struct CPoint {
    int x = 0;
    int y = 0;

    constexpr CPoint() = default;
    constexpr CPoint(int atX, int atY)
        : x(atX)
        , y(atY)
    {
    }

    constexpr void Offset(int dx, int dy) { *this += CSize(dx, dy); }

    constexpr bool operator==(const CPoint&) const = default;
    constexpr CPoint operator+(CSize step) const { return {x + step.cx, y + step.cy}; }
    constexpr CPoint operator-(CSize step) const { return *this + -step; }
    // Takes this point as measured from `origin` and gives it in the coordinates of `origin`
    // itself: (3, 4) inside a box at (100, 50) is (103, 54).
    constexpr CPoint operator+(CPoint origin) const { return {x + origin.x, y + origin.y}; }
    constexpr CSize operator-(CPoint from) const { return {x - from.x, y - from.y}; }
    constexpr CPoint operator-() const { return {-x, -y}; }
    constexpr CPoint& operator+=(CSize step) { return *this = *this + step; }
    constexpr CPoint& operator-=(CSize step) { return *this = *this - step; }
};

// CRect: a rectangle of pixels. The column `right` and the row `bottom` lie just outside.
struct CRect {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    constexpr CRect() = default;
    // The edges are stored as given, even when `right` is less than `left`. Such a rectangle
    // counts as empty until NormalizeRect swaps its edges.
    constexpr CRect(int l, int t, int r, int b)
        : left(l)
        , top(t)
        , right(r)
        , bottom(b)
    {
    }
    constexpr CRect(CPoint topLeft, CPoint bottomRight)
        : CRect(topLeft.x, topLeft.y, bottomRight.x, bottomRight.y)
    {
    }
    // The far corner is the top left plus the size, so Width() and Height() give `size` back.
    constexpr CRect(CPoint topLeft, CSize size)
        : CRect(topLeft, topLeft + size)
    {
    }

    constexpr int Width() const { return right - left; }
    constexpr int Height() const { return bottom - top; }
    constexpr CSize Size() const { return {Width(), Height()}; }
    constexpr CPoint TopLeft() const { return {left, top}; }
    constexpr CPoint BottomRight() const { return {right, bottom}; }
    // The division drops a half toward zero: edges 0 and 5 give 2, edges -5 and 0 give -2.
    constexpr CPoint CenterPoint() const { return {(left + right) / 2, (top + bottom) / 2}; }
    constexpr bool IsRectEmpty() const { return right <= left || bottom <= top; }
    // Rectangles that share an edge have no pixel in common: with an edge at 10, x = 9 is in the
    // left one and x = 10 in the right one.
    constexpr bool PtInRect(CPoint at) const { return at.x >= left && at.x < right && at.y >= top && at.y < bottom; }
    constexpr bool Intersects(const CRect& other) const { return !(*this & other).IsRectEmpty(); }

    // Both sides move, so the width grows by twice `dx`. Negative amounts shrink, and may make the
    // edges cross: a width of 10 with `dx` = -6 becomes -2, which is empty.
    constexpr CRect Inflated(int dx, int dy) const { return {left - dx, top - dy, right + dx, bottom + dy}; }
    constexpr CRect Deflated(int dx, int dy) const { return Inflated(-dx, -dy); }
    constexpr CRect Centered(CSize size) const
    {
        // Half of the spare room goes in front: a width of 30 within 100 starts 35 from the left.
        // For a size larger than this rectangle the half is negative, so the result sticks out on
        // both sides.
        return {CPoint(left + (Width() - size.cx) / 2, top + (Height() - size.cy) / 2), size};
    }

    constexpr void SetRect(int l, int t, int r, int b) { *this = {l, t, r, b}; }
    constexpr void OffsetRect(int dx, int dy) { *this = *this + CSize(dx, dy); }
    constexpr void OffsetRect(CSize step) { *this = *this + step; }
    constexpr void OffsetRect(CPoint origin) { *this = *this + origin; }
    constexpr void MoveToXY(int x, int y) { *this = {CPoint(x, y), Size()}; }
    constexpr void InflateRect(int dx, int dy) { *this = Inflated(dx, dy); }
    constexpr void DeflateRect(int dx, int dy) { *this = Deflated(dx, dy); }
    constexpr void InflateRect(int l, int t, int r, int b) { *this = {left - l, top - t, right + r, bottom + b}; }
    constexpr void DeflateRect(int l, int t, int r, int b) { InflateRect(-l, -t, -r, -b); }
    constexpr void NormalizeRect()
    {
        *this = {std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)};
    }

    // UnionRect makes this the smallest rectangle around `a` and `b`. Returns false if both are empty.
    constexpr bool UnionRect(const CRect& a, const CRect& b) { return !(*this = a | b).IsRectEmpty(); }

    constexpr bool operator==(const CRect&) const = default;
    constexpr CRect operator+(CSize step) const { return {TopLeft() + step, Size()}; }
    constexpr CRect operator+(CPoint origin) const { return {TopLeft() + origin, Size()}; }
    constexpr CRect operator-(CSize step) const { return *this + -step; }
    constexpr CRect operator-(CPoint origin) const { return *this + -origin; }
    constexpr CRect& operator&=(const CRect& other) { return *this = *this & other; }
    constexpr CRect& operator|=(const CRect& other) { return *this = *this | other; }

    constexpr CRect operator&(const CRect& other) const
    {
        // The common part runs from the later start to the earlier end: 0 to 10 and 6 to 20 share
        // 6 to 10.
        const CRect common(std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                           std::min(bottom, other.bottom));
        // Without an overlap the edges meet or cross. Each such result becomes the zero rectangle,
        // so that they compare equal.
        return common.IsRectEmpty() ? CRect() : common;
    }

    // The smallest rectangle around both; an empty one does not count.
    constexpr CRect operator|(const CRect& other) const
    {
        // Without this, an empty rectangle at (0, 0) would stretch the result to the origin. A
        // union over many rectangles can thus start from CRect().
        if (IsRectEmpty() || other.IsRectEmpty())
            return IsRectEmpty() ? other : *this;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }
};

using SIZE = CSize;
using POINT = CPoint;
using RECT = CRect;
