#pragma once

#include "platform/controls/Control.h"
#include "platform/core/Calendar.h"

// Notifications with an NMSELCHANGE. MCN_SELCHANGE: another day is chosen. MCN_SELECT: the user has confirmed the day
// by a click or Enter.
constexpr int MCN_SELCHANGE = -749, MCN_SELECT = -746;

struct NMSELCHANGE {
    NMHDR hdr;
    int date = 0;
};

// CMonthCalCtrl: a month, to choose a day from. Dates are yyyymmdd.
class CMonthCalCtrl : public CControl {
public:
    static CSize GetIdealSize();

    int GetCurSel() const { return m_date; }
    BOOL SetCurSel(int date);  // FALSE for a date that does not exist
    void SetRange(int firstDate, int lastDate);
    CRect GetDayRect(int date) const;  // empty when that day is not shown

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    LRESULT OnGetDlgCode(WPARAM key, LPARAM) { return DLGC_WANTARROWS | (key == VK_RETURN ? DLGC_WANTMESSAGE : 0); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    CRect GetCell(int column, int row) const;  // row 0 is the title, row 1 the weekdays
    int GetFirstShownDate() const;
    int DateAt(CPoint point) const;  // 0: none
    bool IsAllowed(int date) const { return date >= m_firstDate && date <= m_lastDate; }
    void MoveByUser(int date, int code);
    void DrawHead(CDC& dc);
    void DrawDay(CDC& dc, int date);

    const int m_today = CTime::GetCurrentTime().GetDate();
    int m_date = m_today;
    int m_firstDate = 19000101;
    int m_lastDate = 99981231;
    int m_hotDate = 0;
};

using CXTMonthCalCtrl = CMonthCalCtrl;
