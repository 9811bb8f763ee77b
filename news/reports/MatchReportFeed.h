#pragma once

#include "news/reports/MatchReportRowList.h"
#include "news/reports/ReportChoice.h"
#include "platform/windows/Wnd.h"

#include <set>

struct VELS_NOTIFY;

// A hidden window that keeps the match reports for a ReportChoice up to date while the order router is available.
class CMatchReportFeed : public CWnd {
public:
    BOOL Create(CWnd* parent, std::function<void()> onChanged);

    // changes the choice, and keeps the rows of all accounts and types that stay in it
    void Follow(ReportChoice choice);
    void Reload();

    CMatchReportRowList& GetRows() { return m_rows; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // the streams of reports to follow, each by its message ID and the account
    using Streams = std::set<std::pair<CString, CString>>;

    // Messages
    void OnDestroy();
    void OnQuoteEvent(int event);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnTradeMessage(int kind, LPARAM stream);

    Streams GetWantedStreams() const;
    void SyncTORMsgSymbols(const Streams& wanted);

    ReportChoice m_choice;
    Streams m_streams;
    CMatchReportRowList m_rows;
    std::function<void()> m_onChanged;
};
