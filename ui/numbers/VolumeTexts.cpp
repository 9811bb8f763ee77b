#include "ui/numbers/VolumeTexts.h"

#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int CHINESE_SHARES = 1;  // a sub-type of foreign stocks
constexpr int ODD_SHARE_DECIMALS = 3;

struct VolumeUnit {
    double size = 1;
    UINT word = 0;
    bool isCompact = false;  // true: large volumes are shortened with K, M, B or T, as in "12.3K"
};

VolumeUnit GetVolumeUnit(const CStockAttr& symbol, double highest)
{
    // Sub-types of foreign indices whose volume is an amount of money.
    constexpr int INDICES_IN_MONEY[] = {1, 2, 101, 201};
    switch (symbol.GetSymbolType()) {
    case SymbolType::Stock: return {1, IDS_UNIT_SHEETS};
    case SymbolType::EmergingStock:
        return {1.0 * std::max(symbol.GetFieldValue(Field::SharesPerUnit), 1), IDS_UNIT_SHEETS};
    case SymbolType::Futures:
    case SymbolType::Option: return {1, IDS_UNIT_CONTRACTS};
    case SymbolType::MarketIndex:
    case SymbolType::Index:
    case SymbolType::OrderIndex:
    case SymbolType::QuantityIndex:
        return highest >= 1e4 ? VolumeUnit{1e4, IDS_UNIT_HUNDRED_MILLION} : VolumeUnit{1, IDS_UNIT_TEN_THOUSAND};
    case SymbolType::ForeignIndex:
        if (std::ranges::count(INDICES_IN_MONEY, symbol.GetSubType()) == 0)
            return {.isCompact = true};
        return highest > 1e8 ? VolumeUnit{1e8, IDS_UNIT_HUNDRED_MILLION} : VolumeUnit{1e4, IDS_UNIT_TEN_THOUSAND};
    case SymbolType::ForeignStock:
        return symbol.GetSubType() == CHINESE_SHARES ? VolumeUnit{1, IDS_UNIT_HANDS} : VolumeUnit{.isCompact = true};
    default: return {};
    }
}

}  // namespace

CString FormatSymbolVolume(const CStockAttr& symbol, double volume, double highest, int lotSize)
{
    const VolumeUnit unit = GetVolumeUnit(symbol, highest * lotSize);
    // Emerging stocks are traded by the share: single shares are shown as decimals of a lot.
    if (const double lots = volume * lotSize / unit.size; symbol.GetSymbolType() == SymbolType::EmergingStock)
        return FormatFixed(lots, std::min(CountDecimals(lots), ODD_SHARE_DECIMALS));
    if (unit.isCompact)
        return FormatNumberKMBT(volume * lotSize, false);
    return unit.size > 1 ? FormatByUnit(volume * lotSize, unit.size) : FormatFixed(volume * lotSize, 0);
}

CString FormatSymbolScaleValue(const CStockAttr& symbol, double volume, const ScaleMarks& marks)
{
    return FormatScaleValueByUnit(volume, GetVolumeUnit(symbol, marks.reach).size, marks);
}

CString GetVolumeUnitTextByValue(const CStockAttr& symbol, double highest)
{
    const UINT word = GetVolumeUnit(symbol, highest).word;
    return word != 0 ? LoadString(word) : CString();
}

CString FormatVolumeNumber(const CStockAttr& symbol, double volume, int lotSize)
{
    return GetVolumeUnit(symbol, 0).isCompact ? FormatFixed(volume * lotSize, 0)
                                              : FormatSymbolVolume(symbol, volume, 0, lotSize);
}

CString GetVolumeNumberUnit(const CStockAttr& symbol)
{
    return GetVolumeUnitTextByValue(symbol, 0);
}

CString WithUnit(cstr heading, cstr unit)
{
    return unit.empty() ? heading : CString(heading + "(" + unit + ")");
}
