/*
 * Draws one month as a grid of days and lets the user move through it by mouse and keys.
 * Everything shown follows from the chosen day: it decides the month, the first day in the grid,
 * and so the date of each cell. Painting and hit testing share the same cell rectangles. The
 * user's moves pass through MoveByUser, which sets the day within the allowed range and then
 * notifies the owner, while SetCurSel called by the program changes the day without a notice.
 */
#include "platform/controls/MonthCalCtrl.h"

#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_MONTH_TITLE = 20010;  // %d年%d月
constexpr UINT IDS_WEEKDAYS = 20011;     // 日,一,二,三,四,五,六

constexpr int daysPerWeek = 7;
// Six weeks hold any month: with 31 days and a start in the last column, 6 + 31 = 37 places are
// needed, more than the 35 of five weeks.
constexpr int weeksShown = 6;
constexpr int headRows = 2;
constexpr CSize idealCell(34, 26);

}  // namespace

// A double click is handled as a press, so quick clicks on an arrow move one month each.
const MessageMap CMonthCalCtrl::s_messages{&CControl::s_messages,
                                           {
                                               {WM_GETDLGCODE, &CMonthCalCtrl::OnGetDlgCode},
                                               {WM_LBUTTONDOWN, &CMonthCalCtrl::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CMonthCalCtrl::OnLButtonDown},
                                               {WM_MOUSEMOVE, &CMonthCalCtrl::OnMouseMove},
                                               {WM_KEYDOWN, &CMonthCalCtrl::OnKeyDown},
                                           }};

CSize CMonthCalCtrl::GetIdealSize()
{
    // GetCell takes cellPadding off each side; one more pixel per side is added here. The cells
    // themselves need 7 * 34 = 238 by 8 * 26 = 208.
    constexpr int edges = 2 * (Measure::cellPadding + 1);
    return {daysPerWeek * idealCell.cx + edges, (headRows + weeksShown) * idealCell.cy + edges};
}

// A date that does not exist changes nothing. One outside the range is moved to the nearer end and
// still returns TRUE. Dates as yyyymmdd compare in calendar order, so a plain clamp is enough.
BOOL CMonthCalCtrl::SetCurSel(int date)
{
    if (!IsValidDate(date))
        return FALSE;
    m_date = std::clamp(date, m_firstDate, m_lastDate);
    Invalidate();
    return TRUE;
}

void CMonthCalCtrl::SetRange(int firstDate, int lastDate)
{
    m_firstDate = firstDate;
    // A last date before the first would break the clamp in SetCurSel, so the range then shrinks
    // to one day.
    m_lastDate = std::max(firstDate, lastDate);
    SetCurSel(m_date);
}

// Counts the days from the first one shown. Place 10 gives column 3 in grid row 3, which is the
// second week below the two head rows.
CRect CMonthCalCtrl::GetDayRect(int date) const
{
    const int place = DayNumberOf(date) - DayNumberOf(GetFirstShownDate());
    return place >= 0 && place < daysPerWeek * weeksShown ? GetCell(place % daysPerWeek, headRows + place / daysPerWeek)
                                                          : CRect();
}

void CMonthCalCtrl::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_LISTBOX);
    DrawHead(dc);
    for (int place = 0; place < daysPerWeek * weeksShown; ++place)
        DrawDay(dc, AddDays(GetFirstShownDate(), place));
    if (HasFocus())
        DrawFocusFrame(dc, GetClientRect());
}

void CMonthCalCtrl::OnLButtonDown(UINT, CPoint point)
{
    // Only as a child window does it take the focus; otherwise a click leaves the focus where it
    // is.
    if (HasStyle(WS_CHILD))
        SetFocus();
    if (GetCell(0, 0).PtInRect(point))
        MoveByUser(AddMonths(m_date, -1), MCN_SELCHANGE);
    else if (GetCell(daysPerWeek - 1, 0).PtInRect(point))
        MoveByUser(AddMonths(m_date, 1), MCN_SELCHANGE);
    else if (const int date = DateAt(point); IsAllowed(date))
        MoveByUser(date, MCN_SELECT);
}

