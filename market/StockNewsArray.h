#pragma once

#include "modules/quotes/News.h"

// The headlines of one symbol, newest first.
class CStockNewsArray {
public:
    // Loads the headlines of `days` days, the last of which is `date`. Returns false, with the array empty, when an
    // argument is empty or 0.
    bool Open(cstr symbol, int date, int days);
    void Reload();
    void Close() { *this = {}; }

    int GetCount() const { return static_cast<int>(m_headlines.size()); }
    const NewsHeadline* GetHeadline(int index) const;      // null when index is out of range
    int FindHeadline(const NewsHeadline& headline) const;  // -1: not found
    bool IsSameAs(const CStockNewsArray& other) const;

private:
    CString m_symbol;
    int m_date = 0;
    int m_days = 0;
    std::vector<NewsHeadline> m_headlines;
};
