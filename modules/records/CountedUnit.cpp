#include "modules/records/CountedUnit.h"

#include "modules/records/StockAttr.h"

// Returns the shares in a lot for emerging and foreign stocks, else 1: their volumes are shown in shares, while their
// trades count lots. Chinese shares are the exception: they are shown in lots.
int GetSharesPerCountedUnit(const CStockAttr& symbol)
{
    constexpr int CHINESE_SHARES = 1;  // a sub-type of foreign stocks
    const bool isInShares =
        symbol.GetSymbolType() == SymbolType::EmergingStock
        || (symbol.GetSymbolType() == SymbolType::ForeignStock && symbol.GetSubType() != CHINESE_SHARES);
    return isInShares ? std::max(symbol.GetFieldValue(Field::SharesPerUnit), 1) : 1;
}
