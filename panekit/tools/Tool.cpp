/*
 * Works out the default mouse cursor of a drawing tool from its id and the mouse position.
 */
#include "panekit/tools/Tool.h"

#include "panekit/tools/ToolPaneBase.h"
#include "ui/style/ColorSet.h"

UINT CTool::GetCursorID(CToolPaneBase& chart, CPoint point) const
{
    const bool isInside = chart.GetTracking() || chart.HitTestArea(point) != CToolPaneBase::NO_AREA;
    // Cursor ids run parallel to tool ids: Tool::Trend has the base id, the tool after it base +
    // 1.
    return isInside ? chart.GetColors().GetCursorBaseID() + m_id - Tool::Trend : 0;
}
