#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/schedule/Schedule.h"

class CScheduler;

// True if both times are within the night that `allowed` describes. A time earlier than its start belongs to the next
// day.
bool IsWithinWindow(const DownloadWindow& allowed, int startHhmm, int endHhmm);
// Returns the times that the user has entered, as a text for CGroupSchedule::ParseTime. A time that this group does not
// allow is replaced by its present one.
CString FitIntoWindow(const CGroupSchedule& group, int startHhmm, int endHhmm);

// The user sets the download time of one group, within the limits of the configuration.
class CHistTimeDlg : public CDialog {
public:
    enum class Purpose { Add, Change };

    CHistTimeDlg(const CSchedule::Place& place, Purpose purpose, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    const CSchedule::Place m_place;
    const Purpose m_purpose;
};

// CHistDefaultDlg: the user sets one download time for several groups, and chooses these.
class CHistDefaultDlg : public CDialog {
public:
    CHistDefaultDlg(CScheduler& scheduler, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnCheck(UINT button);

    CScheduler& m_scheduler;
    std::vector<CSchedule::Place> m_places;  // the groups that the dialog lists, in the same order
};
