/*
 * Holds the settings of a news pane: which news it shows and how it divides its room. The settings
 * table names the stored values and their ranges, and the overrides extend the base class's steps
 * for checking, defaults and resetting. A page can also hand in a provider as text, which changes
 * only the filter.
 */
#include "panes/news/NewsModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/utility/TextUtil.h"
#include "news/store/NewsCage.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ALL_PROVIDERS_KEY = 43696;  // ALL
constexpr Range SIZES{0, 100000};

// Until the line is up no provider is known. A page then takes any text that is no symbol ("2330.TW"), or it would show
// the news of all providers for good.
bool IsProvider(cstr text)
{
    const CNewsCage& news = GetNewsCage();
    // Once a single provider is known, only the known ones count.
    return news.HasProvider(text) || (news.GetProviders().empty() && !text.empty() && !text.Contains("."));
}

}  // namespace

const SettingsTable<CNewsModeData> CNewsModeData::s_settings{
    {"WatchListID", &CNewsModeData::m_listID},
    {"Type", &CNewsModeData::m_type, Required, Range{List, TextAlone}},
    {"Speed", &CNewsModeData::m_speed, Required, Range{1, 3}},
    {"TopSize", &CNewsModeData::m_topSize, Required, SIZES},
    {"DownSize", &CNewsModeData::m_downSize, Required, SIZES},
    {"FilterSymbol", &CNewsModeData::m_filterSymbol, Required},
    {"FilterProvider", &CNewsModeData::m_filterProvider, Required},
    {"FilterCat", &CNewsModeData::m_filterCat, Required},
    {"arProvider", &CNewsModeData::m_providers, Required},
    {"arCat", &CNewsModeData::m_categories, Required},
    {"ShowTitle", &CNewsModeData::m_showTitle},
    {"ShowDetailWnd", &CNewsModeData::m_showDetailWnd},
};

void CNewsModeData::Validate()
{
    CModeData::Validate();
    // The pane divides by the sum of the two sizes, so 0 and 0 become 1 and 1, which is half each.
    // One zero alone is allowed.
    if (m_topSize + m_downSize == 0)
        m_topSize = m_downSize = 1;
}

void CNewsModeData::SetDefault()
{
    CModeData::SetDefault();
    m_listID = {};
}

void CNewsModeData::SetInitSymbolParam(cstr head)
{
    const CString provider = GetSubstringBefore(head, "|");
    if (provider == LoadString(IDS_ALL_PROVIDERS_KEY)) {
        // Assigns only the NewsFilter part, so type, speed and sizes stay as they are. The symbol
        // filter is no part of NewsFilter and is cleared separately.
        static_cast<NewsFilter&>(*this) = {};
        m_filterSymbol = false;
    } else if (IsProvider(provider)) {
        m_filterProvider = true;
        m_providers = {provider};
    }
}

void CNewsModeData::ResetUnpinned()
{
    CModeData::ResetUnpinned();
    if (!m_useUserList)
        m_listID = {};
}

CListID* CNewsModeData::GetListID(BOOL refresh)
{
    // Without a stock manager the list stays unchecked, and the caller still gets a pointer to
    // this object's own member.
    if (refresh && GetStockMgr())
        GetStockMgr()->GetValidListID(m_listID);
    return &m_listID;
}
