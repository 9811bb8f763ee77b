// The shape and the place of the floating inspector.
#pragma once

#include "platform/core/Geometry.h"

#include <span>
#include <vector>

// Rows run down one column after the other.
struct InspectorLayout {
    static constexpr int MARGIN = 4, COLUMN_GAP = 12;

    CRect GetRowRect(int row) const;
    CSize GetSize() const;

    int rowHeight = 0;
    int rowsPerColumn = 0;
    std::vector<int> columnWidths;
};

// From one column to many, those that fit the room; when none does, the lowest that is not too wide.
std::vector<InspectorLayout> BuildInspectorLayouts(std::span<const int> rowWidths, int rowHeight, CSize room);

// All on the screen.
struct InspectorSurroundings {
    CRect chart;
    CRect pane;  // around the chart; what else it holds goes with the chart
    CRect page;
    CRect window;  // around the page; what else it holds is not to be covered
    CRect workArea;
    int x = 0;  // x of the cross-hair
};

// Next to the pane; else in a corner of the chart or the page that leaves the cross-hair free.
CPoint PlaceInspector(CSize size, const InspectorSurroundings& around);
