#pragma once

#include "platform/controls/ToolTipCtrl.h"

// The tabs above a pane, or the vertical ones beside a page. If there is too little room, all but the selected tab are
// shortened, and show their titles in tool tips. The owner gets the clicks and must select the tab.
class CMultiDocTabCtrl : public CWnd {
public:
    enum class Orientation { Horizontal, Upright };

    // Sent to the owner.
    static constexpr UINT WM_TAB_CHOSEN = WM_USER + 604;  // the user has clicked a tab; wParam: its index
    // the user wants the menu of the tabs; wParam: const CPoint*, in screen coordinates
    static constexpr UINT WM_TAB_MENU = WM_USER + 608;

    BOOL Create(Orientation orientation, const CRect& rect, CWnd* parent, UINT id);

    void SetTabs(std::vector<CString> titles, int selected);
    int GetTabItemCount() const { return static_cast<int>(m_titles.size()); }
    void SetCurSel(int index);
    int GetCurSel() const { return m_selected; }
    void SetCaption(cstr caption);  // a text before the tabs of a horizontal strip

    CRect GetTabRect(int index) const;
    int HitTest(CPoint point) const;  // -1: no tab
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHot(-1); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnColorSetChanged() { Invalidate(); }

    bool IsUpright() const { return m_orientation == Orientation::Upright; }
    const CFont& GetTabFont() const;
    int GetCaptionWidth() const;
    std::vector<int> MeasureTabs() const;
    std::vector<CRect> LayOutTabs() const;
    void SetHot(int index);
    void DrawTab(CDC& dc, int index, const CRect& rect);

    Orientation m_orientation = Orientation::Horizontal;
    std::vector<CString> m_titles;
    CString m_caption;
    int m_selected = -1;
    int m_hot = -1;  // the tab under the pointer
    CToolTipCtrl m_tips;
};

using CBaseMultiDocTabCtrl = CMultiDocTabCtrl;
