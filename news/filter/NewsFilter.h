#pragma once

#include "news/store/NewsArray.h"

// The providers and categories that a user has chosen. It may name some that are not on offer now.
struct NewsFilter {
    CNewsCriteria MakeCriteria() const;
    bool operator==(const NewsFilter&) const = default;

    bool m_filterProvider = false;
    bool m_filterCat = false;
    std::vector<CString> m_providers;
    std::vector<CString> m_categories;
};
