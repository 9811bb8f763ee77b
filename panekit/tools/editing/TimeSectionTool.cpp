/*
 * Turns the two placed points into a range of dates and hands it, with the chart's symbol, to the
 * section viewer. Without an owner or a symbol nothing happens.
 */
#include "panekit/tools/editing/TimeSectionTool.h"

#include "panekit/framework/PaneData.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"

namespace {

CString WithDashes(int date)
{
    return fmt::format("{:04}-{:02}-{:02}", date / 10000, date / 100 % 100, date % 100);
}

}  // namespace

void CTimeSectionTool::Finish(CToolPaneBase& chart, const ToolData& drawing)
{
    const CPaneData* owner = chart.GetToolDataOwner();
    // A drag to the left places the later date first.
    const auto [first, last] = std::minmax(drawing.Points[0].Date, drawing.Points[1].Date);
    if (owner && !owner->GetToolSymbol().IsEmpty())
        m_manager.GetSectionViewer()(owner->GetToolSymbol(), WithDashes(first), WithDashes(last));
}
