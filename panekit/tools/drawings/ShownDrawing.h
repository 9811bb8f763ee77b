#pragma once

#include "panekit/tools/drawings/DrawingKinds.h"

// A drawing in one area of a chart, as it must be shown now. Made for each paint or hit test, never stored.
class CShownDrawing {
public:
    // Finds the place of a drawing in an area. nullopt: the drawing belongs to another frequency or area, or its bars
    // are not loaded. `drawing` must outlive the result.
    static std::optional<CShownDrawing> Find(const CToolPaneBase& chart, int area, const ToolData& drawing);
    // One entry for each area in which the drawing is visible.
    static std::vector<CShownDrawing> FindAll(const CToolPaneBase& chart, const ToolData& drawing);

    const DrawingKind& GetKind() const { return m_kind; }
    const Anchors& GetAnchors() const { return m_anchors; }
    const Figure& GetFigure() const { return m_figure; }

    void Draw(CDC& dc) const { m_figure.Draw(dc, GetLook()); }
    void DrawRubberBand(CDC& dc) const;

private:
    CShownDrawing(const DrawingKind& kind, const Anchors& anchors);

    Figure::Look GetLook() const;

    const DrawingKind& m_kind;
    Anchors m_anchors;
    Figure m_figure;
};
