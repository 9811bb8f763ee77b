#pragma once

#include "panekit/tools/Aim.h"
#include "panekit/tools/Tool.h"
#include "panekit/tools/editing/Handles.h"
#include "platform/windows/Handle.h"

// The pointer tool: shows the bar under the mouse in the status bar, selects, drags and deletes drawings, and opens
// their dialogs.
class CModifyTool : public CTool {
public:
    explicit CModifyTool(CToolMgr& manager)
        : CTool(manager, Tool::Pointer)
    {
    }

    Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) override;
    Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) override;
    UINT GetCursorID(CToolPaneBase& chart, CPoint point) const override;
    void DrawFeedback(CToolPaneBase& chart, CDC& dc) override;
    void OnBarsChanged(CToolPaneBase& chart) override;
    void OnCancelMode(CToolPaneBase& chart) override { OnLeave(chart); }
    void OnLeave(CToolPaneBase& chart) override;
    void Reset() override { m_drag.reset(); }

private:
    struct Hit {
        int index;
        int area;
        Handle handle;
    };
    struct Drag {
        Hit hit;
        CPoint start;
        bool hasMoved = false;
        std::optional<ChartPlace> place{};  // the place to which the user has dragged the handle
    };

    struct Description {
        HWND chart;
        CPoint point;
        CString text;
    };

    void Describe(CToolPaneBase& chart, CPoint point);
    std::optional<Hit> FindDrawingAt(CToolPaneBase& chart, CPoint point) const;
    std::optional<Hit> SelectAt(CToolPaneBase& chart, CPoint point);
    Route StartDrag(CToolPaneBase& chart, CPoint point);
    Route ApplyDrag(CToolPaneBase& chart, CPoint point);
    Route EndDrag(CToolPaneBase& chart);
    Route OpenMenu(CToolPaneBase& chart, CPoint point);
    Route OpenNote(CToolPaneBase& chart, CPoint point);

    CAim m_aim;
    std::optional<Drag> m_drag;
    Description m_described;  // the text that this tool has last written to the status bar
};
