/*
 * Two dialogs in which the user sets download times, for one group or for several at once. Both
 * read clock times as hhmm numbers, turn them into a text and have CGroupSchedule::ParseTime make
 * a dated window of it. The dialog for one group refuses times outside the group's default window,
 * while the one for several replaces them group by group. Accepted values go through SetTime and
 * SetPolicy, which also store them.
 */
#include "settings/schedule/HistTimeDialogs.h"

#include "modules/common/Messages.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/DateTimeCtrl.h"
#include "settings/schedule/Scheduler.h"

namespace {

constexpr UINT IDD_TIME = 380, IDD_DEFAULT = 381;
constexpr int IDC_DESCRIPTION = 6665, IDC_ALLOWED = 6666, IDC_PRESENT = 6667;
constexpr int IDC_START = 6668, IDC_END = 6669, IDC_GROUPS = 6670;
// These three must stay consecutive: the message map of CHistDefaultDlg sends the whole range from
// IDC_DEFAULTS to IDC_NONE to OnCheck.
constexpr UINT IDC_DEFAULTS = 6671, IDC_ALL = 6672, IDC_NONE = 6673;

constexpr UINT IDS_WRONG_TIME = 37121;  // 時間設定錯誤

// Added to an hhmm number, this puts it on the next day: 06:00 becomes 3000, which compares as
// later than 2300. Such numbers are good for comparing, not for computing durations.
constexpr int NEXT_DAY = 2400;
constexpr int USUAL_START = 230000, USUAL_END = 60000;

int HhmmOf(CTime time)
{
    return time.GetHhmmss() / 100;
}

CDateTimeCtrl& Picker(const CDialog& dialog, int id)
{
    return *dialog.GetDlgItemAs<CDateTimeCtrl>(id);
}

void SetTimes(const CDialog& dialog, CTime start, CTime end)
{
    for (const auto& [id, time] : {std::pair(IDC_START, start), {IDC_END, end}}) {
        Picker(dialog, id).SetFormat("HH:mm");
        Picker(dialog, id).SetTime(time);
    }
}

int ChosenTime(const CDialog& dialog, int id)
{
    return HhmmOf(Picker(dialog, id).GetTime());
}

CString WindowText(int startHhmm, int endHhmm)
{
    const auto clock = [](int hhmm) { return fmt::format("{:02}:{:02}", hhmm / 100 % 24, hhmm % 100); };
    return clock(startHhmm) + "-" + clock(endHhmm);
}

int OnNextDayIfBefore(int hhmm, int start)
{
    return hhmm < start ? hhmm + NEXT_DAY : hhmm;
}

}  // namespace

bool IsWithinWindow(const DownloadWindow& allowed, int startHhmm, int endHhmm)
{
    // With an allowed window of 18:00-07:00, first is 1800 and last is 3100. A wish of 01:00-03:00
    // becomes 2500 to 2700 and fits; 08:00 becomes 3200 and is too late. Equal or reversed times
    // fail the last comparison.
    const int first = HhmmOf(allowed.start);
    const int last = OnNextDayIfBefore(HhmmOf(allowed.End()), first);
    const int start = OnNextDayIfBefore(startHhmm, first), end = OnNextDayIfBefore(endHhmm, first);
    return start <= last && end <= last && start < end;
}

CString FitIntoWindow(const CGroupSchedule& group, int startHhmm, int endHhmm)
{
    const int first = HhmmOf(group.defaultWindow.start);
    const int last = OnNextDayIfBefore(HhmmOf(group.defaultWindow.End()), first);
    // Start and end are judged separately, so one can be kept while the other is replaced. For
    // 18:00-07:00, a wish of 23:00-06:00 gives an end of 3000, which is before 3100 and stays;
    // 08:00 gives 3200 and yields to the group's present end.
    const int wishedEnd = OnNextDayIfBefore(endHhmm, startHhmm);
    const int start = startHhmm > first ? startHhmm : HhmmOf(group.window.start);
    const int end = wishedEnd < last && wishedEnd > start ? wishedEnd : HhmmOf(group.window.End());
    return WindowText(start, end);
}

CHistTimeDlg::CHistTimeDlg(const CSchedule::Place& place, Purpose purpose, CWnd* owner)
    : CDialog(IDD_TIME, owner)
    , m_place(place)
    , m_purpose(purpose)
{
}

