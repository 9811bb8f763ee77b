#pragma once

#include "platform/drawing/Bitmap.h"
#include "platform/drawing/Brush.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/Pen.h"
#include "platform/drawing/Rgn.h"

#include <span>

class CCanvas;

enum class GradientDirection { Across, Down };

// A point between pixels, for smoothed lines; (0.5, 0.5) is the middle of the first pixel.
struct FinePoint {
    double x = 0;
    double y = 0;
};

// A device context: tools, modes and clipping, and a surface to draw on. Several may share a surface.
// Rectangles exclude their right and bottom edges, lines their last pixel. Main thread only.
class CDC {
public:
    CDC();  // measures texts, but draws nowhere until a bitmap is selected
    CDC(const CDC&) = delete;
    CDC& operator=(const CDC&) = delete;
    virtual ~CDC();

    virtual BOOL IsPrinting() const { return FALSE; }
    virtual int GetDeviceCaps(int index) const;

    // Each SelectObject returns the tool that was selected before, so that it can be selected again later; Scoped.h
    // does both.
    CPen* SelectObject(const CPen* pen);
    CBrush* SelectObject(const CBrush* brush);
    CFont* SelectObject(const CFont* font);
    CBitmap* SelectObject(const CBitmap* bitmap);  // the bitmap that this device context draws on
    // SetPen, SetBrush and SetFont select a tool by value, and return the one before.
    CPen SetPen(CPen pen);
    CBrush SetBrush(CBrush brush);
    CFont SetFont(CFont font);
    const CPen& GetPen() const;
    const CBrush& GetBrush() const;
    const CFont& GetFont() const;

    // Settings for drawing. Each Set function returns the old value.
    COLORREF SetTextColor(COLORREF color);
    COLORREF GetTextColor() const;
    COLORREF SetBkColor(COLORREF color);
    COLORREF GetBkColor() const;
    int SetBkMode(int mode);  // background of texts; OPAQUE at first
    int SetROP2(int mode);
    int GetROP2() const;
    UINT SetTextAlign(UINT flags);
    UINT GetTextAlign() const;
    bool SetSmoothing(bool on);  // smooths the edges of lines and shapes, unless they invert what is below
    int SaveDC();
    BOOL RestoreDC(int saved);  // `saved` is a result of SaveDC; -1: the last one

    // Mapping of logical coordinates to pixels of the device.
    int SetMapMode(int mode);
    int GetMapMode() const;
    CPoint SetViewportOrg(CPoint origin);
    CPoint SetViewportOrg(int x, int y) { return SetViewportOrg({x, y}); }
    CPoint SetWindowOrg(CPoint origin);
    CPoint SetWindowOrg(int x, int y) { return SetWindowOrg({x, y}); }
    CSize SetViewportExt(CSize extent);
    CSize SetViewportExt(int cx, int cy) { return SetViewportExt({cx, cy}); }
    CSize GetViewportExt() const;
    CSize SetWindowExt(CSize extent);
    CSize SetWindowExt(int cx, int cy) { return SetWindowExt({cx, cy}); }
    CSize GetWindowExt() const;
    void LPtoDP(CPoint* points, int count = 1) const;
    void LPtoDP(CRect* rect) const;
    void DPtoLP(CPoint* points, int count = 1) const;
    void DPtoLP(CRect* rect) const;

    // Clipping
    int GetClipBox(CRect* box) const;
    BOOL RectVisible(const CRect& rect) const;
    int IntersectClipRect(const CRect& rect);
    int ExcludeClipRect(const CRect& rect);
    // Sets the region that can be drawn on; null removes the clipping that the caller has set.
    int SelectClipRgn(const CRgn* deviceRegion, int mode = RGN_COPY);

    // Lines, drawn with the selected pen.
    CPoint MoveTo(CPoint point);
    CPoint MoveTo(int x, int y) { return MoveTo({x, y}); }
    void LineTo(CPoint point);
    void LineTo(int x, int y) { LineTo({x, y}); }
    void DrawLine(CPoint from, CPoint to);
    void Polyline(std::span<const CPoint> points);
    void Polyline(const CPoint* points, int count);
    void Arc(const CRect& bounds, CPoint start, CPoint end);  // drawn anticlockwise
    // DrawCurve draws the line of a chart through `points`. With more than 1,000 points the line is not smoothed.
    void DrawCurve(std::span<const CPoint> points);
    // Draws check marks, arrows and crosses: always smoothed, with round ends.
    void DrawStroke(std::span<const FinePoint> points, COLORREF color, double width);

    // Shapes, outlined with the selected pen and filled with the selected brush.
    void Rectangle(const CRect& rect);
    void Rectangle(int left, int top, int right, int bottom) { Rectangle({left, top, right, bottom}); }
    void Ellipse(const CRect& bounds);
    void Ellipse(int left, int top, int right, int bottom) { Ellipse({left, top, right, bottom}); }
    void Polygon(std::span<const CPoint> points);
    void Polygon(const CPoint* points, int count);

    // Filled areas. These calls change no selected tool or mode.
    void FillSolidRect(const CRect& rect, COLORREF color);
    void FillSolidRect(int x, int y, int cx, int cy, COLORREF color) { FillSolidRect({x, y, x + cx, y + cy}, color); }
    void FillRect(const CRect& rect, const CBrush* brush);
    // fills with a transparent colour; `alpha` goes from 0 (invisible) to 255 (opaque)
    void FillAlphaRect(const CRect& rect, COLORREF color, int alpha);
    void FillGradient(const CRect& rect, COLORREF from, COLORREF to, GradientDirection direction);
    void FrameSolidRect(const CRect& rect, COLORREF color, int thickness = 1);  // draws a frame inside the rectangle
    void Draw3dRect(const CRect& rect, COLORREF topLeft, COLORREF bottomRight);
    void DrawEdge(const CRect& rect, UINT edge, UINT sides);  // draws the given sides as flat lines, whatever `edge` is
    void SetPixel(CPoint point, COLORREF color);
    void SetPixel(int x, int y, COLORREF color) { SetPixel({x, y}, color); }
    COLORREF GetPixel(CPoint point) const;

    // Text
    int DrawText(std::string_view text, const CRect& rect, UINT format);  // returns the height
    // with DT_CALCRECT, only gives `rect` the size of the text
    int DrawText(std::string_view text, CRect* rect, UINT format);
    int DrawText(std::string_view text, CRect& rect, UINT format) { return DrawText(text, &rect, format); }
    void TextOut(int x, int y, std::string_view text);
    CSize GetTextExtent(std::string_view text) const;

    // Pictures
    void DrawBitmap(const CBitmap& bitmap, CPoint topLeft);  // transparent pixels leave what is below them
    void DrawBitmap(const CBitmap& bitmap, const CRect& target, const CRect& part, int alpha = 255);

protected:
    CCanvas& GetCanvas() const { return *m_canvas; }

private:
    std::unique_ptr<CCanvas> m_canvas;
};

// A device context with a picture of its own to draw on.
class CBitmapDC : public CDC {
public:
    explicit CBitmapDC(CSize size);
    explicit CBitmapDC(CBitmap bitmap);

    const CBitmap& GetBitmap() const { return m_bitmap; }

private:
    CBitmap m_bitmap;
};
