/*
 * Shows a date or a time as text and lets the user change one number of it at a time. GetFields
 * cuts the format into fields sorted from left to right, and m_field is an index into that list,
 * which is worked out anew at each call. Typed digits and steps go through SetField, and a day
 * picked in the calendar joins them in ChangeByUser, which stores the value and then notifies.
 * Until a field is full, m_typed holds its digits, and GetWindowText shows them in place of the
 * stored number.
 */
#include "platform/controls/DateTimeCtrl.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr int textMargin = 8;
constexpr int buttonWidth = 22;

enum Unit { Year, Month, Day, Hour, Minute, Second, UnitCount };
using Numbers = std::array<int, UnitCount>;

constexpr struct {
    std::string_view pattern;
    int lowest;
    int highest;
} units[UnitCount] = {{"yyyy", 1900, 9998}, {"MM", 1, 12}, {"dd", 1, 31}, {"HH", 0, 23}, {"mm", 0, 59}, {"ss", 0, 59}};

Numbers NumbersOf(CTime time)
{
    const int date = time.GetDate();
    const int seconds = time.GetSecondsOfDay();
    return {YearOf(date), MonthOf(date), DayOf(date), seconds / 3600, seconds / 60 % 60, seconds % 60};
}

CTime TimeOf(const Numbers& n)
{
    // The day is lowered to fit the month, so a step from 31 January to February gives the 28th or
    // 29th instead of a date that does not exist.
    return {MakeDate(n[Year], n[Month], std::min(n[Day], DaysInMonth(n[Year], n[Month]))),
            ToHhmmss(n[Hour] * 3600 + n[Minute] * 60 + n[Second])};
}

}  // namespace

const MessageMap CDateTimeCtrl::s_messages{&CControl::s_messages,
                                           {
                                               {WM_GETDLGCODE, &CDateTimeCtrl::OnGetDlgCode},
                                               {WM_LBUTTONDOWN, &CDateTimeCtrl::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CDateTimeCtrl::OnLButtonDown},
                                               {WM_KEYDOWN, &CDateTimeCtrl::OnKeyDown},
                                               {WM_CHAR, &CDateTimeCtrl::OnChar},
                                               {WM_KILLFOCUS, &CDateTimeCtrl::OnKillFocus},
                                               {Notification{MCN_SELECT, 0}, &CDateTimeCtrl::OnDaySelected},
                                           }};

void CDateTimeCtrl::SetTime(CTime time)
{
    m_time = time;
    Invalidate();
}

void CDateTimeCtrl::SetFormat(cstr format)
{
    m_format = format;
    ChooseField(0);
}

CString CDateTimeCtrl::GetWindowText() const
{
    // Each number is padded to the length of its pattern, so a typed "3" in "MM" shows as "03" and
    // the positions of the later fields still hold.
    CString text = GetFormat();
    int index = 0;
    for (const Field& field : GetFields()) {
        const bool isTyped = index++ == m_field && !m_typed.IsEmpty();
        text.replace(field.begin, field.length,
                     fmt::format("{:0{}}", isTyped ? ToInt(m_typed) : NumbersOf(m_time)[field.unit], field.length));
    }
    return text;
}

BOOL CDateTimeCtrl::PreTranslateMessage(MSG* message)
{
    // The control keeps the focus while the calendar is open, so the calendar gets its keys from
    // here. Returning TRUE stops them from also stepping a field in OnKeyDown.
    if (message->message != WM_KEYDOWN || !m_dropDown.IsOpen())
        return CControl::PreTranslateMessage(message);
    if (message->wParam == VK_ESCAPE || message->wParam == VK_TAB)
        CloseCalendar();
    else
        m_calendar.SendMessage(WM_KEYDOWN, message->wParam, message->lParam);
    return TRUE;
}

void CDateTimeCtrl::Paint(CDC& dc)
{
    FillGround(dc, IsWindowEnabled() ? CTLCOLOR_EDIT : CTLCOLOR_BTN);
    CRect text = GetClientRect();
    const CRect button = TakeRight(text, buttonWidth);
    const COLORREF arrows = IsWindowEnabled() ? GetTheme().label : GetTheme().faint;
    const CSize quarter(0, HasStyle(DTS_TIMEFORMAT) ? button.Height() / 5 : 0);
    DrawChevron(dc, button + quarter, Direction::Down, arrows);
    if (HasStyle(DTS_TIMEFORMAT))
        DrawChevron(dc, button - quarter, Direction::Up, arrows);
    if (HasFocus() && !GetFields().empty()) {
        dc.FillSolidRect(GetFieldRect(GetFields()[m_field]), MixColors(GetTheme().select, GetTheme().accent, 25));
        DrawFocusFrame(dc, GetClientRect());
    }
    text.left += textMargin;
    dc.DrawText(GetWindowText(), text, DT_CELL);
}

BOOL CDateTimeCtrl::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.style |= WS_BORDER;
    return CControl::PreCreateWindow(cs);
}

void CDateTimeCtrl::OnLButtonDown(UINT, CPoint point)
{
    SetFocus();
    const CRect client = GetClientRect();
    if (point.x >= client.right - buttonWidth)
        return HasStyle(DTS_TIMEFORMAT) ? StepField(point.y < client.CenterPoint().y ? 1 : -1) : OpenCalendar();
    // Counts the fields that end left of the click. In "yyyy/MM/dd" a click on the month gives 1,
    // and a click past the day gives 3, which ChooseField lowers to 2.
    ChooseField(static_cast<int>(
        std::ranges::count_if(GetFields(), [&](const Field& field) { return GetFieldRect(field).right < point.x; })));
}

void CDateTimeCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    if (key == VK_LEFT || key == VK_RIGHT)
        ChooseField(m_field + (key == VK_LEFT ? -1 : 1));
    else if (key == VK_UP || key == VK_DOWN)
        StepField(key == VK_UP ? 1 : -1);
    else if (key == VK_F4 && !HasStyle(DTS_TIMEFORMAT))
        OpenCalendar();
    else
        CControl::OnKeyDown(key, repeat, flags);
}

// Enters a typed digit. The value changes as soon as the digits make a valid number; a full field moves on to the next.
void CDateTimeCtrl::OnChar(UINT character, UINT, UINT)
{
    if (character < '0' || character > '9' || GetFields().empty())
        return;
    // A handler of the notification sent through SetField may destroy this window, so the handle
    // is kept in a local and checked before a member is read again.
    const HWND self = m_hWnd;
    m_typed += static_cast<char>(character);
    Invalidate();
    SetField(ToInt(m_typed));
    // In the month, a typed "1" sets January at once, and "12" then sets December and moves on.
    // "00" fills the field too, so its digits are dropped and the former month stays.
    if (IsWindow(self) && m_typed.GetLength() == GetFields()[m_field].length)
        ChooseField(m_field + 1);
}

void CDateTimeCtrl::OnKillFocus(CWnd*)
{
    m_typed.clear();
    CloseCalendar();
}

void CDateTimeCtrl::OnDaySelected(NMSELCHANGE* notice, LRESULT*)
{
    const HWND self = m_hWnd;
    CloseCalendar();
    if (IsWindow(self))
        ChangeByUser({notice->date, m_time.GetHhmmss()});
}

CString CDateTimeCtrl::GetFormat() const
{
    return !m_format.IsEmpty() ? m_format : CString(HasStyle(DTS_TIMEFORMAT) ? "HH:mm:ss" : "yyyy/MM/dd");
}

std::vector<CDateTimeCtrl::Field> CDateTimeCtrl::GetFields() const
{
    std::vector<Field> fields;
    for (int unit = Year; unit < UnitCount; ++unit) {
        if (const int begin = GetFormat().Find(units[unit].pattern); begin >= 0)
            fields.push_back({unit, begin, static_cast<int>(units[unit].pattern.size())});
    }
    // The loop finds the fields in the order of Unit. In "dd/MM/yyyy" they begin at 6, 3 and 0,
    // and sorting puts the day first.
    std::ranges::sort(fields, {}, &Field::begin);
    return fields;
}

CRect CDateTimeCtrl::GetFieldRect(const Field& field) const
{
    const auto edgeAt = [&](int position) {
        return textMargin + GetFont()->GetTextWidth(GetWindowText().Left(position));
    };
    return {edgeAt(field.begin), Measure::cellPadding, edgeAt(field.begin + field.length),
            GetClientRect().bottom - Measure::cellPadding};
}

void CDateTimeCtrl::ChooseField(int index)
{
    // With no fields the upper bound is -1 and the index still becomes 0, so callers must check
    // for an empty list before they use m_field.
    m_field = std::max(std::min(index, static_cast<int>(GetFields().size()) - 1), 0);
    m_typed.clear();
    Invalidate();
}

void CDateTimeCtrl::StepField(int step)
{
    if (GetFields().empty())
        return;
    const int unit = GetFields()[m_field].unit;
    const Numbers numbers = NumbersOf(m_time);
    const int lowest = units[unit].lowest;
    // A step wraps round within its field and carries nothing to the others. From December, 1 +
    // (12 - 1 + 1 + 12) % 12 gives 1. Adding count keeps the remainder from going negative, so
    // January steps down to 12.
    const int count = (unit == Day ? DaysInMonth(numbers[Year], numbers[Month]) : units[unit].highest) - lowest + 1;
    m_typed.clear();
    SetField(lowest + (numbers[unit] - lowest + step + count) % count);
}

void CDateTimeCtrl::SetField(int value)
{
    const int unit = GetFields()[m_field].unit;
    Numbers numbers = NumbersOf(m_time);
    numbers[unit] = value;
    if (value >= units[unit].lowest && value <= units[unit].highest)
        ChangeByUser(TimeOf(numbers));
}

void CDateTimeCtrl::ChangeByUser(CTime time)
{
    if (time == m_time)
        return;
    // Stored first, so that a handler of the notification reads the new value from GetTime.
    SetTime(time);
    Notify(DTN_DATETIMECHANGE);
}

void CDateTimeCtrl::OpenCalendar()
{
    if (!m_calendar.m_hWnd)
        CDropDown::CreatePopup(m_calendar, *this);
    m_calendar.SetCurSel(m_time.GetDate());
    if (Notify(DTN_DROPDOWN))
        m_dropDown.Open(m_calendar, CMonthCalCtrl::GetIdealSize(), *this, [this] { CloseCalendar(); });
}

void CDateTimeCtrl::CloseCalendar()
{
    // Losing the focus, picking a day and pressing outside can all lead here. This check keeps
    // DTN_CLOSEUP to one for each opening.
    if (!m_dropDown.IsOpen())
        return;
    m_dropDown.Close();
    Notify(DTN_CLOSEUP);
}
