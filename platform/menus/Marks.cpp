/*
 * Strokes each mark as one or two lines whose points are offsets from the middle of the cell, so a
 * mark keeps its size whatever the size of the cell.
 */
#include "platform/menus/Marks.h"

#include "platform/drawing/DC.h"

void DrawMark(CDC& dc, Mark mark, const CRect& cell, COLORREF color)
{
    const CPoint middle = cell.CenterPoint();
    const auto stroke = [&](std::vector<FinePoint> points, double width = 1.3) {
        // With the middle at (10, 8), the point (-3.5, 2) becomes (6.5, 10).
        for (FinePoint& point : points)
            point = {middle.x + point.x, middle.y + point.y};
        dc.DrawStroke(points, color, width);
    };
    switch (mark) {
    case Mark::ArrowUp: return stroke({{-3.5, 2}, {0, -1.5}, {3.5, 2}});
    case Mark::ArrowDown: return stroke({{-3.5, -1.5}, {0, 2}, {3.5, -1.5}});
    case Mark::ArrowLeft: return stroke({{2, -3.5}, {-1.5, 0}, {2, 3.5}});
    case Mark::ArrowRight: return stroke({{-1.5, -3.5}, {2, 0}, {-1.5, 3.5}});
    case Mark::Check: return stroke({{-5, 0}, {-1.5, 3.5}, {5, -4}}, 1.8);
    // The line is only 0.2 long; its width of 7 makes the dot.
    case Mark::Dot: return stroke({{-0.1, 0}, {0.1, 0}}, 7);
    case Mark::More: stroke({{-4, -3.5}, {-0.5, 0}, {-4, 3.5}}); return stroke({{0.5, -3.5}, {4, 0}, {0.5, 3.5}});
    case Mark::Cross: stroke({{-4, -4}, {4, 4}}); return stroke({{4, -4}, {-4, 4}});
    }
}
