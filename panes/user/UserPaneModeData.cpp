/*
 * Keeps a separate filter for each web page in one string, keyed by the query of the page's
 * address. Validate gives a lone filter its key, so that GetFilterOf and SetFilterOf can find it.
 */
#include "panes/user/UserPaneModeData.h"

#include "modules/utility/TextUtil.h"

const SettingsTable<CUserPaneModeData> CUserPaneModeData::s_settings{
    {"LinkAddr", &CUserPaneModeData::m_linkAddr},        {"ShowScroll", &CUserPaneModeData::m_showScroll},
    {"WFilterParam", &CUserPaneModeData::m_filterParam}, {"ActiveItem", &CUserPaneModeData::m_activeItem},
    {"Collapse", &CUserPaneModeData::m_collapse},        {"PreClient", &CUserPaneModeData::m_preClient},
};

// Adds the query of m_linkAddr to the filter of an older page file, which has only one filter and does not say which
// query it belongs to.
void CUserPaneModeData::Validate()
{
    CModeData::Validate();
    const std::vector<CString> parts = Split(m_linkAddr, '?', EmptyParts::Skip);
    // The last test lets Validate run again without harm: for the query A=R&C=10, "a" becomes
    // "A=R&C=10?a", which already starts with its key.
    if (!m_filterParam.empty() && !m_filterParam.Contains("?<![CDATA") && parts.size() == 2
        && !m_filterParam.starts_with(parts[1] + '?'))
        m_filterParam = parts[1] + '?' + m_filterParam;
}

CString CUserPaneModeData::GetFilterOf(cstr address) const
{
    CString filter;
    for (cstr entry : Split(m_filterParam, ';')) {
        // Among entries with the same query the last one counts; without a match the result is
        // empty.
        if (GetSubstringBefore(entry, "?") == GetSubstringAfter(address, "?"))
            filter = GetSubstringAfter(entry, "?");
    }
    return filter;
}

void CUserPaneModeData::SetFilterOf(cstr address, cstr filter)
{
    if (filter.empty())
        return;
    // The '?' at the end keeps C=1 from matching C=10.
    const CString start = GetSubstringAfter(address, "?") + '?';
    std::vector<CString> entries = Split(m_filterParam, ';');
    std::erase_if(entries, [](cstr entry) { return Split(entry, '?', EmptyParts::Skip).size() != 2; });
    const auto own = std::ranges::find_if(entries, [&](cstr entry) { return entry.starts_with(start); });
    (own == entries.end() ? entries.emplace_back() : *own) = start + filter;
    m_filterParam = Join(entries, ";");
}
