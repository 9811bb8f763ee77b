/*
 * Holds the settings of a signal pane and keeps those that depend on each other in step. Most
 * values go through the table s_settings, while LoadAttr and SaveAttr add those whose names are
 * put together from a market or an alert list. Validate repairs values that contradict each other.
 * SyncConditionAlerts then derives the final m_alertIDs from the user's conditions and sizes the
 * lists that have one entry for each tab. The tab count follows from m_alertIDs, so whatever is
 * indexed by tab has to be handled after it.
 */
#include "panes/signals/SignalModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/News.h"

namespace {

using Data = CSignalModeData;

constexpr UINT IDS_TAIWAN_MARK = 47343;  // 台
constexpr const char* FIRST_ALERT_LIST = "AL000001.TW";
constexpr int FIRST_OPTIONAL_POSITION = 2;

// Links a market and a type of condition to the alert list that reports it. SyncConditionAlerts
// appends lists in this order, so it also sets the order of their tabs.
constexpr struct {
    int market;
    int type;
    const char* alertKey;
} CONDITION_LISTS[] = {
    {Exchange::Taiwan, AlertCondition::Volume, "AL000134.TW"},
    {Exchange::Taiwan, AlertCondition::ShareOfDayBefore, "AL000135.TW"},
    {Exchange::HongKong, AlertCondition::Volume, "AL000057.HK"},
    {Exchange::HongKong, AlertCondition::ShareOfDayBefore, "AL000058.HK"},
    {Exchange::Shanghai, AlertCondition::Volume, "AL000064.SH"},
    {Exchange::Shanghai, AlertCondition::ShareOfDayBefore, "AL000065.SH"},
};

// Indexed by Data::Market, so the order must match that enum. The names become part of the stored
// setting names: after a change, values saved earlier are no longer found.
constexpr const char* MARKET_NAMES[Data::MARKET_COUNT] = {"ShanghaiA", "ShanghaiB", "ShenzhenA",
                                                          "ShenzhenB", "HK",        "TWC"};

// Takes the first list of the first group that isn't empty and has the mark in its name. Without a
// stock manager or such a group, the fixed key is used.
CString GetDefaultAlertKey()
{
    if (GetStockMgr()) {
        for (const SymbolGroup& group : GetStockMgr()->GetSymbolListMgr().GetGroups(GroupClass::AlertLists)) {
            if (group.name.Contains(LoadString(IDS_TAIWAN_MARK)) && !group.symbols.empty())
                return group.symbols.front();
        }
    }
    return FIRST_ALERT_LIST;
}

// Calls visit with the setting name, the market and a member pointer for each limit. Loading and
// saving both go through here, so their names can't drift apart. Market 0 gives
// "FilterByShanghaiAPrice", "FilterByShanghaiAAvgVol", "ShanghaiAPrice" and "ShanghaiAAvgVol". The
// members are bool or int, so visit must accept both.
template <class Visit>
void VisitLimits(Visit visit)
{
    for (int market = 0; market < Data::MARKET_COUNT; ++market) {
        const CString name = MARKET_NAMES[market];
        visit("FilterBy" + name + "Price", market, &Data::Limits::filtersPrice);
        visit("FilterBy" + name + "AvgVol", market, &Data::Limits::filtersAverageVolume);
        visit(name + "Price", market, &Data::Limits::price);
        visit(name + "AvgVol", market, &Data::Limits::averageVolume);
    }
}

// Tab 0 gives "ColumnWidth"; tab 1 gives, for example, "AL000001.TWColumnWidth". Widths are thus
// stored by list, not by tab number.
CString WidthName(const Data& settings, int tab)
{
    return (tab == 0 ? CString() : settings.m_alertIDs.at(tab - 1)) + "ColumnWidth";
}

// The alert list that reports this condition; empty: the market has none.
CString AlertKeyOf(const AlertCondition& condition)
{
    const auto found = std::ranges::find_if(CONDITION_LISTS, [&](const auto& list) {
        return list.market == condition.market && list.type == condition.type;
    });
    return found == std::end(CONDITION_LISTS) ? CString() : found->alertKey;
}

}  // namespace

bool IsConditionList(cstr alertKey)
{
    return std::ranges::any_of(CONDITION_LISTS, [&](const auto& list) { return alertKey == list.alertKey; });
}

