#pragma once

#include "platform/controls/ToolTipCtrl.h"

// The strip of slanted tabs in a pane, Measure::innerTabs high. If the tabs do not fit, it has buttons for the previous
// tab, for a menu of all tabs and for the next one. It takes its colours from the frame.
class CDurezuTabCtrl : public CWnd {
public:
    // Sent to the parent when another tab is selected.
    static constexpr int SELECTION_CHANGED = 1;
    // The user has switched the rotation on or off. The parent must select the tabs one after the other.
    static constexpr int ROTATION_TOGGLED = 2;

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

    int HitTest(CPoint point) const;  // returns the index of the tab at `point`; -1: there is none
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    // Texts for the menu of all tabs and for tool tips. Override these functions if the texts on the tabs are too short
    // to be clear.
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
    std::vector<CRect> m_tabRects;  // rectangle of each tab, with the edge before it; empty for tabs out of view
    std::vector<PlacedButton> m_buttons;
    std::optional<CPoint> m_pointer;
    bool m_showsRotateButton = false;
    bool m_isRotating = false;
    CToolTipCtrl m_toolTip;
};

using CVELTabCtrl = CDurezuTabCtrl;
