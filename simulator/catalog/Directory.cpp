/*
 * Answers how the listed symbols belong together: which groups they form, which symbols relate to
 * a given one, and which indices to compare it with. It also supplies the rows of the information
 * tables. Groups are filtered from the caller's list of symbols on each call, mostly through
 * IdsWhere(), so nothing is cached here and a group follows the list's order. GroupsOf() and
 * InformationRows() choose by number and return nothing for a number that they don't know.
 */
#include "simulator/catalog/Directory.h"

#include "simulator/catalog/AlertLists.h"
#include "simulator/catalog/Brokers.h"
#include "simulator/catalog/ColorClasses.h"
#include "simulator/catalog/Companies.h"

namespace {

constexpr const char* WARRANTS_CATEGORY = "G00060";
constexpr const char* FUTURES_CATEGORY = "G00070";

// Keeps the order of `symbols`. The callers' tests capture local variables by reference, which
// works because the test is run here and not stored.
template <class Test>
std::vector<CString> IdsWhere(const ListedSymbols& symbols, Test test)
{
    std::vector<CString> ids;
    for (const ListedSymbol& symbol : symbols) {
        if (test(*symbol.attr, *symbol.profile))
            ids.push_back(symbol.attr->id);
    }
    return ids;
}

SymbolGroup GroupOfType(const ListedSymbols& symbols, cstr id, cstr name, int type, std::optional<int> subType = {})
{
    return {id, name, {}, IdsWhere(symbols, [&](const BaseAttr& attr, const Profile&) {
                // Without a `subType` the symbol's own is compared with itself, so all subtypes
                // pass.
                return attr.type == type && attr.subType == subType.value_or(attr.subType);
            })};
}

SymbolGroup GroupOfExchange(const ListedSymbols& symbols, cstr id, cstr name, int exchange, std::vector<int> types)
{
    return {id, name, {}, IdsWhere(symbols, [&](const BaseAttr& attr, const Profile&) {
                return attr.exchange == exchange && std::ranges::count(types, attr.type) > 0;
            })};
}

// Shared by two directories, the sectors and the exchanges, so that both show the same emerging
// stocks.
SymbolGroup EmergingGroup(const ListedSymbols& symbols, cstr id)
{
    return GroupOfExchange(symbols, id, "興櫃", Exchange::Emerging,
                           {SymbolType::EmergingStock, SymbolType::BrokerQuoted});
}

// Adds groups such as "the warrants on 2330" to `category`, one for each symbol that has the attribute `attribute`. The
// group's members are the symbols of `type` with this underlying.
SymbolGroup RelatedGroups(const ListedSymbols& symbols, SymbolGroup category, int attribute, int type)
{
    // Members are collected by underlying in a first pass, so that the second needs no search
    // through all symbols for each group.
    std::unordered_map<std::string, std::vector<CString>> members;
    for (const ListedSymbol& symbol : symbols) {
        if (symbol.attr->type == type && !symbol.attr->spotId.empty())
            members[symbol.attr->spotId].push_back(symbol.attr->id);
    }
    for (const ListedSymbol& symbol : symbols) {
        if (const auto found = symbol.attr->extended.find(attribute); found != symbol.attr->extended.end()) {
            // Keeps only what follows the category: "G00060.W2330" becomes "W2330".
            const CString id = found->second.substr(found->second.find('.') + 1);
            // A symbol that has the attribute but no members still gets its group, which is then
            // empty, because `members[]` creates a missing entry.
            category.groups.push_back({id, symbol.attr->name, {}, members[symbol.attr->id]});
        }
    }
    return category;
}

SymbolGroup AllShares(const ListedSymbols& symbols)
{
    return GroupOfType(symbols, "G10080010", "全部股票", SymbolType::Stock, SubType::Common);
}

CString IndexIdOf(const Sector& sector)
{
    return SymbolIdOf(sector.indexCode, Exchange::Taiwan);
}

std::vector<SymbolGroup> SectorGroups(const ListedSymbols& symbols)
{
    SymbolGroup sectors{"G00020", "台股類股"};
    SymbolGroup sectorIndices{"G10010050", "類股指數"};
    // `number` must advance in step with Sectors(), because `profile.sector` is an index into that
    // list. IdsWhere() runs the lambda at once, so it sees the number of the current sector.
    for (int number = 0; const Sector& sector : Sectors()) {
        sectors.groups.push_back(
            {sector.indexCode, sector.name, {}, IdsWhere(symbols, [&](const BaseAttr& attr, const Profile& profile) {
                 return attr.type == SymbolType::Stock && profile.sector == number;
             })});
        sectorIndices.symbols.push_back(IndexIdOf(sector));
        ++number;
    }
    const SymbolGroup mainIndices{
        "G10010010", "大盤指數", {}, {MARKET_INDEX_ID, OTC_INDEX_ID, "TW50.TW", EMERGING_INDEX_ID}};
    // The index options are filtered by strike, which leaves out the entries for option products
    // and their spot symbols: these have the type of an option too, but no strike. The index
    // futures come from FuturesOn(), which also finds the spread and the near-month mirrors, since
    // they carry the same underlying.
    return {
        sectors,
        {"G00010", "台股指數", {mainIndices, sectorIndices}},
        {"G00030",
         "基金與權證",
         {GroupOfType(symbols, "G10030010", "ETF", SymbolType::Stock, SubType::Fund),
          GroupOfType(symbols, "G10030020", "認購權證", SymbolType::Stock, SubType::CallWarrant),
          GroupOfType(symbols, "G10030030", "認售權證", SymbolType::Stock, SubType::PutWarrant)}},
        {"G00040",
         "期貨與選擇權",
         {{"G10040010", "指數期貨", {}, FuturesOn(symbols, MARKET_INDEX_ID)},
          {"G10040020",
           "指數選擇權",
           {},
           IdsWhere(symbols, [](const BaseAttr& attr,
                                const Profile&) { return attr.type == SymbolType::Option && attr.strike != 0; })}}},
        {"G00050",
         "國際市場",
         {GroupOfType(symbols, "G10050010", "國際指數", SymbolType::ForeignIndex),
          GroupOfExchange(symbols, "G10050020", "港股", Exchange::HongKong, {SymbolType::ForeignStock}),
          GroupOfType(symbols, "G10050030", "外匯", SymbolType::Rate),
          GroupOfExchange(symbols, "G10050040", "陸股", Exchange::Shanghai, {SymbolType::ForeignStock}),
          GroupOfExchange(symbols, "G10050050", "美股", Exchange::UnitedStates, {SymbolType::ForeignStock})}},
        RelatedGroups(symbols, {WARRANTS_CATEGORY, "相關權證"}, ExtAttr::RelatedWarrants, SymbolType::Stock),
        RelatedGroups(symbols, {FUTURES_CATEGORY, "相關期貨"}, ExtAttr::RelatedFutures, SymbolType::Futures),
        {"G00080",
         "台股與票券",
         {AllShares(symbols), EmergingGroup(symbols, "G10080020"),
          GroupOfExchange(symbols, "G10080030", "票券", Exchange::Taiwan,
                          {SymbolType::BillRate, SymbolType::BillTrades})}},
        {"G03010",
         "香港指數與期貨",
         {GroupOfExchange(symbols, "G13010010", "香港指數", Exchange::HongKong, {SymbolType::ForeignIndex}),
          GroupOfExchange(symbols, "G13010015", "香港期貨", Exchange::HongKong, {SymbolType::Futures})}},
    };
}

// The groups of symbols by exchange. The last symbol of each is the exchange's index.
std::vector<SymbolGroup> ExchangeGroups(const ListedSymbols& symbols)
{
    const auto stocksOf = [&](cstr subExchange) {
        return IdsWhere(symbols, [&](const BaseAttr& attr, const Profile&) {
            return attr.type == SymbolType::Stock && attr.subExchange == subExchange;
        });
    };
    SymbolGroup listed{"TSE", "上市", {}, stocksOf("T")};
    SymbolGroup overTheCounter{"OTC", "上櫃", {}, stocksOf("O")};
    SymbolGroup futures = GroupOfExchange(symbols, "TF", "期貨", Exchange::TaiwanFutures, {SymbolType::Futures});
    SymbolGroup emerging = EmergingGroup(symbols, "TE");
    emerging.symbols.push_back(EMERGING_INDEX_ID);
    // This ID is not to appear among the futures, though the filter by type may have found it.
    std::erase(futures.symbols, BLOCK_TABLES_ID);
    listed.symbols.push_back(MARKET_INDEX_ID);
    overTheCounter.symbols.push_back(OTC_INDEX_ID);
    // The near-month mirror is itself a listed future, so the filter has already found it. It is
    // removed first and then added at the end, where it serves as the index of this group;
    // otherwise it would appear twice.
    std::erase(futures.symbols, NEAR_FUTURES_ID);
    futures.symbols.push_back(NEAR_FUTURES_ID);
    return {{"TW", "台灣", {listed, overTheCounter, futures, emerging}}};
}

TextTable SectorRows()
{
    TextTable rows;
    for (const Sector& sector : Sectors())
        rows.push_back({"台股", "1", "1", "類股", "1", IndexIdOf(sector), sector.name});
    // The Hong Kong sectors are fixed here, while those of Taiwan come from Sectors() and so use
    // the same index IDs as the group of sector indices.
    for (const auto& [id, name] :
         {std::pair{"HSF.HK", "金融"}, {"HSP.HK", "地產"}, {"HSU.HK", "公用"}, {"HSC.HK", "工商"}})
        rows.push_back({"港股", "3", "1", "分類", "1", id, name});
    return rows;
}

TextTable QuotingBrokerRows()
{
    TextTable rows;
    for (const auto& [code, name] : QUOTING_BROKERS)
        rows.push_back({std::to_string(code), name, fmt::format("{}自營部", name), fmt::format("02-0000{}", code)});
    return rows;
}

TextTable HongKongBrokerRows()
{
    TextTable rows;
    // Lists each broker's first and last number, padded to four digits: code 120 gives "0120" to
    // "0129".
    for (const auto& [code, name] : HONG_KONG_BROKERS)
        rows.push_back(
            {fmt::format("{:04}", code), fmt::format("{:04}", code + NUMBERS_OF_HONG_KONG_BROKER - 1), name});
    return rows;
}

// Cuts the exchange from the symbol's ID: "2330.TW" with the warrants' category and 'W' gives
// "G00060.W2330". RelatedGroups() takes the part after the dot as the group's ID, so the two must
// agree on this form.
CString GroupOfRelated(const char* category, char letter, cstr id)
{
    return fmt::format("{}.{}{}", category, letter, id.substr(0, id.find('.')));
}

constexpr struct {
    int table;
    const char *region, *kind, *code, *name;
    // Not among the rows that FigureRows() returns; UsualFigure() looks it up by code. Codes must
    // be unique across all tables, as that search ignores the table and takes the first match.
    double usual;
} figures[] = {
    {InfoTable::EconomicFigures, "台灣", "景氣", "EB0101", "景氣領先指標", 102},
    {InfoTable::EconomicFigures, "台灣", "景氣", "EB0102", "景氣對策信號分數", 29},
    {InfoTable::EconomicFigures, "台灣", "物價", "EB0201", "消費者物價年增率", 2.3},
    {InfoTable::EconomicFigures, "台灣", "就業", "EB0301", "失業率", 3.4},
    {InfoTable::EconomicFigures, "台灣", "金融", "EB0401", "M1B年增率", 3.8},
    {InfoTable::Commodities, "1", "能源", "CM0101", "西德州原油", 78},
    {InfoTable::Commodities, "1", "能源", "CM0102", "布蘭特原油", 82},
    {InfoTable::Commodities, "1", "能源", "CM0103", "天然氣", 2.6},
    {InfoTable::Commodities, "2", "貴金屬", "CM0201", "黃金", 2350},
    {InfoTable::Commodities, "2", "貴金屬", "CM0202", "白銀", 29},
    {InfoTable::ForeignFutures, "1", "指數", "FF0101", "美國大型股指數期貨", 5400},
    {InfoTable::ForeignFutures, "1", "指數", "FF0102", "美國科技股指數期貨", 19200},
    {InfoTable::ForeignFutures, "1", "指數", "FF0103", "日本股市指數期貨", 38800},
    {InfoTable::RawMaterials, "1", "金屬", "RM0101", "銅", 9200},
    {InfoTable::RawMaterials, "1", "金屬", "RM0102", "鋁", 2450},
    {InfoTable::RawMaterials, "1", "金屬", "RM0103", "鎳", 17500},
    {InfoTable::RawMaterials, "2", "農產", "RM0201", "黃豆", 1180},
    {InfoTable::RawMaterials, "2", "農產", "RM0202", "小麥", 590},
};

TextTable FigureRows(int table)
{
    TextTable rows;
    for (const auto& figure : figures)
        if (figure.table == table)
            rows.push_back({figure.region, figure.kind, figure.code, figure.name});
    return rows;
}

}  // namespace

