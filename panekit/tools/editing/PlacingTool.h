#pragma once

#include "panekit/tools/Aim.h"
#include "panekit/tools/Tool.h"
#include "panekit/tools/drawings/DrawingKinds.h"

// Places a drawing of any kind. Pressing the mouse button sets the first point, releasing it the second, and another
// press the third. A single point can be moved until the release. Space and Enter work like the mouse button.
class CPlacingTool : public CTool {
public:
    CPlacingTool(CToolMgr& manager, int id);

    Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) override;
    Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) override;
    void DrawFeedback(CToolPaneBase& chart, CDC& dc) override;
    void OnCancelMode(CToolPaneBase& chart) override;
    void Reset() override;

protected:
    // true: after a click without a drag, the tool waits for the second point. false: such a click cancels the drawing.
    virtual bool WaitsForSecondClick() const { return false; }
    // Called when all points are placed. True: Finish is called, which stores the drawing; false: it is dropped, for
    // example because there would be nothing to see.
    virtual bool IsWorthFinishing(const CToolPaneBase& chart, const ToolData& drawing) const;
    virtual void Finish(CToolPaneBase& chart, const ToolData& drawing);

private:
    std::optional<int> GetFixedArea() const;
    bool CanStartAt(const std::optional<ChartPlace>& place) const;
    void Start(CToolPaneBase& chart, const ChartPlace& place);
    void MoveTo(CToolPaneBase& chart, const ChartPlace& place);
    Route FixPoint(CToolPaneBase& chart);
    bool HasCoincidingPoints(const CToolPaneBase& chart) const;

    const DrawingKind& m_kind;
    CAim m_aim;
    std::optional<ToolData> m_drawing;  // the unfinished drawing
    int m_moving = 0;                   // index of the point that moves with the mouse
    ChartPlace m_place;                 // bar and value of the point that moves with the mouse
};
