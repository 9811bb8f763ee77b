#pragma once

#include "panes/tick/board/TickButton.h"
#include "platform/controls/DropDown.h"
#include "platform/controls/MonthCalCtrl.h"

// A button that drops a month's calendar down, and sends the day that is chosen there to its parent.
class CDateTimeBtn : public CTickButton {
public:
    static constexpr UINT WM_DATE_CHOSEN = WM_USER + 1600;  // lParam: yyyymmdd

    void OpenCalendar(int date, int firstDate, int lastDate);
    void CloseCalendar();
    CMonthCalCtrl& GetCalendar() { return m_calendar; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnDaySelected(NMSELCHANGE* notice, LRESULT* result);
    bool TakeKey(const MSG& message);

    CMonthCalCtrl m_calendar;
    CDropDown m_dropDown;
    std::unique_ptr<CMessageHook> m_keys;  // while it is open: the button never has the focus
};
