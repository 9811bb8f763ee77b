#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/schedule/Schedule.h"

class CScheduler;

// True when both times lie in the night that `allowed` describes: a time before its start belongs to the next day.
bool IsWithinWindow(const DownloadWindow& allowed, int startHhmm, int endHhmm);
// The part of the wished time that the group's usual window allows, as a text for CGroupSchedule::ParseTime.
CString FitIntoWindow(const CGroupSchedule& group, int startHhmm, int endHhmm);

// The time of one group, inside what the configuration allows.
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

// CHistDefaultDlg: a time for many groups, and the choice of those that take part.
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
    std::vector<CSchedule::Place> m_places;  // in the order of the list
};
