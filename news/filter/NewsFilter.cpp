#include "news/filter/NewsFilter.h"

CNewsCriteria NewsFilter::MakeCriteria() const
{
    CNewsCriteria criteria;
    if (m_filterProvider)
        criteria.providers.emplace(m_providers.begin(), m_providers.end());
    if (m_filterCat) {
        criteria.categories.emplace();
        for (cstr code : m_categories)
            criteria.categories->insert(Trimmed(code));
    }
    return criteria;
}