const SettingsTable<Data> Data::s_settings{
    {"AlertID", &Data::m_alertIDs, Required},
    {"ExchID", &Data::m_exchIDs, Required},
    {"TSE", &Data::m_listed, Optional, WriteIfChanged},
    {"OTC", &Data::m_overTheCounter, Optional, WriteIfChanged},
    {"HKSTOCK", &Data::m_hkStocks},
    {"HKFUTOPT", &Data::m_hkDerivatives},
    {"SHSHANGHAI", &Data::m_shanghai},
    {"SHSHENZHEN", &Data::m_shenzhen},
    {"FilterByExch", &Data::m_filterByExch, Optional, WriteIfChanged},
    {"Type", &Data::m_type, Optional, Range{Table, Ticker}, WriteIfChanged},
    {"Speed", &Data::m_speed, Optional, Range{1, 3}, WriteIfChanged},
    {"AlertSelectID", &Data::m_alertSelectIDs},
    {"ShowTab", &Data::m_showTab, Optional, WriteIfChanged},
    {"Rotate", &Data::m_rotate, Optional, WriteIfChanged},
    {"CycleTime", &Data::m_cycleSecs, Optional, Range{3, 180}},
    {"SymbolList", &Data::m_symbolList, Optional, WriteIfChanged},
    {"WatchListID", &Data::m_listID},
    {"AllFieldSort", &Data::m_columnOrder},
    {"SelectField", &Data::m_shownColumns},
    {"StartColumn", &Data::m_startColumns},
    {"ShowDB", &Data::m_showDB},
    {"Condition", &Data::m_conditions},
};

void CSignalModeData::Validate()
{
    CModeData::Validate();
    // The default order is ascending, so the sorted copy equals it just when every column occurs
    // exactly once. A missing, repeated or unknown column brings back the default order together
    // with a fixed set of shown columns.
    std::vector<int> known = m_columnOrder;
    std::ranges::sort(known);
    if (known != Data().m_columnOrder) {
        m_columnOrder = Data().m_columnOrder;
        m_shownColumns = {Price, Change, ChangePercent, TradeVolume, TotalVolume};
    }

    for (AlertCondition& condition : m_conditions) {
        // Raises a volume limit to the least volume that is signalled in its market; a higher
        // limit stays.
        if (condition.type == AlertCondition::Volume && !condition.values.empty())
            condition.values[0] = std::max(condition.values[0], GetLeastSignalledVolume(condition.market));
    }

    // If an exchange is chosen but none of its parts, all its parts become chosen.
    const auto repair = [this](int exchange, std::initializer_list<bool*> parts) {
        if (std::ranges::count(m_exchIDs, exchange) == 0
            || std::ranges::any_of(parts, [](bool* part) { return *part; }))
            return;
        for (bool* part : parts)
            *part = true;
        // PassesSignalFilter looks at the parts only while this is set.
        m_filterByExch = true;
    };
    repair(Exchange::HongKong, {&m_hkStocks, &m_hkDerivatives});
    repair(Exchange::Shanghai, {&m_shanghai});
    repair(Exchange::Shenzhen, {&m_shenzhen});
    // With the filter on and no exchange listed, IsExchangeLetIn would reject every symbol, so the
    // list is rebuilt from the chosen parts.
    if (m_filterByExch && m_exchIDs.empty())
        FollowExchangeParts();
}

// Loads the settings. Those that an older file lacks get the values that were the defaults then, not those of a new
// pane.
BOOL CSignalModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isLoaded = CModeData::LoadAttr(set, version);
    // These four are true in a new pane, so a missing name has to be turned into false explicitly,
    // after the base class has loaded.
    for (const auto& [name, part] : {std::pair{"HKSTOCK", &Data::m_hkStocks},
                                     {"HKFUTOPT", &Data::m_hkDerivatives},
                                     {"SHSHANGHAI", &Data::m_shanghai},
                                     {"SHSHENZHEN", &Data::m_shenzhen}})
        this->*part = set->Get<bool>(name).value_or(false);
    if (!set->GetText("SelectField"))
        m_shownColumns = {Price, Change, ChangePercent, TradeVolume, TotalVolume};
    // Copies m_alertIDs, which must be loaded by now.
    if (!set->GetText("AlertSelectID"))
        m_alertSelectIDs = m_alertIDs;
    VisitLimits([&](cstr name, int market, auto member) {
        auto& value = m_limits[market].*member;
        // decltype(value) is a reference type, hence the removal before it is used as the type to
        // read. A missing name gives false or 0, which leaves that limit off.
        value = set->Get<std::remove_reference_t<decltype(value)>>(name).value_or(0);
    });
    m_columnWidths.clear();
    // Both the tab count and the names depend on m_alertIDs. A tab without stored widths still
    // gets an empty entry, so that the index remains the tab number: two lists give three entries.
    for (int tab = 0; tab < GetTabCount(); ++tab)
        m_columnWidths.push_back(set->Get<std::vector<int>>(WidthName(*this, tab)).value_or(std::vector<int>()));
    return isLoaded;
}

