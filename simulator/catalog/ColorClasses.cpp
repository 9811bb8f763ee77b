/*
 * One table of colour classes drives both the lookup of a symbol's class and the rows that list
 * the classes by number and name, so the two stay in step.
 */
#include "simulator/catalog/ColorClasses.h"

namespace {

struct ColorClass {
    int number;  // users' settings store the colour under this number: never change it
    const char* name;
    int type;
    std::optional<int> subType = {};
    const char* subExchange = nullptr;
};

constexpr ColorClass COLOR_CLASSES[] = {
    {1, "上市股票", SymbolType::Stock, SubType::Common, "T"},
    {2, "上櫃股票", SymbolType::Stock, SubType::Common, "O"},
    {3, "ETF", SymbolType::Stock, SubType::Fund},
    {4, "認購權證", SymbolType::Stock, SubType::CallWarrant},
    {5, "認售權證", SymbolType::Stock, SubType::PutWarrant},
    {6, "大盤指數", SymbolType::MarketIndex},
    {7, "類股指數", SymbolType::Index},
    {8, "期貨", SymbolType::Futures},
    {9, "選擇權", SymbolType::Option},
    {10, "國際指數", SymbolType::ForeignIndex},
    {11, "國外股票", SymbolType::ForeignStock},
    {12, "外匯", SymbolType::Rate},
};

}  // namespace

int ColorClassOf(const BaseAttr& attr)
{
    for (const ColorClass& kind : COLOR_CLASSES) {
        // An empty `subType` is replaced by the symbol's own, so it matches any, as does a null
        // `subExchange`. A fund thus gets 3 whatever its `subExchange`, while a common stock needs
        // "T" for 1 or "O" for 2.
        if (attr.type == kind.type && attr.subType == kind.subType.value_or(attr.subType)
            && (!kind.subExchange || attr.subExchange == kind.subExchange))
            return kind.number;
    }
    return 0;
}

TextTable ColorClassRows()
{
    TextTable rows;
    for (const ColorClass& kind : COLOR_CLASSES)
        rows.push_back({std::to_string(kind.number), kind.name});
    return rows;
}
