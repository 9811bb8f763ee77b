#pragma once

#include "panekit/tools/Aim.h"
#include "panekit/tools/CrossHair.h"
#include "panekit/tools/Tool.h"

// Marks one bar with a cross-hair and has its values shown. The marker follows clicks, drags and keys, and also mouse
// moves while Shift is held or if the page asks for it. On the newest bar, it moves along with new data.
class CInspectorTool : public CTool {
public:
    explicit CInspectorTool(CToolMgr& manager)
        : CTool(manager, Tool::Inspector)
    {
    }

    // Marks a bar with the cross-hair. If the chart has no bars yet, marks the newest one as soon as there are some.
    void InspectBar(CToolPaneBase& chart, int area, int bar);
    void FollowLastBar() { m_follows = Follows::LastClose; }
    // Returns the marked place; nullopt: there is no marker, or it is out of view.
    std::optional<ChartPlace> FindMarker(const CToolPaneBase& chart) const;

    Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) override;
    Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) override;
    void DrawFeedback(CToolPaneBase& chart, CDC& dc) override;
    void OnBarsChanged(CToolPaneBase& chart) override;
    void OnLeave(CToolPaneBase& chart) override;
    void Reset() override;

private:
    enum class Follows { Nothing, LastBar, LastClose };

    void MoveMarker(CToolPaneBase& chart, const ChartPlace& place);
    void Show(CToolPaneBase& chart);

    CAim m_aim;
    std::optional<ChartPlace> m_marker;  // the marked place; its bar is found again by date and time
    int m_period = 0;
    Follows m_follows = Follows::Nothing;
    std::optional<ChartPlace> m_told;  // the place last passed to OnInspectPoint
    CCrossHair m_crossHair;            // the cross-hair as last drawn
};
