#pragma once

#include "modules/quotes/News.h"

// The headlines of one symbol, newest first.
class CStockNewsArray {
public:
    // The `days` up to and including `date`. False, and closed, when one of the three is missing.
    bool Open(cstr symbol, int date, int days);
    void Reload();
    void Close() { *this = {}; }

    int GetCount() const { return static_cast<int>(m_headlines.size()); }
    const NewsHeadline* GetHeadline(int index) const;      // null outside
    int FindHeadline(const NewsHeadline& headline) const;  // -1: none
    bool IsSameAs(const CStockNewsArray& other) const;

private:
    CString m_symbol;
    int m_date = 0;
    int m_days = 0;
    std::vector<NewsHeadline> m_headlines;
};