CString WarrantGroupOf(const CString& id)
{
    return GroupOfRelated(WARRANTS_CATEGORY, 'W', id);
}

CString FuturesGroupOf(const CString& id)
{
    return GroupOfRelated(FUTURES_CATEGORY, 'F', id);
}

std::vector<CString> FuturesOn(const ListedSymbols& symbols, const CString& id)
{
    return IdsWhere(symbols, [&](const BaseAttr& attr, const Profile&) {
        // Compares with the underlying as stored, so futures on other symbols of the same product
        // don't count.
        return attr.type == SymbolType::Futures && attr.spotId == id;
    });
}

std::vector<SymbolGroup> GroupsOf(const ListedSymbols& symbols, int groupClass)
{
    switch (groupClass) {
    case GroupClass::Sectors: return SectorGroups(symbols);
    case GroupClass::Exchanges: return ExchangeGroups(symbols);
    case GroupClass::TextPages:
        return {{"HK", "港股資訊", {GroupOfType(symbols, "HKQ", "行情", SymbolType::TextPage)}}};
    case GroupClass::AlertLists:
        // An alert list is a symbol with a type of its own, so it appears here only if it is among
        // `symbols`, under the exchange that it was listed with.
        return {GroupOfExchange(symbols, "ALTW", "台股即時訊號", Exchange::Taiwan, {ALERT_LIST_TYPE}),
                GroupOfExchange(symbols, "ALHK", "港股即時訊號", Exchange::HongKong, {ALERT_LIST_TYPE}),
                GroupOfExchange(symbols, "ALSH", "陸股即時訊號", Exchange::Shanghai, {ALERT_LIST_TYPE})};
    default: return {};
    }
}

