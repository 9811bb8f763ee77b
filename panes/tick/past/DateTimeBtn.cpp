#include "panes/tick/past/DateTimeBtn.h"

const MessageMap CDateTimeBtn::s_messages{&CTickButton::s_messages,
                                          {{Notification{MCN_SELECT, 0}, &CDateTimeBtn::OnDaySelected}}};

void CDateTimeBtn::OpenCalendar(int date, int firstDate, int lastDate)
{
    if (!m_calendar.m_hWnd)
        CDropDown::CreatePopup(m_calendar, *this);
    m_calendar.SetRange(firstDate, lastDate);
    m_calendar.SetCurSel(std::clamp(date, firstDate, lastDate));
    m_dropDown.Open(m_calendar, CMonthCalCtrl::GetIdealSize(), *this, [this] { CloseCalendar(); });
    m_keys = std::make_unique<CMessageHook>([this](MSG& message) { return TakeKey(message); });
}

void CDateTimeBtn::CloseCalendar()
{
    m_keys.reset();
    m_dropDown.Close();
}

void CDateTimeBtn::OnDaySelected(NMSELCHANGE* notice, LRESULT*)
{
    CloseCalendar();
    GetParent()->SendMessage(WM_DATE_CHOSEN, 0, notice->date);
}

bool CDateTimeBtn::TakeKey(const MSG& message)
{
    if (message.message != WM_KEYDOWN)
        return false;
    if (message.wParam == VK_ESCAPE || message.wParam == VK_TAB)
        CloseCalendar();
    else
        m_calendar.SendMessage(WM_KEYDOWN, message.wParam, message.lParam);
    return true;
}
