#pragma once

#include "platform/windows/CmdTarget.h"

struct MsgRecord;
class CConnectionWindows;
class CHistScheduleDlg;
class CMsgBoardDlg;
class CScheduler;
class CSessionNews;
class CWnd;
class IFrameMgr;

// Menu commands for the whole session: settings, lists, messages, help. CFrameMgr itself handles those for frames,
// login and the end of the program.
class CSessionCommands : public CCmdTarget {
public:
    CSessionCommands(IFrameMgr& manager, CSessionNews& news, CConnectionWindows& connection, CScheduler& scheduler,
                     std::function<CWnd*()> getOwner);
    ~CSessionCommands() override;

    void CloseHistorySchedule();
    void AddMsgRecords(const std::vector<MsgRecord>& records);  // adds them to the message board, if that is open

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnShowPopups();
    void OnReportSettings();
    void OnNetworkSettings();
    void OnChangePassword();
    void OnEditLists(UINT command);
    void OnSystemMessages();
    void OnUserDetails();
    void OnCommunicationStatus();
    void OnCommunicationLog(UINT command);
    void OnVersionUpdate();
    void OnHistorySchedule();
    void OnStartApplication(UINT command);
    void OnHelp();
    void OnRefreshData();
    void OnUpdateChangePassword(CCmdUI* item);
    void OnUpdateNeedsLogin(CCmdUI* item);
    void OnUpdateApplication(CCmdUI* item);
    void OnUpdateReportSettings(CCmdUI* item);
    void OnUpdateShowPopups(CCmdUI* item);

    IFrameMgr& m_manager;
    CSessionNews& m_news;
    CConnectionWindows& m_connection;
    CScheduler& m_scheduler;
    const std::function<CWnd*()> m_getOwner;
    // The dialog of nightly downloads; null until the user first opens it.
    std::unique_ptr<CHistScheduleDlg> m_scheduleDlg;
    std::unique_ptr<CMsgBoardDlg> m_messageBoard;
};
