#include "market/StockNewsArray.h"

namespace {

bool IsSameHeadline(const NewsHeadline& a, const NewsHeadline& b)
{
    return std::tie(a.provider, a.date, a.time, a.sequence, a.title)
           == std::tie(b.provider, b.date, b.time, b.sequence, b.title);
}

}  // namespace

bool CStockNewsArray::Open(cstr symbol, int date, int days)
{
    Close();
    if (symbol.empty() || date <= 0 || days <= 0)
        return false;
    m_symbol = symbol;
    m_date = date;
    m_days = days;
    Reload();
    return true;
}

void CStockNewsArray::Reload()
{
    if (!m_symbol.empty())
        m_headlines = NyDGetStockNewsHeadline(m_symbol, m_date, m_days);
}

bool CStockNewsArray::ReloadIfMine(const NyDNotify& record)
{
    if (m_symbol.empty() || !EqualsNoCase(record.symbol, m_symbol))
        return false;
    Reload();
    return true;
}

bool CStockNewsArray::IsItemOf(int index, const NyDNotify& record) const
{
    const NewsHeadline* headline = GetHeadline(index);
    const NewsDetail& news = record.As<NewsDetail>();
    return headline && headline->provider == news.provider && headline->date == news.date
           && headline->sequence == news.firstSequence;
}

const NewsHeadline* CStockNewsArray::GetHeadline(int index) const
{
    return index >= 0 && index < GetCount() ? &m_headlines[index] : nullptr;
}

CString CStockNewsArray::GetDetail(int index) const
{
    const NewsHeadline* headline = GetHeadline(index);
    return headline ? NyDGetNewsDetail(headline->provider, headline->date, headline->sequence) : CString();
}

int CStockNewsArray::FindHeadline(const NewsHeadline& headline) const
{
    const auto found =
        std::ranges::find_if(m_headlines, [&](const NewsHeadline& held) { return IsSameHeadline(held, headline); });
    return found == m_headlines.end() ? -1 : static_cast<int>(found - m_headlines.begin());
}

bool CStockNewsArray::IsSameAs(const CStockNewsArray& other) const
{
    return std::ranges::equal(m_headlines, other.m_headlines, IsSameHeadline);
}
