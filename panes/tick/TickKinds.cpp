#include "panes/tick/TickKinds.h"

#include "modules/quotes/QuoteTypes.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockAttr.h"
#include "panes/tick/TickChildWnd.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_KIND_BASE = 39050;

// The order of the kinds in the settings sheet: newer ones stand beside similar older ones. Kinds that are not here
// follow by number.
constexpr int LEADING_KINDS[] = {1,  2,  3,  4,  21, 5,  30, 6,  31, 7,  22, 8,  9,  10, 11,
                                 12, 13, 20, 14, 15, 16, 35, 34, 33, 32, 23, 24, 25, 17};

std::map<int, TickViewType>& ViewTypes()
{
    static std::map<int, TickViewType> types;
    return types;
}

}  // namespace

void RegisterTickView(int kind, TickViewType type)
{
    ViewTypes()[kind] = type;
}

bool IsTickKindBuilt(int kind)
{
    return ViewTypes().contains(kind);
}

bool DoesTickViewSupport(int kind, const CStockAttr& symbol)
{
    if (!IsTickKindBuilt(kind))
        return false;
    const auto isSupported = ViewTypes().at(kind).isSymbolSupported;
    return !isSupported || isSupported(symbol);
}

std::unique_ptr<CTickChildWnd> MakeTickView(int kind)
{
    return IsTickKindBuilt(kind) ? ViewTypes().at(kind).make() : nullptr;
}

CString GetTickKindCaption(int kind)
{
    return LoadString(IDS_KIND_BASE + kind);
}

bool IsSpecialSubType16(int symbolType, int subType)
{
    constexpr int SUB_TYPES[] = {2, 201, 203, 204, 205};
    return symbolType == SymbolType::ForeignStock && std::ranges::count(SUB_TYPES, subType) > 0;
}

bool AreDetailsWithheld(const CStockAttr& symbol)
{
    return symbol.GetExchID() == Exchange::HongKong && IsSpecialSubType16(symbol.GetSymbolType(), symbol.GetSubType())
           && !CExchAuthUtil::IsRealTimeExchange(Exchange::HongKong);
}

std::vector<int> GetTickKindsInDefaultOrder()
{
    std::vector<int> kinds;
    for (const auto& [kind, type] : ViewTypes())
        kinds.push_back(kind);
    std::ranges::stable_sort(kinds, {}, [](int kind) { return std::ranges::find(LEADING_KINDS, kind); });
    return kinds;
}
