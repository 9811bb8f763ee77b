/*
 * Hands the placed box to EditNote; the drawing count as index makes OK store a new drawing.
 */
#include "panekit/tools/editing/CommentTool.h"

#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/editing/DrawingEditors.h"

void CCommentTool::Finish(CToolPaneBase& chart, const ToolData& drawing)
{
    EditNote(chart, chart.GetDrawings().GetCount(), drawing);
}
