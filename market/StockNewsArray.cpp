/*
 * Keeps the headlines of one query, together with its arguments so that Reload can repeat it. Open
 * clears the old state before it checks the new arguments, so after a refused call Reload does
 * nothing.
 */
#include "market/StockNewsArray.h"

namespace {

bool IsSameHeadline(const NewsHeadline& a, const NewsHeadline& b)
{
    // Headlines are matched by content, because a reload may shift their indexes.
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

const NewsHeadline* CStockNewsArray::GetHeadline(int index) const
{
    // The pointer is good until the next Open, Reload or Close replaces the headlines.
    return index >= 0 && index < GetCount() ? &m_headlines[index] : nullptr;
}

int CStockNewsArray::FindHeadline(const NewsHeadline& headline) const
{
    const auto found =
        std::ranges::find_if(m_headlines, [&](const NewsHeadline& held) { return IsSameHeadline(held, headline); });
    return found == m_headlines.end() ? -1 : static_cast<int>(found - m_headlines.begin());
}

bool CStockNewsArray::IsSameAs(const CStockNewsArray& other) const
{
    // Order counts: the same headlines in another order are not equal.
    return std::ranges::equal(m_headlines, other.m_headlines, IsSameHeadline);
}
