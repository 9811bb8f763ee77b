/*
 * Collects the bars between the two placed points into m_bars, then lets the base class store the
 * drawing.
 */
#include "panekit/tools/editing/CorrelationCoefficient.h"

#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/ShownDrawing.h"

void CCorrelationCoefficient::Finish(CToolPaneBase& chart, const ToolData& drawing)
{
    const auto range = CShownDrawing::Find(chart, CToolPaneBase::MAIN_AREA, drawing);
    if (!range)
        return;
    // A drag to the left gives bars such as 9 and 4; the loop needs 4 to 9.
    const auto [first, last] = std::minmax(range->GetAnchors().bars[0], range->GetAnchors().bars[1]);
    m_bars.clear();
    for (int bar = first; bar <= last; ++bar)
        m_bars.push_back(chart.GetBar(CToolPaneBase::MAIN_AREA, bar));
    CPlacingTool::Finish(chart, drawing);
}
