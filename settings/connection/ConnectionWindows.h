#pragma once

#include "settings/connection/CommLogDlg.h"
#include "settings/connection/CommStatusDlg.h"

struct NyDNotify;

// Watches the connections for quotes and for order reports, writes their logs, and owns the windows that show them.
class CConnectionWindows : public CWnd {
public:
    // The constructor creates this hidden window, which gets the events of both connections.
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
    std::map<CString, bool> m_reportChannels;  // the channels for order reports by name; true: connected
    // The status window, and a log window for each connection. They are created again if they were destroyed together
    // with their owner.
    std::unique_ptr<CCommStatusDlg> m_status;
    std::array<std::unique_ptr<CCommLogDlg>, 2> m_logs;
};