std::vector<CString> RelatedIds(const ListedSymbols& symbols, const BaseAttr& attr, int relation)
{
    // A symbol without an underlying passes this check and the next ones, and ends with an empty
    // result below.
    if (relation == Relation::Underlying && !attr.spotId.empty())
        return {UnderlyingIdOf(attr)};
    // Finds the symbol's profile by its handle, as the caller passes only the attributes. The
    // symbol must be in `symbols`, since the result of the search is used without a check.
    if (relation == Relation::SectorIndex && IsHongKongStock(attr))
        return {std::ranges::find(symbols, attr.handle, [](const ListedSymbol& symbol) {
                    return symbol.attr->handle;
                })->profile->sectorIndexId};
    // For a future the level to compare with is that of its underlying. Spreads are left out,
    // because their price is a difference between two months.
    if (relation == Relation::SameLevel && attr.type == SymbolType::Futures && attr.subType != SubType::Spread)
        return RelatedIds(symbols, attr, Relation::Underlying);
    if (relation != Relation::Contracts)
        return {};
    // Returns the contracts on this symbol, or those of the same product. For a spread these are its two legs.
    return IdsWhere(symbols, [&](const BaseAttr& other, const Profile& profile) {
        // Options of a weekly series have a product code of their own, such as "TX4", so they
        // don't mix with the monthly ones.
        const bool isOfProduct = !attr.productCode.empty() && other.productCode == attr.productCode;
        // Leaves out entries for products, which have no last trading date, mirrors, which have a
        // `readId`, and spreads.
        const bool isContract =
            other.lastTradingDate != 0 && other.readId.empty() && profile.pricing != Pricing::Spread;
        // Applies only when the request is for a spread. For "TXFC5/D5" the futures "TXFC5" and
        // "TXFD5" stay, because the spread's code contains "C5" and "D5", while "TXFE5" is
        // dropped.
        const bool isOtherMonth = attr.subType == SubType::Spread && !attr.tradeCode.Contains(other.tradeCode.Right(2));
        return isContract && !isOtherMonth && (isOfProduct || other.spotId == attr.id);
    });
}

