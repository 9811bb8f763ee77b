#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "platform/report/ReportControl.h"
#include "settings/connection/CommLog.h"

// Shows today's log of one connection, with new entries as they are made. Modeless.
class CCommLogDlg : public CXTResizeDialog {
public:
    explicit CCommLogDlg(CommLogType type)
        : m_type(type)
    {
    }

    BOOL Create(CWnd* owner);
    void AddEntry(const CommLogEntry& entry);

protected:
    BOOL OnInitDialog() override;

private:
    void ShowEntries(const std::vector<CommLogEntry>& entries);

    const CommLogType m_type;
    CXTPReportControl m_list;
};
