/*
 * Holds a monitor pane's settings, moves them to and from page files, and keeps them within the
 * limits that the window and its grids count on. s_settings maps stored names to members, while
 * LoadAttr and SaveAttr add the ticker's speed, which must be converted. Validate takes out
 * columns that don't belong in a set. GetColumns and GetAvailableTriggerSources then combine
 * several settings into what is shown. What the user may see is asked on each call and not stored,
 * so a login can change it while the settings stay.
 */
#include "panes/monitor/DUZModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "services/Session.h"

namespace {

using Data = DUZModeData;

constexpr UINT IDS_FIRST_COLUMN = 42002;        // 代碼, 商品 ...
constexpr UINT IDS_FIRST_NAME_KIND = 42014;     // 中文簡稱 ...
constexpr UINT IDS_FIRST_ALERT_COLUMN = 64102;  // 警示名稱 ...

// Page files store the three speeds of the ticker as 0, 3 and 6. Numbers between them stand for the nearest speed.
constexpr int SPEED_LEVELS = 3;
constexpr int SLOWEST_LEVEL = 6;

}  // namespace

UINT MonitorColumn::GetTitleID(int column, int nameKind)
{
    // The usual name (kind 0) has its title among the other columns, and kinds 1 to 4 have a run
    // of their own: kind 3 gives 42014 + 3 - 1 = 42016. Negative columns count upwards from the
    // first alert title, so -9 gives 64102 + 9 - 1 = 64110.
    if (column == Name && nameKind > 0)
        return IDS_FIRST_NAME_KIND + nameKind - 1;
    return column >= 0 ? IDS_FIRST_COLUMN + column : IDS_FIRST_ALERT_COLUMN - column - 1;
}

CString AttrText<ColumnCodes>::Write(const ColumnCodes& codes)
{
    std::vector<CString> texts;
    for (const int code : codes)
        texts.push_back(std::to_string(code));
    return Join(texts, "|");
}

// Reads the numbers of the columns, without unknown and repeated ones.
std::optional<ColumnCodes> AttrText<ColumnCodes>::Read(cstr text)
{
    ColumnCodes codes;
    for (cstr part : Split(text, '|')) {
        // A part that is no number, lies outside -9 to 11 or came before is skipped, and the rest
        // is kept in order: "5|5|99|-2" gives 5 and -2.
        const std::optional<int> code = AttrText<int>::Read(part);
        if (code && *code >= MonitorColumn::DataTime && *code <= MonitorColumn::Market
            && std::ranges::count(codes, *code) == 0)
            codes.push_back(*code);
    }
    // The result has a value even if no number was usable, so a list without columns counts as
    // read.
    return codes;
}

// The stored names mislead in places: "Column" is the number of grids, "SelectField" the order of
// the columns and "CheckField" those that are shown. Renaming one would lose the setting in
// existing page files.
const SettingsTable<Data> Data::s_settings{
    {"ListID", &Data::m_listID},
    {"UIType", &Data::m_uiType, Optional, Range{Matches, Alerts}},
    {"Type", &Data::m_matchForm},
    {"Column", &Data::m_gridCount},
    {"LockSymbol", &Data::m_lockSymbol},
    {"FilterProd", &Data::m_filterProd},
    {"NameField", &Data::m_nameKind, Optional, Range{0, 4}},
    {"ShowTitle", &Data::m_showTitle},
    {"ShowHeader", &Data::m_showHeader},
    {"ShowUpDownSymbol", &Data::m_showUpDownSymbol},
    {"ShowSymbolIDField", &Data::m_showId},
    {"ShowSymbolnNameField", &Data::m_showName},
    {"SelectField", &Data::m_matchOrder},
    {"CheckField", &Data::m_matchColumns},
    {"AlertSelectField", &Data::m_alertOrder},
    {"AlertCheckField", &Data::m_alertColumns},
    {"SortField", &Data::m_alertRows, Optional, Range{ByTime, BySymbol}},
    {"SortColumn", &Data::m_sortField},
    {"Ascending", &Data::m_sortState, Optional, Range{Unsorted, Ascending}},
    {"FirstCol", &Data::m_firstCol},
    {"AutoCol", &Data::m_autoWidths},
    {"ColumnWidth", &Data::m_columnWidths},
    {"TriggerSource", &Data::m_triggerSources},
};

