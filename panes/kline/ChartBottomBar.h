#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/ImageList.h"
#include "ui/widgets/ChartScrollBar.h"

// The row below a K-line chart: its scroll bar and six buttons. WM_HSCROLL and the commands go to the parent.
class CChartBottomBar : public CWnd {
public:
    static constexpr int SCROLL_BAR = 16;

    // Returns the height of the bar: the width of a button, but less in a low pane, so that no sub-chart is left out.
    static int GetHeightIn(int paneHeight);

    BOOL Create(CWnd* parent, UINT id);  // creates a visible window with an empty rectangle

    void SetScrollState(int slots, int visible, int first) { m_scrollBar.SetScrollState(slots, visible, first); }
    CRect GetButtonRect(UINT command) const;

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize();
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotCommand(0); }
    void OnLButtonDown(UINT flags, CPoint point);

    UINT HitTest(CPoint point) const;  // the command of the button at `point`; 0: no button is there
    void SetHotCommand(UINT command);

    CChartScrollBar m_scrollBar;
    CImageList m_toolImages;
    CImageList m_chartImages;
    CToolTipCtrl m_tips;
    UINT m_hotCommand = 0;
};
