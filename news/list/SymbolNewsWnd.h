#pragma once

#include "news/list/NewsGrid.h"

// The headlines of one symbol in a range of days. The owner must pass the quote events to OnNewsNotify.
class CSymbolNewsWnd : public CNewsGrid {
public:
    struct Source {
        CString symbol;  // the symbol whose headlines are listed; empty: nothing is listed
        int lastDate = 0;
        int days = 0;         // how many days of news are listed; lastDate is the last of these days
        bool goesOn = false;  // true: lists news after lastDate, too

        bool operator==(const Source&) const = default;
    };

    explicit CSymbolNewsWnd(Look look = {})
        : CNewsGrid(m_news, look)
    {
    }

    void SetNewsSource(Source source);  // shows the headlines of another symbol or other days
    void OnNewsNotify(int event, const NyDNotify& notice);
    void ReloadNews();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    // GetNotice returns the text that is shown when there are no headlines. It is empty while a chart waits for its
    // bars: no symbol is set yet, and "no news" would be wrong.
    CString GetNotice() const override { return m_source.symbol.empty() ? CString() : CNewsGrid::GetNotice(); }

private:
    void OnRefresh();

    void Query();

    Source m_source;
    CVELNewsArray m_news;
};
