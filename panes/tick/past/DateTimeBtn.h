#pragma once

#include "panes/tick/board/TickButton.h"
#include "platform/controls/DropDown.h"
#include "platform/controls/MonthCalCtrl.h"

// A button that opens a calendar, and sends the chosen day to its parent.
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
    // Passes keys on to the open calendar, because the button never has the focus.
    std::unique_ptr<CMessageHook> m_keys;
};
