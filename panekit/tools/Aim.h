#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"

#include <optional>
#include <vector>

class CToolPaneBase;

// CAim: finds the bar and the value in a chart at which the user points, with the mouse or with keys.
class CAim {
public:
    enum class Areas { Any, Same };

    // Returns the bar and the value at `point`. While the user holds a snap key, such as Page Up, the value is the
    // high, low or close of the bar.
    std::optional<ChartPlace> AtMouse(const CToolPaneBase& chart, CPoint point, std::optional<int> area = {});
    std::optional<ChartPlace> AtCursor(const CToolPaneBase& chart, std::optional<int> area = {});
    bool IsEchoOfKeys(CPoint point) const;  // true: ByKey has moved the mouse to `point`, and not the user

    // Returns the place to which a key leads from `from`. Arrows step by 1, with Shift by 3, with Ctrl by 20. Snap to
    // the high: Page Up ! ] Q, to the low: Page Down " ' A, to the close: [ W. Other keys: nullopt.
    std::optional<ChartPlace> ByKey(CToolPaneBase& chart, ChartPlace from, UINT message, UINT key, Areas areas);

    void Reset() { *this = {}; }

private:
    void MovePointerTo(const CToolPaneBase& chart, const ChartPlace& place);

    std::optional<ChartPlace> m_keyedPlace;
    // Where ByKey has moved the mouse, newest last, to tell the mouse moves that follow from the user's own.
    std::vector<CPoint> m_keyedPoints;
};

CPoint GetCursorIn(const CToolPaneBase& chart);
bool IsClickKey(UINT message, UINT key);  // true: Space or Enter has just been pressed
// returns the direction of an arrow key that has just been pressed; else (0, 0)
CSize DirectionOfKey(UINT message, UINT key);
