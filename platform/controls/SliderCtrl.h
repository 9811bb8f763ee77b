#pragma once

#include "platform/controls/Control.h"

// A slider: a thumb on a horizontal track. When the user moves it, the owner gets WM_HSCROLL with SB_THUMBTRACK, and
// with SB_THUMBPOSITION at the end of a drag and after a key.
class CSliderCtrl : public CControl {
public:
    void SetRange(int lowest, int highest);
    void SetPos(int position);
    int GetPos() const { return m_position; }
    void SetPageSize(int steps) { m_page = steps; }

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    CRect GetTrack() const;
    void MoveByUser(int position, UINT code);

    int m_lowest = 0;
    int m_highest = 100;
    int m_position = 0;
    int m_page = 10;
};