void Data::Validate()
{
    CModeData::Validate();
    // Every number but Grids becomes Ticker, so later code can test for Grids alone.
    m_matchForm = m_matchForm == Grids ? Grids : Ticker;
    m_gridCount = std::clamp(m_gridCount, 1, MAX_GRIDS);
    // Trades have no alert columns, whose numbers are negative.
    for (ColumnCodes* columns : {&m_matchOrder, &m_matchColumns})
        std::erase_if(*columns, [](int column) { return column < 0; });
    // Code and name have switches of their own, and GetColumns puts them first. Left in these
    // lists, they would appear twice.
    for (ColumnCodes* columns : {&m_matchOrder, &m_matchColumns, &m_alertOrder, &m_alertColumns})
        std::erase_if(*columns,
                      [](int column) { return column == MonitorColumn::ID || column == MonitorColumn::Name; });
    // With no source at all the pane could show no alerts, so an empty choice gets the sources of
    // a new pane.
    if (m_triggerSources.empty())
        m_triggerSources = Data().m_triggerSources;
    if (GetStockMgr() && m_listID.GetType() == ListType::User && !m_listID.GetName().empty())
        GetStockMgr()->AddSymbolList(m_listID);
}

void Data::SetDefault()
{
    CModeData::SetDefault();
    m_listID = {};
}

void Data::SetInitSymbolParam(cstr head)
{
    // Reads into a local list first, so that text which can't be read, or a list of a type not
    // accepted here, leaves m_listID as it was.
    if (CListID list; list.FromString(GetSubstringAfter(head, "|")) && AcceptsListType(list.GetType()))
        m_listID = list;
}

BOOL Data::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isLoaded = CModeData::LoadAttr(set, version);
    // Levels 0 and 1 give Fast, 2 to 4 the next speed and 5 and 6 the slowest: (4 + 1) / 3 = 1, (5
    // + 1) / 3 = 2. A missing or larger level leaves m_speed alone.
    if (const int level = set->Get<int>("MarqueeData").value_or(-1); level >= 0 && level <= SLOWEST_LEVEL)
        m_speed = CMarquee::Fast + (level + 1) / SPEED_LEVELS;
    // Settings that an older file lacks get the values that were the defaults then, not those of a new pane.
    if (!set->GetText("CheckField"))
        m_matchColumns = m_matchOrder;
    // These are all columns but code, name and Note (10). The order must be settled before the
    // next step, which may copy it.
    if (!set->GetText("AlertSelectField"))
        m_alertOrder = {2, 3, 4, 5, 6, 7, 8, 9, 11, -1, -2, -3, -4, -5, -6, -7, -8, -9};
    if (!set->GetText("AlertCheckField"))
        m_alertColumns = m_alertOrder;
    return isLoaded;
}

BOOL Data::SaveAttr(IAttrSet* set, int version) const
{
    const BOOL isSaved = CModeData::SaveAttr(set, version);
    set->Set("MarqueeData", (m_speed - CMarquee::Fast) * SPEED_LEVELS);
    return isSaved;
}

CListID* Data::GetListID(BOOL refresh)
{
    // The check may change m_listID itself. The pointer returned leads to the member, so the
    // caller sees the corrected list.
    if (refresh && GetStockMgr())
        GetStockMgr()->GetValidListID(m_listID);
    return &m_listID;
}

void Data::ResetUnpinned()
{
    CModeData::ResetUnpinned();
    if (!m_useUserList)
        m_listID = {};
}

std::vector<int> Data::GetColumns(UIType type) const
{
    std::vector<int> columns;
    if (m_showId)
        columns.push_back(MonitorColumn::ID);
    if (m_showName)
        columns.push_back(MonitorColumn::Name);
    const ColumnCodes& others = type == Alerts ? m_alertColumns : m_matchColumns;
    columns.insert(columns.end(), others.begin(), others.end());
    return columns;
}

std::vector<AlertSource> Data::GetAvailableTriggerSources() const
{
    std::vector<AlertSource> sources;
    for (const AlertSource source : {AlertSource::StrategyCenter, AlertSource::General}) {
        // A source must be both chosen and allowed. The result can be empty, for instance if only
        // the strategy service is chosen and an order router is available.
        if (IsTriggerSourceAllowed(source) && std::ranges::count(m_triggerSources, static_cast<int>(source)) > 0)
            sources.push_back(source);
    }
    return sources;
}

bool AreMatchesAllowed()
{
    return (DealMgr()->GetAccountSupportTrade() & SupportTrade::SubBrokerage) != 0;
}

// Returns whether the user may receive alerts from `source`. Sales users get none from the strategy service: its
// signals reach them through their order router.
bool IsTriggerSourceAllowed(AlertSource source)
{
    return source == AlertSource::General || (source == AlertSource::StrategyCenter && !IsOrderRouterAvailable());
}
