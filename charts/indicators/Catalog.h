#pragma once

// All indicators: finding and making them, the lists in which they are offered, the parameters they start with.

#include "charts/indicators/Spec.h"

#include <map>

// Returns the description of an indicator; null for an unknown id.
const TASpec* FindTASpec(int id);
std::shared_ptr<CTASubBase> CreateIndicator(const CTAIndexArgument& argument, const ITAChart& owner);
std::vector<int> GetIndicatorIds();

// The data series that an indicator needs; 0: it reads the prices.
int GetTADataType(int id);

// Stored settings hold these numbers.
namespace IndicatorCategory {
enum : int { Symbol = 0, Market = 100, Derivatives = 200, Technical = 1000, Volume = 2000, Warrants = 3500 };
constexpr std::array<int, 6> IN_ORDER{Technical, Volume, Symbol, Market, Derivatives, Warrants};
}  // namespace IndicatorCategory

struct TAIndexCategoryInfo {
    int count = 0;
    CString title;
};

struct TAIndexCatalogEntry {
    int id = 0;
    UINT command = 0;  // the indicator's command in the chart's menu
    CString title;
};

// Returns the position of a category in IndicatorCategory::IN_ORDER. For an unknown category it is one past the last.
int GetIndicatorCategoryIndex(int category);
int GetIndicatorCategorySize(int index);
TAIndexCategoryInfo GetIndicatorCategoryInfo(int category);
TAIndexCatalogEntry GetIndicatorCatalogEntry(int category, int position);
std::optional<int> FindIndicatorCategory(int id);
int GetIndicatorOfCommand(UINT command);
CString GetIndicatorTitle(int id);

struct TADefaultParams {
    TAParams params{};
    CString text;
    int labelShowType = 0;
    std::array<bool, 4> showLine{};

    bool operator==(const TADefaultParams&) const = default;
};

// The default parameters of an indicator. Nothing if it has none, or if they depend on the chart's frequency.
std::optional<TADefaultParams> GetBuiltinTADefaultParams(int id);

// The parameters that the user last gave each indicator.
class CTAParamMemory {
public:
    void Remember(int id, const TADefaultParams& params) { m_params[id] = params; }

    // Returns the parameters that the user last gave the indicator, or else the built-in ones.
    std::optional<TADefaultParams> LookupTADefaultParams(int id) const;

    bool operator==(const CTAParamMemory&) const = default;

private:
    std::map<int, TADefaultParams> m_params;
};
