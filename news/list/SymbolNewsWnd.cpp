#include "news/list/SymbolNewsWnd.h"

#include "news/store/NewsCage.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/core/Calendar.h"

const MessageMap CSymbolNewsWnd::s_messages{&CNewsGrid::s_messages, {{WM_REFRESH_PANE, &CSymbolNewsWnd::OnRefresh}}};

void CSymbolNewsWnd::SetNewsSource(Source source)
{
    if (source == m_source)
        return;
    m_source = std::move(source);
    Query();
    Reset();
}

void CSymbolNewsWnd::OnNewsNotify(int event, const NyDNotify& notice)
{
    if (ReplacesNews(event) || (event == NyDEvent::StockNewsHeadline && EqualsNoCase(notice.symbol, m_source.symbol)))
        ReloadNews();
    else if (event == NyDEvent::NewsTick && m_news.InsertNews(notice.As<NewsDetail>()))
        Resync();
}

void CSymbolNewsWnd::ReloadNews()
{
    Query();
    Resync();
}

// Requests all headlines again, since some may have been lost.
void CSymbolNewsWnd::OnRefresh()
{
    if (IsWindowVisible())
        GetNewsCage().UpdateNews();
}

void CSymbolNewsWnd::Query()
{
    const auto& [symbol, lastDate, days, goesOn] = m_source;
    if (symbol.empty() || !IsValidDate(lastDate))
        m_news.QueryNews({}, 0);
    else
        m_news.QuerySymbolNews(symbol, AddDays(lastDate, 1 - days), goesOn ? INT_MAX : lastDate);
}
