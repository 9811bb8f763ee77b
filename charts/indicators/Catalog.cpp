/*
 * Answers every question about an indicator from static description rows. An index into
 * IndicatorCategory::IN_ORDER is also an index into `categories`, so the two must keep the same
 * order and length. Lists and positions go through OfferedIn, which reads one category's rows,
 * while lookups by id go through SpecsById, a map over all categories and the overlays that is
 * built at first use. That map keeps pointers into the row tables, so the rows must stay in place
 * for as long as it is used.
 */
#include "charts/indicators/Catalog.h"

#include "charts/indicators/TASubBase.h"
#include "charts/indicators/rows/Rows.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/InfoLists.h"

#include <algorithm>

namespace {

constexpr UINT IDS_TECHNICAL_INDICATORS = 44100;   // 技術指標
constexpr UINT IDS_VOLUME_INDICATORS = 44121;      // 量能指標
constexpr UINT IDS_SYMBOL_INDICATORS = 44128;      // 商品指標
constexpr UINT IDS_MARKET_INDICATORS = 44190;      // 市場指標
constexpr UINT IDS_DERIVATIVE_INDICATORS = 44191;  // 期權指標
constexpr UINT IDS_WARRANT_INDICATORS = 44400;     // 權證指標

// The title and the indicators of each category, in the order of IndicatorCategory::IN_ORDER.
constexpr struct {
    UINT title;
    TARows (*rows)();
} categories[] = {
    {IDS_TECHNICAL_INDICATORS, GetTechnicalRows},   {IDS_VOLUME_INDICATORS, GetVolumeRows},
    {IDS_SYMBOL_INDICATORS, GetSymbolRows},         {IDS_MARKET_INDICATORS, GetMarketRows},
    {IDS_DERIVATIVE_INDICATORS, GetDerivativeRows}, {IDS_WARRANT_INDICATORS, GetWarrantRows},
};

// CommandOf returns the menu command for the indicator `id`. Each block of ids has a block of commands in the same
// order.
UINT CommandOf(int id)
{
    constexpr struct {
        int firstId;
        UINT firstCommand;
    } blocks[] = {
        {3501, 8871}, {2001, 8851}, {1001, 8801}, {201, 8751}, {101, 8721}, {1, 8651},
    };
    // The blocks stand in descending order, so the first match is the right one: id 1030 skips
    // 3501 and 2001, matches 1001 and gives 8801 + 29 = 8830. An id below 1 matches no block and
    // must not be passed. A block must not outgrow its commands: from 2001 there is room for 20
    // ids, since 2021 would give 8871, the command of 3501.
    const auto& block = *std::ranges::find_if(blocks, [&](const auto& b) { return id >= b.firstId; });
    return block.firstCommand + (id - block.firstId);
}

// Keeps the order of the table and leaves out hidden rows, so positions count offered indicators
// only. An index outside the categories gives an empty list.
std::vector<const TASpec*> OfferedIn(int index)
{
    std::vector<const TASpec*> offered;
    if (index >= 0 && index < std::ssize(categories))
        for (const TASpec& spec : categories[index].rows())
            if (spec.listing == TAListing::Offered)
                offered.push_back(&spec);
    return offered;
}

const std::map<int, const TASpec*>& SpecsById()
{
    static const auto specs = [] {
        std::map<int, const TASpec*> byId;
        for (const auto& category : categories)
            for (const TASpec& spec : category.rows())
                byId[spec.id] = &spec;
        // Overlays belong to no category, so they are added separately. They come last, so an
        // overlay would replace a category's row with the same id.
        for (const TASpec& spec : GetOverlayRows())
            byId[spec.id] = &spec;
        return byId;
    }();
    return specs;
}

}  // namespace

const TASpec* FindTASpec(int id)
{
    const auto found = SpecsById().find(id);
    return found != SpecsById().end() ? found->second : nullptr;
}

std::shared_ptr<CTASubBase> CreateIndicator(const CTAIndexArgument& argument, const ITAChart& owner)
{
    const TASpec* spec = FindTASpec(argument.Id);
    if (!spec)
        return nullptr;
    // A row without a maker of its own gets the general class, which works from the row alone.
    return spec->make ? spec->make(*spec, argument, owner) : std::make_shared<CTASubBase>(*spec, argument, owner);
}

std::vector<int> GetIndicatorIds()
{
    std::vector<int> ids;
    for (const auto& [id, spec] : SpecsById())
        ids.push_back(id);
    return ids;
}

int GetTADataType(int id)
{
    const TASpec* spec = FindTASpec(id);
    return spec ? spec->data.type : 0;
}

int GetIndicatorCategoryIndex(int category)
{
    return static_cast<int>(std::ranges::find(IndicatorCategory::IN_ORDER, category)
                            - IndicatorCategory::IN_ORDER.begin());
}

int GetIndicatorCategorySize(int index)
{
    return static_cast<int>(OfferedIn(index).size());
}

TAIndexCategoryInfo GetIndicatorCategoryInfo(int category)
{
    const int index = GetIndicatorCategoryIndex(category);
    // An unknown category has the index one past the end, so this check must come before
    // `categories` is read.
    if (index == std::ssize(categories))
        return {};
    return {GetIndicatorCategorySize(index), LoadString(categories[index].title)};
}

TAIndexCatalogEntry GetIndicatorCatalogEntry(int category, int position)
{
    const std::vector<const TASpec*> offered = OfferedIn(GetIndicatorCategoryIndex(category));
    // Covers an unknown category too, since its list is empty.
    if (position < 0 || position >= std::ssize(offered))
        return {};
    const TASpec& spec = *offered[position];
    return {spec.id, CommandOf(spec.id), LoadString(spec.name)};
}

std::optional<int> FindIndicatorCategory(int id)
{
    // Searches hidden rows as well, so an indicator can have a category without appearing in the
    // catalog. An overlay gives nothing.
    for (int index = 0; index < std::ssize(categories); ++index)
        if (std::ranges::count(categories[index].rows(), id, &TASpec::id) > 0)
            return IndicatorCategory::IN_ORDER[index];
    return std::nullopt;
}

int GetIndicatorOfCommand(UINT command)
{
    for (const auto& [id, spec] : SpecsById())
        if (!spec->IsOverlay() && CommandOf(id) == command)
            return id;
    return 0;
}

CString GetIndicatorTitle(int id)
{
    const TASpec* spec = FindTASpec(id);
    return spec ? LoadString(spec->name) : CString();
}

std::optional<TADefaultParams> GetBuiltinTADefaultParams(int id)
{
    const TASpec* spec = FindTASpec(id);
    if (!spec || !spec->defaults)
        return std::nullopt;
    const bool isAverage = id >= IndicatorId::FirstAverage && id <= IndicatorId::LastAverage;
    // When the row names an information table, the text comes from there and defaultText is
    // ignored.
    const CString text = spec->data.list != 0 ? GetDefaultInfoName(spec->data.list) : spec->defaultText;
    return TADefaultParams{.params = *spec->defaults, .text = text, .showLine = {isAverage, isAverage}};
}

std::optional<TADefaultParams> CTAParamMemory::LookupTADefaultParams(int id) const
{
    const auto found = m_params.find(id);
    // A remembered entry replaces the built-in one as a whole; the two are not merged.
    return found != m_params.end() ? found->second : GetBuiltinTADefaultParams(id);
}
