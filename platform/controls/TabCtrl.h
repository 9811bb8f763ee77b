#pragma once

#include "platform/controls/Control.h"

constexpr int TCN_SELCHANGE = -551;
constexpr int TCN_SELCHANGING = -552;  // asked before the tab changes; a non-zero result keeps the old tab

// A row of tabs above a framed area. The pages are windows of the parent, who places them by AdjustRect. The tab
// control never covers them, whatever the z-order.
class CTabCtrl : public CControl {
public:
    static constexpr int stripHeight = 30;

    int InsertItem(int index, cstr text, DWORD_PTR data = 0);
    BOOL DeleteItem(int index);
    void DeleteAllItems();
    int GetItemCount() const { return static_cast<int>(m_tabs.size()); }
    CString GetItemText(int index) const { return IsTab(index) ? m_tabs[index].text : CString(); }
    void SetItemText(int index, cstr text);
    DWORD_PTR GetItemData(int index) const { return IsTab(index) ? m_tabs[index].data : 0; }

    int GetCurSel() const { return m_chosen; }
    int SetCurSel(int index);  // sends no notification; returns the old index
    void Choose(int index);    // chooses a tab as a user's click does

    CRect GetItemRect(int index) const;
    int HitTest(CPoint point) const;  // -1: no tab
    int GetIdealWidth() const;
    // turns the rectangle of the control into that of its pages or, with `larger`, the reverse
    void AdjustRect(BOOL larger, CRect* rect) const;

protected:
    void Paint(CDC& dc) override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    LRESULT OnNcHitTest(CPoint screen);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    struct Tab {
        CString text;
        DWORD_PTR data;
    };

    bool IsTab(int index) const { return index >= 0 && index < GetItemCount(); }
    int MeasureTab(int index) const;
    void DrawTab(CDC& dc, int index);

    std::vector<Tab> m_tabs;
    int m_chosen = -1;
    int m_hotTab = -1;
};
