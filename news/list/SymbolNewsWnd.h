#pragma once

#include "news/list/NewsGrid.h"

// The headlines of one symbol in a span of days. Its owner hands it the quote events.
class CSymbolNewsWnd : public CNewsGrid {
public:
    struct Source {
        CString symbol;  // empty: nothing is listed
        int lastDate = 0;
        int days = 0;         // up to and including lastDate
        bool goesOn = false;  // later news are listed, too

        bool operator==(const Source&) const = default;
    };

    explicit CSymbolNewsWnd(Look look = {})
        : CNewsGrid(m_news, look)
    {
    }

    void SetNewsSource(Source source);  // does nothing for the same source
    void OnNewsNotify(int event, const NyDNotify& notice);
    void ReloadNews();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    // A chart that waits for its bars cannot tell yet whether there is news.
    CString GetNotice() const override { return m_source.symbol.empty() ? CString() : CNewsGrid::GetNotice(); }

private:
    void OnRefresh();

    void Query();

    Source m_source;
    CVELNewsArray m_news;
};