void CMonthCalCtrl::OnMouseMove(UINT, CPoint point)
{
    // Repaints only when the mouse has reached another day, not at each movement.
    if (std::exchange(m_hotDate, DateAt(point)) != DateAt(point))
        Invalidate();
}

// Moves beyond the range end at its limit, through SetCurSel. Enter confirms the present day
// without moving.
void CMonthCalCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    switch (key) {
    case VK_LEFT: return MoveByUser(AddDays(m_date, -1), MCN_SELCHANGE);
    case VK_RIGHT: return MoveByUser(AddDays(m_date, 1), MCN_SELCHANGE);
    case VK_UP: return MoveByUser(AddDays(m_date, -daysPerWeek), MCN_SELCHANGE);
    case VK_DOWN: return MoveByUser(AddDays(m_date, daysPerWeek), MCN_SELCHANGE);
    case VK_PRIOR: return MoveByUser(AddMonths(m_date, -1), MCN_SELCHANGE);
    case VK_NEXT: return MoveByUser(AddMonths(m_date, 1), MCN_SELCHANGE);
    case VK_RETURN: return MoveByUser(m_date, MCN_SELECT);
    default: return CControl::OnKeyDown(key, repeat, flags);
    }
}

CRect CMonthCalCtrl::GetCell(int column, int row) const
{
    const CRect area = GetClientRect().Deflated(Measure::cellPadding, Measure::cellPadding);
    // Whole pixels only: an area 240 wide gives cells of 34 and leaves 2 pixels free at the right.
    const CSize cell(area.Width() / daysPerWeek, area.Height() / (headRows + weeksShown));
    return {CPoint(area.left + column * cell.cx, area.top + row * cell.cy), cell};
}

// Goes back from the 1st to the start of its week. 1 May 2024 is a Wednesday, weekday 3 counted
// from Sunday, so the grid starts with 20240428.
int CMonthCalCtrl::GetFirstShownDate() const
{
    const int first = MakeDate(YearOf(m_date), MonthOf(m_date), 1);
    return AddDays(first, -WeekdayOf(first));
}

int CMonthCalCtrl::DateAt(CPoint point) const
{
    for (int place = 0; place < daysPerWeek * weeksShown; ++place) {
        if (const int date = AddDays(GetFirstShownDate(), place); GetDayRect(date).PtInRect(point))
            return date;
    }
    return 0;
}

void CMonthCalCtrl::MoveByUser(int date, int code)
{
    SetCurSel(date);
    // The notice carries m_date and not `date`, because SetCurSel may have limited it. It is sent
    // even if the day stayed the same.
    NMSELCHANGE notice{.date = m_date};
    Notify(code, &notice.hdr);
}

void CMonthCalCtrl::DrawHead(CDC& dc)
{
    const CRect back = GetCell(0, 0);
    const CRect forth = GetCell(daysPerWeek - 1, 0);
    // The title is centred over the whole top row, from one arrow to the other.
    dc.DrawText(Format(LoadString(IDS_MONTH_TITLE), YearOf(m_date), MonthOf(m_date)), back | forth,
                DT_CELL | DT_CENTER);
    DrawChevron(dc, back, Direction::Left, GetTheme().label);
    DrawChevron(dc, forth, Direction::Right, GetTheme().label);
    dc.SetTextColor(GetTheme().label);
    int column = 0;
    for (cstr weekday : Split(LoadString(IDS_WEEKDAYS), ','))
        dc.DrawText(weekday, GetCell(column++, 1), DT_CELL | DT_CENTER);
}

void CMonthCalCtrl::DrawDay(CDC& dc, int date)
{
    const Theme& theme = GetTheme();
    const CRect cell = GetDayRect(date).Deflated(1, 1);
    DrawFlatFace(dc, cell,
                 {.enabled = IsAllowed(date), .hot = IsHot() && date == m_hotDate, .pressed = date == m_date});
    const bool inMonth = MonthOf(date) == MonthOf(m_date) && IsAllowed(date);
    // Today keeps the accent colour even outside the month or the range; other such days are
    // faint.
    dc.SetTextColor(date == m_today ? theme.accent : inMonth ? theme.ink : theme.faint);
    dc.DrawText(std::to_string(DayOf(date)), cell, DT_CELL | DT_CENTER);
}