BOOL CHistTimeDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    // The control's own text serves as the format, and the result overwrites it, so this works
    // once per control.
    const auto fill = [this](int id, const DownloadWindow& window) {
        SetDlgItemText(id, Format(GetDlgItemText(id), window.start.Format("%H:%M"), window.End().Format("%H:%M")));
    };
    SetDlgItemText(IDC_DESCRIPTION, m_place.exchange.name + " " + m_place.type.name + "\n" + m_place.group.name);
    fill(IDC_ALLOWED, m_place.group.defaultWindow);
    fill(IDC_PRESENT, m_place.group.window);
    SetTimes(*this, m_place.group.window.start, m_place.group.window.End());
    return TRUE;
}

void CHistTimeDlg::OnOK()
{
    CGroupSchedule& group = m_place.group;
    const int start = ChosenTime(*this, IDC_START), end = ChosenTime(*this, IDC_END);
    const auto window = group.ParseTime(WindowText(start, end));
    if (!window || !IsWithinWindow(group.defaultWindow, start, end)) {
        ShowMessageBoxById(this, IDS_WRONG_TIME);
        return;
    }
    // The policy is set before GetState is asked below, because an unscheduled group never counts
    // as Done.
    if (m_purpose == Purpose::Add)
        group.SetPolicy(true);
    group.SetTime(*window);
    // ParseTime can return today's window although today's download is complete. Moving on a day
    // keeps the plan from naming a window that is already served.
    if (group.GetState() == CGroupSchedule::Done)
        group.AdvanceToNextDay();
    CDialog::OnOK();
}

const MessageMap CHistDefaultDlg::s_messages{&CDialog::s_messages,
                                             {{Command{IDC_DEFAULTS, IDC_NONE}, &CHistDefaultDlg::OnCheck}}};

CHistDefaultDlg::CHistDefaultDlg(CScheduler& scheduler, CWnd* owner)
    : CDialog(IDD_DEFAULT, owner)
    , m_scheduler(scheduler)
    , m_places(
          scheduler.GetSchedule().AllGroups([](const CSchedule::Place& place) { return !place.exchange.name.empty(); }))
{
}

BOOL CHistDefaultDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    const int today = m_scheduler.GetSchedule().Now().GetDate();
    SetTimes(*this, CTime(today, USUAL_START), CTime(AddDays(today, 1), USUAL_END));
    auto& list = *GetDlgItemAs<CCheckListBox>(IDC_GROUPS);
    // OnCheck and OnOK use the index in m_places as the item number, so each group needs exactly
    // one line, in this order.
    for (const auto& [exchange, type, group] : m_places) {
        const int item = list.AddString(exchange.name + " " + type.name + " " + group.name);
        list.SetCheck(item, group.isScheduled ? BST_CHECKED : BST_UNCHECKED);
    }
    return TRUE;
}

void CHistDefaultDlg::OnCheck(UINT button)
{
    auto& list = *GetDlgItemAs<CCheckListBox>(IDC_GROUPS);
    for (int item = 0; item < std::ssize(m_places); ++item) {
        const bool isChosen = button == IDC_ALL || (button == IDC_DEFAULTS && m_places[item].group.isDefault);
        list.SetCheck(item, isChosen ? BST_CHECKED : BST_UNCHECKED);
    }
}

void CHistDefaultDlg::OnOK()
{
    const int start = ChosenTime(*this, IDC_START), end = ChosenTime(*this, IDC_END);
    // Refuses an end that is not after the start, but only within the same hour: an end in an earlier hour means the
    // next day.
    if (start / 100 == end / 100 && end <= start) {
        ShowMessageBoxById(this, IDS_WRONG_TIME);
        return;
    }
    const auto& list = *GetDlgItemAs<CCheckListBox>(IDC_GROUPS);
    for (int item = 0; item < std::ssize(m_places); ++item) {
        CGroupSchedule& group = m_places[item].group;
        const bool isChosen = list.GetCheck(item) == BST_CHECKED;
        // A running download is stopped for each listed group, chosen or not, before its settings
        // change. Groups that are not chosen keep their times and lose just the policy.
        m_scheduler.StopUpdater(group);
        if (const auto window = isChosen ? group.ParseTime(FitIntoWindow(group, start, end)) : std::nullopt)
            group.SetTime(*window);
        group.SetPolicy(isChosen);
    }
    CDialog::OnOK();
}
