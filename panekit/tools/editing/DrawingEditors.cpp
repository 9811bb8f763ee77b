/*
 * Runs a modal dialog on a local copy of a drawing and shows that copy in the chart as a preview.
 * The dialog and CEditSession refer to the same ToolData, so edits reach the chart when Preview
 * runs. After the dialog, Run keeps the preview and saves it on OK, or drops it.
 */
#include "panekit/tools/editing/DrawingEditors.h"

#include "modules/common/SingleDBChecker.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingKinds.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/editing/CommentToolDlg.h"
#include "panekit/tools/editing/StyleDialogs.h"
#include "ui/style/ColorSet.h"

namespace {

// Shows a drawing in the chart while a dialog edits it. If the chart is closed or changes its symbol meanwhile, nothing
// is stored.
class CEditSession {
public:
    CEditSession(CToolPaneBase& chart, int index, const ToolData& drawing)
        : m_hwndChart(chart.m_hWnd)
        , m_index(index)
        , m_drawing(drawing)
    {
    }

    void Run(CDialog& dialog)
    {
        CToolPaneBase* chart = CWnd::FromHandleAs<CToolPaneBase>(m_hwndChart);
        CSingleDBChecker guard;
        if (!guard.Check(chart))
            return;
        chart->GetDrawings().SetPreview(m_index, m_drawing);
        const bool isAccepted = dialog.DoModal() == IDOK;

        // Looks the window up again and passes on the final state of the drawing before it is kept
        // or dropped. Null means that there is no preview left to settle.
        chart = Preview();
        if (chart && isAccepted) {
            chart->GetDrawings().KeepPreview();
            chart->SaveDrawings();
        } else if (chart)
            chart->GetDrawings().DropPreview();
    }

    // Shows the changes in the chart. Returns null if the chart no longer shows the drawing.
    CToolPaneBase* Preview() const
    {
        CToolPaneBase* chart = CWnd::FromHandleAs<CToolPaneBase>(m_hwndChart);
        if (!chart || !chart->GetDrawings().HasPreview())
            return nullptr;
        chart->GetDrawings().ChangePreview(m_drawing);
        chart->Invalidate();
        return chart;
    }

private:
    // A handle instead of a pointer, because the chart can be destroyed while the dialog runs its
    // message loop.
    HWND m_hwndChart;
    int m_index;
    // Refers to the caller's copy, which must outlive the session.
    const ToolData& m_drawing;
};

}  // namespace

void EditNote(CToolPaneBase& chart, int index, ToolData drawing)
{
    // The lambda captures the session, so the session is declared before the dialog.
    CEditSession session(chart, index, drawing);
    CCommentToolDlg dialog(
        drawing.Note, [&] { session.Preview(); }, &chart);
    session.Run(dialog);
}

void EditColors(CToolPaneBase& chart, int index, ToolData drawing)
{
    const DrawingKind& kind = *FindDrawingKind(drawing.ToolID);
    const CColorSet& colors = chart.GetColors();
    const auto fill = kind.fillColor ? std::optional(colors.GetColor(*kind.fillColor)) : std::nullopt;
    CToolColorDlg dialog(drawing.Style, colors.GetColor(kind.lineColor), fill, &chart);
    CEditSession(chart, index, drawing).Run(dialog);
}

void EditLineStyle(CToolPaneBase& chart, int index, ToolData drawing)
{
    CToolLineDlg dialog(drawing.Style, &chart);
    CEditSession(chart, index, drawing).Run(dialog);
}
