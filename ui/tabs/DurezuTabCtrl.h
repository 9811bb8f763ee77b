#pragma once

#include "platform/controls/ToolTipCtrl.h"

// The strip of slanted tabs inside a pane, Measure::innerTabs high. When they do not fit, it shows buttons for the
// previous tab, a menu of all, and the next. It follows the frame's colours by itself.
class CDurezuTabCtrl : public CWnd {
public:
    // Control events for the parent
    static constexpr int SELECTION_CHANGED = 1;
    static constexpr int ROTATION_TOGGLED = 2;  // the owner's timer rotates the tabs

    BOOL Create(DWORD style, const CRect& rect, CWnd* parent, UINT id);

    void InsertTab(int index, cstr text);
    void DeleteTab(int index);
    void RemoveAllTabs();
    int GetTabCount() const { return static_cast<int>(m_texts.size()); }
    void SetCurSel(int index, BOOL notify = FALSE);
    int GetCurSel() const { return m_selected; }  // -1: none

    void SetShowRotationBtn(BOOL show);
    void SetTabRotate(BOOL rotate);
    BOOL GetTabRotate() const { return m_isRotating; }

    int HitTest(CPoint point) const;  // -1: no tab
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    // For tabs whose own texts say too little
    virtual CString GetMenuText(int index) const { return m_texts[index]; }
    virtual CString GetToolTipText(int /*index*/) const { return {}; }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class Button { Previous, Menu, Next, Rotate };
    struct PlacedButton {
        Button button;
        CRect rect;
    };

    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }

    void RecalcLayout();
    void ScrollToSelection(const std::vector<int>& widths, int room);
    void Press(const PlacedButton& pressed);
    void DrawTab(CDC& dc, int index);
    void DrawButton(CDC& dc, const PlacedButton& placed);

    std::vector<CString> m_texts;
    int m_selected = -1;
    int m_firstVisible = 0;
    std::vector<CRect> m_tabRects;  // with the edge before each tab; empty for tabs out of view
    std::vector<PlacedButton> m_buttons;
    std::optional<CPoint> m_pointer;
    bool m_showsRotateButton = false;
    bool m_isRotating = false;
    CToolTipCtrl m_toolTip;
};

using CVELTabCtrl = CDurezuTabCtrl;  // another name for the same class
