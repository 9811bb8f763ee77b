#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"

#include <optional>
#include <vector>

class CToolPaneBase;

// CAim: which place of a chart the user points at, by mouse or keyboard. Keys move the mouse pointer, too, but can also
// choose one of several trades in the same pixel column, or a price to the last digit.
class CAim {
public:
    enum class Areas { Any, Same };

    // AtMouse returns the bar and the value at `point`, in `area` or, without one, in the area under `point`. While a
    // snap key is held, the value is the bar's high, low or close.
    std::optional<ChartPlace> AtMouse(const CToolPaneBase& chart, CPoint point, std::optional<int> area = {});
    std::optional<ChartPlace> AtCursor(const CToolPaneBase& chart, std::optional<int> area = {});
    bool IsEchoOfKeys(CPoint point) const;  // true: the mouse is at `point` because ByKey has moved it there

    // Returns the place to which a key leads from `from`. Arrows step by 1, with Shift by 3, with Ctrl by 20. Snap to
    // the high: Page Up ! ] Q, to the low: Page Down " ' A, to the close: [ W. Other keys: nullopt.
    std::optional<ChartPlace> ByKey(CToolPaneBase& chart, ChartPlace from, UINT message, UINT key, Areas areas);

    void Reset() { *this = {}; }

private:
    void MovePointerTo(const CToolPaneBase& chart, const ChartPlace& place);

    std::optional<ChartPlace> m_keyedPlace;
    // Positions to which ByKey has moved the mouse, newest last. The desktop reports each as a mouse move, sometimes
    // late.
    std::vector<CPoint> m_keyedPoints;
};

CPoint GetCursorIn(const CToolPaneBase& chart);
bool IsClickKey(UINT message, UINT key);  // true: Space or Enter has just been pressed
// returns the direction of an arrow key that has just been pressed; else (0, 0)
CSize DirectionOfKey(UINT message, UINT key);
