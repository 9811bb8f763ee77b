#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"

#include <optional>
#include <vector>

class CToolPaneBase;

// CAim: where in a chart the user points, by mouse or keyboard. Keys move the mouse pointer along, but aim finer than
// its pixels: at one of several trades in a column, or at a price to the last digit.
class CAim {
public:
    enum class Areas { Any, Same };

    // The place under the mouse in `area`, or without one in the area under the point. A snap key that is held counts
    // as in ByKey.
    std::optional<ChartPlace> AtMouse(const CToolPaneBase& chart, CPoint point, std::optional<int> area = {});
    std::optional<ChartPlace> AtCursor(const CToolPaneBase& chart, std::optional<int> area = {});
    bool IsEchoOfKeys(CPoint point) const;  // the mouse pointer is there because keys put it there

    // Arrows step by 1, with Shift by 3, with Ctrl by 20. Page Up ! ] Q snap to the high, Page Down " ' A to the
    // low, [ W to the close. Nothing for other keys.
    std::optional<ChartPlace> ByKey(CToolPaneBase& chart, ChartPlace from, UINT message, UINT key, Areas areas);

    void Reset() { *this = {}; }

private:
    void MovePointerTo(const CToolPaneBase& chart, const ChartPlace& place);

    std::optional<ChartPlace> m_keyedPlace;
    std::vector<CPoint> m_keyedPoints;  // the latest last; the desktop reports each as a mouse move, some of them late
};

CPoint GetCursorIn(const CToolPaneBase& chart);
bool IsClickKey(UINT message, UINT key);       // Space or Enter going down
CSize DirectionOfKey(UINT message, UINT key);  // the direction of an arrow key going down; else (0, 0)
