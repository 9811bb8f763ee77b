#pragma once

#include "platform/controls/Control.h"
#include "platform/windows/ScrollBarTrack.h"

constexpr DWORD SBS_HORZ = 0, SBS_VERT = 1;

// A scroll bar as a window of its own. It sends WM_VSCROLL or WM_HSCROLL to its owner, who sets the new position.
class CScrollBar : public CControl {
public:
    BOOL SetScrollInfo(int bar, const SCROLLINFO* info, BOOL redraw = TRUE) override;
    BOOL GetScrollInfo(int bar, SCROLLINFO* info, UINT mask = SIF_ALL) const override;

    BOOL SetScrollInfo(const SCROLLINFO* info, BOOL redraw = TRUE) { return SetScrollInfo(SB_CTL, info, redraw); }
    BOOL GetScrollInfo(SCROLLINFO* info, UINT mask = SIF_ALL) const { return GetScrollInfo(SB_CTL, info, mask); }
    int SetScrollPos(int position, BOOL redraw = TRUE);  // returns the old position
    int GetScrollPos() const { return m_track.GetInfo().nPos; }
    void SetScrollRange(int minimum, int maximum, BOOL redraw = TRUE);
    int GetScrollLimit() const { return m_track.GetLimit(); }

protected:
    virtual COLORREF GetGroundColor(CDC& dc) { return QueryControlColors(dc, CTLCOLOR_SCROLLBAR).GetColor(); }

    void Paint(CDC& dc) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);

private:
    CScrollBarTrack m_track{SB_VERT};
};
