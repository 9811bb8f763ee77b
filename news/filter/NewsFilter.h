#pragma once

#include "news/store/NewsArray.h"

// The providers and categories that the user has chosen. Some of them may not be available now.
struct NewsFilter {
    CNewsCriteria MakeCriteria() const;
    bool operator==(const NewsFilter&) const = default;

    bool m_filterProvider = false;
    bool m_filterCat = false;
    std::vector<CString> m_providers;
    std::vector<CString> m_categories;
};
