#pragma once

#include "platform/core/Files.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CMatchReportBarWnd;
class CNewsBarWnd;
class CNewsItem;
class CVelNewsBar;

// The bars of one main frame that show news and match reports: their commands, and how their settings are kept.
class CNewsBars : public CCmdTarget {
public:
    explicit CNewsBars(CMainFrame& frame);
    ~CNewsBars() override;

    bool Create();
    void LoadState();
    void SaveState() const;
    void LoadReportBar();  // loads the bar's settings; also needed after a login, as each user has customers of his own

    void ShowText(std::shared_ptr<const CNewsItem> item);
    bool HideText();  // hides the text of the headline; false: no text was shown

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void UpdateReportBar();

    // Messages
    void OnToggleNewsBar();
    void OnUpdateToggleNewsBar(CCmdUI* item);
    void OnNewsBarSettings();
    void OnToggleReportBar();
    void OnUpdateToggleReportBar(CCmdUI* item);
    void OnReportBarSettings();
    void OnFinanceToday();
    void OnUpdateFinanceToday(CCmdUI* item);

    CMainFrame& m_frame;
    const std::unique_ptr<CVelNewsBar> m_text;
    const std::unique_ptr<CNewsBarWnd> m_headlines;
    const std::unique_ptr<CMatchReportBarWnd> m_reports;
    // true: the user wants the bar of reports. It is shown only while he has the order router
    bool m_wantsReports = false;
    Path m_accountsFile;  // file with the accounts of the user who logged in last
};
