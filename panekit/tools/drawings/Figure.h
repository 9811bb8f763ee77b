#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/drawing/DC.h"

// A drawing in pixels: what is painted and what the mouse can hit. It knows no chart.
struct Figure {
    enum class Stroke { Pen, Guide };  // the drawing's pen; thin and dotted
    enum class Body { None, Rectangle, Ellipse, Note, Band };

    struct Line {
        CPoint from, to;  // both ends are part of the line
        Stroke stroke = Stroke::Pen;
        bool operator==(const Line&) const = default;
    };
    struct HalfCircle {
        CPoint center;
        int radius = 0;
        CSize side;  // a step towards the arc's middle: left, up or down
    };
    struct Label {
        CPoint topLeft;
        CString text;
        bool coversGround = false;  // stands on an axis
    };
    struct Look {
        CPen pen;
        COLORREF fill = 0;
        COLORREF ground = 0;
        CFont labelFont;
        NoteInfo note;
    };

    // Add the part that lies inside the bounds.
    void AddSegment(CPoint from, CPoint to, Stroke stroke = Stroke::Pen);
    void AddRay(CPoint from, FinePoint direction);
    void AddEndlessLine(FinePoint through, FinePoint direction, Stroke stroke = Stroke::Pen);
    void AddLevel(int y, Stroke stroke = Stroke::Pen) { AddEndlessLine({0, 1.0 * y}, {1, 0}, stroke); }
    void AddUpright(int x, Stroke stroke = Stroke::Pen) { AddEndlessLine({1.0 * x, 0}, {0, 1}, stroke); }
    void AddFrame(CPoint corner, CPoint opposite, Stroke stroke = Stroke::Pen);

    bool IsEmpty() const { return lines.empty() && halfCircles.empty() && polygon.empty() && body == Body::None; }
    bool HitTest(CPoint point) const;
    void Draw(CDC& dc, const Look& look) const;

    CRect bounds;   // all but the labels is cut to it
    int reach = 0;  // pixels beside a line within which the mouse hits it
    std::vector<Line> lines;
    std::vector<HalfCircle> halfCircles;
    std::vector<CPoint> polygon;  // filled with the pen's colour
    Body body = Body::None;
    CRect box;  // box of the body
    std::vector<Label> labels;
    std::vector<CRect> hidden;  // drawn over with the ground before the labels
};

CRect BoxBetween(CPoint corner, CPoint opposite);
