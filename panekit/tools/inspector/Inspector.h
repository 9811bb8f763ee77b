#pragma once

#include "panekit/tools/inspector/InspectorLayout.h"
#include "platform/windows/Wnd.h"
#include "ui/marks/InspectorRow.h"

class CToolPaneBase;

// The floating window with the values of the inspected bar. It moves away from the cross-hair. Dragging a corner
// arranges the rows in more or fewer columns.
class CInspector : public CWnd {
public:
    explicit CInspector(std::function<void()> onClose);

    BOOL Create(CWnd* frame);
    // does nothing if `rows` is empty
    void ShowValues(const CToolPaneBase& chart, int crossHairX, std::vector<InspectorRow> rows);
    void Hide();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnClose() { m_onClose(); }
    int OnMouseActivate() { return MA_NOACTIVATE; }
    LRESULT OnNcHitTest(CPoint screenPoint);
    void OnKeyDown(UINT key);
    void OnSizing(UINT side, CRect* rect);

    bool MeasureRows();  // measures the rows; true: they need a new layout
    CSize GetOuterSize(const InspectorLayout& layout) const;

    std::function<void()> m_onClose;
    HWND m_hwndChart;
    std::vector<InspectorRow> m_rows;
    // Widths of the rows. While the number of rows is the same they only grow, so that the window keeps its size.
    std::vector<int> m_rowWidths;
    std::vector<InspectorLayout> m_layouts;
    std::size_t m_layout = 0;
};
