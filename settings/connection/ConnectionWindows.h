#pragma once

#include "settings/connection/CommLogDlg.h"
#include "settings/connection/CommStatusDlg.h"

struct NyDNotify;

// Follows the lines of quotes and of order reports, writes their logs, and owns the windows that show both.
class CConnectionWindows : public CWnd {
public:
    // Makes the hidden window that hears of the lines.
    CConnectionWindows(CWnd& manager, std::function<CWnd*()> dialogOwner);
    ~CConnectionWindows() override;

    void AddCommLog(CommLogType type, cstr text);
    void OnLineStateChanged(QuoteLine line);

    void ShowStatus();
    void ShowLog(CommLogType type);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnTradeMessage(int kind);

    const std::function<CWnd*()> m_dialogOwner;
    LineRecord m_line;
    std::map<CString, bool> m_reportChannels;  // connected?
    std::unique_ptr<CCommStatusDlg> m_status;  // made anew after its owner has gone, as are the logs
    std::array<std::unique_ptr<CCommLogDlg>, 2> m_logs;
};
