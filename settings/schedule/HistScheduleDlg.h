#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "settings/schedule/Scheduler.h"

// The table of symbol groups. It draws two columns itself: the button that opens a row's menu, and the progress of a
// download.
class CPrgListCtrl : public CListCtrl {
public:
    static constexpr int SETTINGS_COLUMN = 5, PROGRESS_COLUMN = 6;

protected:
    void DrawCell(CDC& dc, int index, int column, const CRect& cell) override;
};

// "歷史資料排程": shows which data are downloaded at night, and can start a download at once. Downloads go on when the
// window is closed.
class CHistScheduleDlg : public CXTResizeDialog {
public:
    explicit CHistScheduleDlg(CScheduler& scheduler)
        : m_scheduler(scheduler)
    {
    }
    ~CHistScheduleDlg() override { m_scheduler.SetWatcher({}); }

    void Open(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnTypeChosen() { FillGroupList(); }
    void OnListClicked(NMLISTVIEW* click, LRESULT* result);
    void OnListRightClicked(NMLISTVIEW* click, LRESULT* result);
    void OnDefaultSchedule();

    void BuildTaskPanel();
    void FillGroupList();
    void RefreshRows();
    void ShowRowMenu(CPoint point);
    void Obey(UINT command, const CSchedule::Place& place);
    std::vector<CSchedule::Place> GroupsOfType() const;

    CScheduler& m_scheduler;
    CTreeCtrl m_types;
    CPrgListCtrl m_groups;
};
