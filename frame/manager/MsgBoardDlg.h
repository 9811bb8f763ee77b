#pragma once

#include "frame/manager/MsgRecords.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "platform/report/ReportControl.h"

// The message board: the system messages of the last days, newest first and grouped by age, each with its text.
// Modeless.
class CMsgBoardDlg : public CXTResizeDialog {
public:
    // `askForMessages` is called when the server has no web page with its messages.
    explicit CMsgBoardDlg(std::function<void()> askForMessages)
        : m_askForMessages(std::move(askForMessages))
    {
    }

    BOOL Create(CWnd* frame);
    void AddMsgRecords(const std::vector<MsgRecord>& records);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnShowWindow(BOOL shown);
    void OnWebPage();
    void OnOpenLink(NMHDR* notice, LRESULT* result);

    void FillList();

    const std::function<void()> m_askForMessages;
    std::vector<MsgRecord> m_records;
    CXTPReportControl m_list;
};