std::vector<CString> BenchmarkIds(const BaseAttr& attr, const Profile& profile)
{
    // Comes first, because the rules below would compare the market index with itself.
    if (attr.id == MARKET_INDEX_ID)
        return {OTC_INDEX_ID};
    if (IsHongKongStock(attr))
        return {"HSI.HK", profile.sectorIndexId};
    // Relies on the order of the numbers in `Exchange`: one above TaiwanFutures has no benchmark
    // here, except for the Hong Kong stocks handled before.
    if (attr.exchange > Exchange::TaiwanFutures || attr.type == SymbolType::BillRate
        || attr.type == SymbolType::BillTrades)
        return {};
    // Only over-the-counter stocks are compared with their own index. All others that get this
    // far, the over-the-counter index included, are compared with the market index.
    std::vector<CString> ids = {attr.type == SymbolType::Stock && attr.subExchange == "O" ? OTC_INDEX_ID
                                                                                          : MARKET_INDEX_ID};
    // The check for NO_SECTOR must stay in front of the access, since `sector` is used directly as
    // an index into Sectors().
    if (attr.type == SymbolType::Stock && profile.sector != Profile::NO_SECTOR)
        ids.push_back(IndexIdOf(Sectors()[profile.sector]));
    return ids;
}

double UsualFigure(cstr code)
{
    const auto* found = std::ranges::find_if(figures, [&](const auto& figure) { return code == figure.code; });
    // An unknown code gets the usual value of the first entry, 102, so the caller always has a
    // number to work with.
    return found != std::end(figures) ? found->usual : figures[0].usual;
}

