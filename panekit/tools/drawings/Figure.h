#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/drawing/DC.h"

// A drawing in pixels: what is painted, and what a click can hit. Independent of the chart.
struct Figure {
    enum class Stroke { Pen, Guide };  // Pen draws a line as the user has chosen it, Guide a thin dotted one
    enum class Body { None, Rectangle, Ellipse, Note, Band };

    struct Line {
        CPoint from, to;  // end points; both are drawn
        Stroke stroke = Stroke::Pen;
        bool operator==(const Line&) const = default;
    };
    struct HalfCircle {
        CPoint center;
        int radius = 0;
        CSize side;  // on which side of the centre the arc lies: left, above or below
    };
    struct Label {
        CPoint topLeft;
        CString text;
        bool coversGround = false;  // true: the text hides what is behind it, such as the numbers of an axis
    };
    struct Look {
        CPen pen;
        COLORREF fill = 0;
        COLORREF ground = 0;
        CFont labelFont;
        NoteInfo note;
    };

    // The Add functions add only what lies inside `bounds`.
    void AddSegment(CPoint from, CPoint to, Stroke stroke = Stroke::Pen);
    void AddRay(CPoint from, FinePoint direction);
    void AddEndlessLine(FinePoint through, FinePoint direction, Stroke stroke = Stroke::Pen);
    void AddLevel(int y, Stroke stroke = Stroke::Pen) { AddEndlessLine({0, 1.0 * y}, {1, 0}, stroke); }
    void AddUpright(int x, Stroke stroke = Stroke::Pen) { AddEndlessLine({1.0 * x, 0}, {0, 1}, stroke); }
    void AddFrame(CPoint corner, CPoint opposite, Stroke stroke = Stroke::Pen);

    bool IsEmpty() const { return lines.empty() && halfCircles.empty() && polygon.empty() && body == Body::None; }
    bool HitTest(CPoint point) const;
    void Draw(CDC& dc, const Look& look) const;

    CRect bounds;   // everything except the labels is clipped to this
    int reach = 0;  // distance in pixels at which a click still hits a line
    std::vector<Line> lines;
    std::vector<HalfCircle> halfCircles;
    std::vector<CPoint> polygon;  // filled with the colour of the pen
    Body body = Body::None;
    CRect box;  // the rectangle in which the shape `body` is drawn
    std::vector<Label> labels;
    // where numbers of the value axis are erased, because a label of the drawing covers them
    std::vector<CRect> hidden;
};

CRect BoxBetween(CPoint corner, CPoint opposite);
