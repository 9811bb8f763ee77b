#pragma once

#include "panekit/tools/Aim.h"
#include "panekit/tools/CrossHair.h"
#include "panekit/tools/Tool.h"

// Marks one bar with a cross-hair and has its values shown. The marker follows clicks, drags and keys, the mouse
// while Shift is held or the page asks for it, and on the newest bar the market.
class CInspectorTool : public CTool {
public:
    explicit CInspectorTool(CToolMgr& manager)
        : CTool(manager, Tool::Inspector)
    {
    }

    // InspectBar ignores `bar` while the chart has none, and marks the newest once they come.
    void InspectBar(CToolPaneBase& chart, int area, int bar);
    void FollowLastBar() { m_follows = Follows::LastClose; }
    std::optional<ChartPlace> FindMarker(const CToolPaneBase& chart) const;  // nothing when out of view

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
    std::optional<ChartPlace> m_marker;  // the marker's bar is found again by date and time
    int m_period = 0;
    Follows m_follows = Follows::Nothing;
    std::optional<ChartPlace> m_told;  // the place that the chart heard of last
    CCrossHair m_crossHair;            // cross-hair as it was shown last
};
