// Size and position of the floating inspector.
#pragma once

#include "platform/core/Geometry.h"

#include <span>
#include <vector>

// The inspector's rows in columns, each filled from top to bottom.
struct InspectorLayout {
    static constexpr int MARGIN = 4, COLUMN_GAP = 12;

    CRect GetRowRect(int row) const;
    CSize GetSize() const;

    int rowHeight = 0;
    int rowsPerColumn = 0;
    std::vector<int> columnWidths;
};

// Returns all useful layouts, beginning with the fewest columns. They fit into `room`, if any layout does.
std::vector<InspectorLayout> BuildInspectorLayouts(std::span<const int> rowWidths, int rowHeight, CSize room);

// InspectorSurroundings: the chart and the windows around it, as rectangles on the screen, to find a free place for the
// inspector.
struct InspectorSurroundings {
    CRect chart;
    CRect pane;  // the pane that contains the chart
    CRect page;
    CRect window;  // the main window, which contains the page
    CRect workArea;
    int x = 0;  // x of the cross-hair
};

// Finds a place next to the pane, or otherwise in a corner of the chart or the page, away from the cross-hair.
CPoint PlaceInspector(CSize size, const InspectorSurroundings& around);
