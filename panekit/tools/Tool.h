#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"

class CDC;
class CToolMgr;
class CToolPaneBase;

// A tool's answer to the mouse or a key. While it tracks, the chart holds the mouse and gives it all input.
enum class Route { Declined, Handled, StartTracking, StopTracking };

// CTool: what clicks and keys do in a chart. Presses and keys make the chart the manager's active pane before the tool
// hears of them; a bare mouse move may come from any chart.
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
    virtual UINT GetCursorID(CToolPaneBase& chart, CPoint point) const;  // 0: the chart's own

    virtual void OnBarsChanged(CToolPaneBase&) {}  // the pointer hears of every chart, the others of the active pane

    // Of the active pane
    virtual void DrawFeedback(CToolPaneBase&, CDC&) {}
    virtual void OnCancelMode(CToolPaneBase&) {}  // tracking was broken off
    virtual void OnLeave(CToolPaneBase&) {}       // takes the feedback off the chart; Reset follows
    virtual void Reset() {}                       // the chart may have gone

protected:
    CToolMgr& m_manager;

private:
    int m_id;
};
