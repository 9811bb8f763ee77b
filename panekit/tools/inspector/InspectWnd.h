#pragma once

#include "platform/windows/Wnd.h"
#include "ui/marks/InspectorRow.h"

#include <span>

// The value column beside a K-line chart: a title, a box beside each area of the chart, and a footer.
class CInspectWnd : public CWnd {
public:
    // Group 0: the title, four prices, then the rows of the footer. Group 1: the rows of the main area. Then one group
    // for each sub-chart, beginning with its title.
    using RowGroups = std::vector<std::vector<InspectorRow>>;

    BOOL Create(CWnd* parent, UINT id);  // creates a visible child window of size 0

    // Setters repaint when something has changed.
    void SetAreas(const std::vector<CRect>& areas);  // uses only top and bottom of each rectangle
    void SetRows(RowGroups groups);
    void ClearRows() { SetRows({}); }
    void SetMainAreaFlag(bool hasMainArea);

    void Draw(CDC& dc);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnLookChanged() { Invalidate(); }

    void DrawTitle(CDC& dc, const CRect& box);
    void DrawMainArea(CDC& dc, CRect box);
    void DrawSubChart(CDC& dc, CRect box, std::span<const InspectorRow> rows);
    void DrawFooter(CDC& dc, const CRect& box);
    void DrawRows(CDC& dc, CRect box, std::span<const InspectorRow> rows, int gap);

    std::vector<CRect> m_areas;
    RowGroups m_groups;
    bool m_hasMainArea = true;
};