BOOL CSignalModeData::SaveAttr(IAttrSet* set, int version) const
{
    const BOOL isSaved = CModeData::SaveAttr(set, version);
    VisitLimits([&](cstr name, int market, auto member) { set->Set(name, m_limits[market].*member); });
    // There may be fewer widths than tabs: a new pane has one tab and no widths until
    // SyncConditionAlerts has run.
    for (int tab = 0; tab < std::min<int>(GetTabCount(), m_columnWidths.size()); ++tab)
        set->Set(WidthName(*this, tab), m_columnWidths[tab]);
    return isSaved;
}

void CSignalModeData::ResetUnpinned()
{
    CModeData::ResetUnpinned();
    if (!m_useUserList)
        m_listID = {};
}

CListID* CSignalModeData::GetListID(BOOL refresh)
{
    if (refresh && GetStockMgr())
        GetStockMgr()->GetValidListID(m_listID);
    return &m_listID;
}

// Removes all condition lists first and then appends those whose limit is on, so repeated calls
// add no duplicates. With the Taiwan volume limit on, {"AL000134.TW", "AL000001.TW"} becomes
// {"AL000001.TW", "AL000134.TW"}.
void CSignalModeData::SyncConditionAlerts()
{
    std::erase_if(m_alertIDs, [](cstr key) { return key.empty() || IsConditionList(key); });
    for (const auto& list : CONDITION_LISTS) {
        if (FindCondition(list.alertKey))
            m_alertIDs.push_back(list.alertKey);
    }
    if (m_alertIDs.empty())
        m_alertIDs = m_alertSelectIDs = {GetDefaultAlertKey()};
    // The pane reads these lists with at(), so they need an entry for each tab. If just the keys
    // change and the count stays, the old entries remain; the pane then calls ResetColumns itself.
    if (std::ssize(m_columnWidths) != GetTabCount())
        m_columnWidths.assign(GetTabCount(), {});
    if (std::ssize(m_startColumns) != GetTabCount())
        m_startColumns.assign(GetTabCount(), GetDefaultStartColumn());
}

// The result points into m_conditions and must not be kept beyond a change to it.
const AlertCondition* CSignalModeData::FindCondition(cstr alertKey) const
{
    const auto found = std::ranges::find_if(m_conditions, [&](const AlertCondition& condition) {
        return condition.isEnabled && !condition.values.empty() && AlertKeyOf(condition) == alertKey;
    });
    return found == m_conditions.end() ? nullptr : &*found;
}

CString CSignalModeData::ApplyConditionText(cstr alertKey, CString text) const
{
    const AlertCondition* condition = FindCondition(alertKey);
    // With the values 500 and 3, "%1" becomes "500" and "%2" becomes "3". Without an active
    // condition the text comes back unchanged.
    for (int number = 0; condition && number < std::ssize(condition->values); ++number)
        text.Replace("%" + std::to_string(number + 1), std::to_string(condition->values[number]));
    return text;
}

bool CSignalModeData::IsColumnShown(int position) const
{
    if (position < 0 || position >= COLUMN_COUNT)
        return false;
    // m_shownColumns holds column numbers, not positions, so the position is translated first.
    const int column = m_columnOrder[position];
    return !IsOptional(column) || std::ranges::count(m_shownColumns, column) > 0;
}

// With the default order and just ChangePercent shown, positions 2 and 3 are skipped and the
// result is 4. If nothing from position 2 on is shown, it falls back to 2.
int CSignalModeData::GetDefaultStartColumn() const
{
    int position = FIRST_OPTIONAL_POSITION;
    while (position < COLUMN_COUNT && !IsColumnShown(position))
        ++position;
    return position < COLUMN_COUNT ? position : FIRST_OPTIONAL_POSITION;
}

void CSignalModeData::ResetColumns()
{
    m_columnWidths.assign(GetTabCount(), {});
    m_startColumns.assign(GetTabCount(), GetDefaultStartColumn());
}

void CSignalModeData::FollowExchangeParts()
{
    m_exchIDs.clear();
    for (const auto& [exchange, isIn] : {std::pair<int, bool>{Exchange::Taiwan, m_listed || m_overTheCounter},
                                         {Exchange::HongKong, m_hkStocks || m_hkDerivatives},
                                         {Exchange::Shanghai, m_shanghai},
                                         {Exchange::Shenzhen, m_shenzhen}}) {
        if (isIn)
            m_exchIDs.push_back(exchange);
    }
}
