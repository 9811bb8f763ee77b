/*
 * Keeps indicator sets in an XML file and copies a set's charts into a chart's settings. Load and
 * Save convert between the file and m_sets, whose order is stored as an index with each set. Names
 * are unique regardless of case, which Load enforces and callers of AddGraSet must ensure.
 */
#include "panes/kline/dialogs/KChartGraSetStore.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

namespace {

constexpr const char* FILE_NAME = "ChartStyle.xml";

Path GetUserFile()
{
    return GetConfig().GetUserDataFolder() / FILE_NAME;
}

}  // namespace

void IndicatorSet::ApplyTo(CKChartModeData& settings) const
{
    // Read first, because copying the layouts can replace the compared symbol. m_symbolID is not
    // copied at all.
    const CString comparedBefore = settings.GetCompareSymbol();
    settings.m_freq = charts.m_freq;
    for (const auto& frequency : CFrequencyUtility::ALL)
        settings.GetLayout(frequency.code) = charts.GetLayout(frequency.code);
    // Most sets store no compared symbol: the chart then keeps its own.
    if (settings.GetCompareSymbol().empty())
        settings.SetCompareSymbol(comparedBefore);
}

CKChartGraSetStore CKChartGraSetStore::Load()
{
    CXmlDoc document;
    // The built-in sets are read only if the user's file cannot be loaded. If both fail, the store
    // is empty.
    if (!document.LoadSettingsFile(GetUserFile()) && !document.LoadString(LoadRawResource(FILE_NAME)))
        return {};

    auto elements = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read)->GetChildren("Modes");
    std::ranges::stable_sort(elements, {}, [](const auto& element) { return element->template Get<int>("Index"); });
    CKChartGraSetStore store;
    for (const auto& element : elements) {
        IndicatorSet set;
        // Of sets with the same name, the one with the lowest index stays.
        if (set.charts.LoadStyle(*element, PAGE_VERSION, set.name, set.isListed) && !store.Find(set.name))
            store.m_sets.push_back(std::move(set));
    }
    return store;
}

bool CKChartGraSetStore::Save() const
{
    CXmlDoc document("Mode");
    const auto root = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    root->Set("ModeNo", static_cast<int>(m_sets.size()));
    for (int index = 0; const IndicatorSet& set : m_sets)
        set.charts.SaveStyle(*root->GetKeyedChild("Modes", "Index", index++), set.name, set.isListed);
    return document.SaveSettingsFile(GetUserFile());
}

IndicatorSet* CKChartGraSetStore::Find(cstr name)
{
    const auto found = std::ranges::find_if(m_sets, [&](const auto& set) { return EqualsNoCase(set.name, name); });
    // Points into m_sets, so adding or erasing sets can invalidate it.
    return found != m_sets.end() ? &*found : nullptr;
}

void CKChartGraSetStore::AddGraSet(cstr name, const CKChartModeData& settings)
{
    const bool isListed = std::ranges::count_if(m_sets, &IndicatorSet::isListed) < MAX_LISTED;
    m_sets.push_back({name, isListed, settings});
}
