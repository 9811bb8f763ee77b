/*
 * Passes the finished drawing to EditNote with the index after the chart's last drawing.
 */
#include "panes/tools/editing/CommentTool.h"

#include "panes/tools/ToolPaneBase.h"
#include "panes/tools/drawings/DrawingList.h"
#include "panes/tools/editing/DrawingEditors.h"

void CCommentTool::Finish(CToolPaneBase& chart, const ToolData& drawing)
{
    EditNote(chart, chart.GetDrawings().GetCount(), drawing);
}
