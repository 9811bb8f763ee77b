#include "modules/records/CountedUnit.h"

#include "modules/records/StockAttr.h"

// Emerging and foreign stocks are written from their shares, while their trades count lots. Only hands stay hands.
int GetSharesPerCountedUnit(const CStockAttr& symbol)
{
    constexpr int CHINESE_SHARES = 1;  // sub-type of foreign stocks
    const bool isInShares =
        symbol.GetSymbolType() == SymbolType::EmergingStock
        || (symbol.GetSymbolType() == SymbolType::ForeignStock && symbol.GetSubType() != CHINESE_SHARES);
    return isInShares ? std::max(symbol.GetFieldValue(Field::SharesPerUnit), 1) : 1;
}
