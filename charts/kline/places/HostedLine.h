#pragma once

#include "charts/indicators/Scale.h"
#include "platform/core/Types.h"

#include <optional>
#include <vector>

class CDC;
class CKBarSeries;

// The closes of a second symbol on the time axis of a host chart of the same frequency, with a scale of their own.
// The line has a gap where only the host has a bar. Bars that only the second symbol has are left out.
class CHostedLine {
public:
    struct Point {
        int slot = 0;  // the bar's position in the history of the second symbol; hostSlot: in that of the host chart
        int hostSlot = 0;
        int close = 0;
    };

    // Makes the line for the host's slots `first` to `last`.
    CHostedLine(const CKBarSeries& bars, const CKBarSeries& host, int first, int last);

    const std::vector<Point>& GetPoints() const { return m_points; }
    TARange GetCloseRange() const;
    // The highest and the lowest close, the latest of equal ones. The line must have a point.
    std::pair<Point, Point> FindHighLowBars() const;

    // The pixel of a bar in the plot `scale.rect`. Nothing for a bar that is not on the line, so that
    // CDRMarkerSet::Place draws no mark for it.
    std::optional<CPoint> GetAnchor(int slot, const TAScale& scale) const;
    bool IsNear(CPoint point, const TAScale& scale) const;
    void DrawLineOnHost(CDC& dc, const TAScale& scale, COLORREF color, int width) const;

private:
    CPoint ToPixel(const Point& point, const TAScale& scale) const;

    std::vector<Point> m_points;
    int m_first;
    int m_last;
};
