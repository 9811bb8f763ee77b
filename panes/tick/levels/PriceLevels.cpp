/*
 * Reads the support and resistance levels of a symbol, adds its current price as one more level
 * and returns them from the highest price to the lowest. Levels of 950 and 930 with a current
 * price of 941 give 950, 941, 930.
 */
#include "panes/tick/levels/PriceLevels.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_CURRENT_PRICE = 39286;   // 現價
constexpr UINT IDS_PREVIOUS_CLOSE = 40008;  // 昨收

// The name of a kind of support or resistance. One without a description is named by its key.
CString NameOfLevel(cstr key)
{
    const TextRow* description = CStockKey::GetInfoStringArray(InfoTable::SupportAndResistanceKeys, key);
    return description && description->size() > 1 ? (*description)[1] : key;
}

}  // namespace

std::vector<PriceLevel> ReadPriceLevels(const CStockKey& symbol)
{
    std::vector<PriceLevel> levels;
    for (const DBItem& item : symbol.GetDBItems(DBBlock::SupportAndResistance)) {
        // The texts are the key and the price. A price that cannot be read counts as 0 and is
        // dropped below.
        const int price =
            item.texts.size() > 1 ? symbol.PriceFromDouble(ParseNumber<double>(item.texts[1]).value_or(0)) : NO_VALUE;
        if (price > 0)
            levels.push_back({price, item.texts[0], NameOfLevel(item.texts[0])});
    }
    if (const int current = symbol.GetQuote().LastOrReference(); current > 0)
        levels.push_back(
            {current, {}, LoadString(symbol.GetQuote().HasTraded() ? IDS_CURRENT_PRICE : IDS_PREVIOUS_CLOSE), true});
    // The key decides between equal prices, because the sort itself does not keep their order.
    std::ranges::sort(levels, std::greater(),
                      [](const PriceLevel& level) { return std::pair(level.price, level.key); });
    return levels;
}