TextTable InformationRows(int table)
{
    switch (table) {
    case InfoTable::SupportAndResistanceKeys:
        return {{"SR0018", "最高值(AH)"}, {"SR0019", "近高值(NH)"}, {"SR0020", "近低值(NL)"}, {"SR0021", "最低值(AL)"}};
    case InfoTable::EmergingBrokers:
    case InfoTable::QuotingBrokers: return QuotingBrokerRows();
    case InfoTable::HongKongBrokers: return HongKongBrokerRows();
    case InfoTable::ColorClasses: return ColorClassRows();
    case InfoTable::EconomicFigures:
    case InfoTable::Commodities:
    case InfoTable::ForeignFutures:
    case InfoTable::RawMaterials: return FigureRows(table);
    // These repeat the multipliers of the products in ListContracts(), and must change together
    // with them. The weekly series have the 50 of the monthly index options.
    case InfoTable::Multipliers:
        return {{"TXF", "台指期貨", "200"}, {"MXF", "小台指期貨", "50"}, {"TXO", "台指選擇權", "50"},
                {"TX1", "台指選W1", "50"},  {"TX2", "台指選W2", "50"},   {"TX4", "台指選W4", "50"},
                {"TX5", "台指選W5", "50"},  {"MXO", "小台選擇權", "10"}};
    case InfoTable::OptionProducts:
        return {{"TF", "台灣期權", "指數類", "台指選擇權", OPTION_PRODUCT_ID},
                {"TF", "台灣期權", "指數類", "小台選擇權", MINI_OPTION_PRODUCT_ID}};
    // Pairs each option product with the futures it can be set against: the index options with
    // both sizes, the mini options only with the mini futures.
    case InfoTable::ArbitrageContracts:
        return {{OPTION_PRODUCT_ID, fmt::format("{},{}", NEAR_FUTURES_ID, NEAR_MINI_FUTURES_ID)},
                {MINI_OPTION_PRODUCT_ID, NEAR_MINI_FUTURES_ID}};
    case InfoTable::Sectors: return SectorRows();
    case InfoTable::StrategyMonths: return {{"TXO", "台指選擇權", "0", ""}};
    default: return {};
    }
}
