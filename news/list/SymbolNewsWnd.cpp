#include "news/list/SymbolNewsWnd.h"

#include "platform/core/Calendar.h"

void CSymbolNewsWnd::SetNewsSource(Source source)
{
    if (source == m_source)
        return;
    m_source = std::move(source);
    Query();
    Reset();
}

void CSymbolNewsWnd::OnNewsNotify(int event, const NyDNotify& record)
{
    if (ReplacesNews(event) || (event == NyDEvent::StockNewsHeadline && EqualsNoCase(record.symbol, m_source.symbol)))
        ReloadNews();
    else if (event == NyDEvent::NewsTick && m_news.InsertNews(record.As<NewsDetail>()))
        Resync();
}

void CSymbolNewsWnd::ReloadNews()
{
    Query();
    Resync();
}

void CSymbolNewsWnd::Query()
{
    const auto& [symbol, lastDate, days, goesOn] = m_source;
    if (symbol.empty() || !IsValidDate(lastDate))
        m_news.QueryNews({}, 0);
    else
        m_news.QuerySymbolNews(symbol, AddDays(lastDate, 1 - days), goesOn ? INT_MAX : lastDate);
}
