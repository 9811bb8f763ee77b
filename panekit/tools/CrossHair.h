#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"
#include "platform/core/String.h"

#include <vector>

class CDC;
class CToolPaneBase;

// Two lines through a place of a chart, with the place's value and time on the axes. All rectangles are in pixels.
class CCrossHair {
public:
    CCrossHair() = default;  // an empty cross-hair, which draws nothing
    CCrossHair(const CToolPaneBase& chart, const ChartPlace& place);

    void Draw(const CToolPaneBase& chart, CDC& dc) const;
    void Invalidate(CToolPaneBase& chart) const;  // repaints only what the cross-hair covers

    bool operator==(const CCrossHair&) const = default;

private:
    struct Tag {
        CRect rect;
        CString text;
        bool operator==(const Tag&) const = default;
    };

    CRect m_upright;
    CRect m_level;
    Tag m_value;
    // numbers on the value axis that are not shown, because the cross-hair's own value covers them
    std::vector<CRect> m_hiddenLabels;
    Tag m_time;
};
