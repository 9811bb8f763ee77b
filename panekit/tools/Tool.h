#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"

class CDC;
class CToolMgr;
class CToolPaneBase;

// Route: whether a tool has used a mouse or key message. From StartTracking to StopTracking the chart captures the
// mouse, and the tool gets all input.
enum class Route { Declined, Handled, StartTracking, StopTracking };

// CTool: one of the drawing tools, such as the pointer or a line. Decides what clicks and keys do in the active chart.
class CTool {
public:
    CTool(CToolMgr& manager, int id)
        : m_manager(manager)
        , m_id(id)
    {
    }
    CTool(const CTool&) = delete;
    virtual ~CTool() = default;

    int GetToolID() const { return m_id; }

    virtual Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) = 0;
    virtual Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) = 0;
    // returns the tool's mouse cursor; 0: the chart's own one
    virtual UINT GetCursorID(CToolPaneBase& chart, CPoint point) const;

    // Called when the chart has new bars, or has moved them. The pointer tool is called for every chart, any other tool
    // only for the active pane.
    virtual void OnBarsChanged(CToolPaneBase&) {}

    // The functions from here on are called for the active pane only.
    virtual void DrawFeedback(CToolPaneBase&, CDC&) {}
    virtual void OnCancelMode(CToolPaneBase&) {}  // called when tracking was cancelled, for example by Esc
    // removes everything that the tool shows in the chart, when it stops working there; Reset follows
    virtual void OnLeave(CToolPaneBase&) {}
    virtual void Reset() {}  // forgets all state; the chart may no longer exist

protected:
    CToolMgr& m_manager;

private:
    int m_id;
};
