/*
 * Keeps the settings of a performance pane valid and turns them into a frequency and a pair of
 * dates. Dates are integers such as 20240531. Most fields are stored through the table s_settings,
 * while LoadAttr and SaveAttr handle the font faces themselves. The compared symbols sit in six
 * fixed positions, which Validate restores and RemoveDuplicateCompares empties without shifting.
 */
#include "panes/effect/EffectModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/Frequency.h"
#include "modules/xml/AttrSet.h"
#include "platform/core/Calendar.h"

using Data = CEffectModeData;

const SettingsTable<CEffectModeData> CEffectModeData::s_settings{
    {"LineWidth", &Data::m_lineWidth, Optional, Range{1, 5}},
    {"DrawGrid", &Data::m_drawGrid},
    {"SymbolID", &Data::m_symbolID},
    {"ShowSymbolID", &Data::m_showSymbolID},
    {"LockSymbol", &Data::m_lockSymbol},
    {"DrawTitle", &Data::m_drawTitle},
    {"HidePrice", &Data::m_hidePrice},
    {"WatchListID", &Data::m_listID},
    {"OthersID", &Data::m_othersID},
    {"Rotate", &Data::m_rotate},
    {"CycleTime", &Data::m_cycleTime, Optional, Range{3, 180}},
    {"FreqType", &Data::m_freqType, Optional, Range{0, FREQ_TYPE_COUNT - 1}},
    {"RangeMode", &Data::m_rangeMode, Optional, Range{Preset, BetweenDays}},
    {"RangeType", &Data::m_rangeType, Optional, Range{0, RANGE_TYPE_COUNT - 1}},
    {"HistDate", &Data::m_histDate},
    {"StartDate", &Data::m_startDate},
    {"EndDate", &Data::m_endDate},
};

// The names under which the page file stores the font faces. Other panes use other names.
constexpr const char* TEXT_FACE = "WordFont";
constexpr const char* DIGIT_FACE = "DigitalFont";

int GetMarketDate()
{
    return IsValidDate(NyDGetServerDate()) ? NyDGetServerDate() : CTime::GetCurrentTime().GetDate();
}

CEffectModeData::CEffectModeData()
    : m_othersID(MOST_OTHERS)
    , m_endDate(GetMarketDate())
{
    m_histDate = m_startDate = AddMonths(m_endDate, -12);
}

int CEffectModeData::GetFreqType() const
{
    // Relies on the frequency constants following FREQ_DAY in the order of m_freqType, so 1 gives
    // the weekly bars.
    return FREQ_DAY + m_freqType;
}

DateRange CEffectModeData::GetPeriod(int today) const
{
    constexpr int THIS_YEAR = 0;
    // Indexed by m_rangeType, which s_settings limits to 0 to 9. A preset added here also needs a
    // higher RANGE_TYPE_COUNT. Type 3 on 20240531 goes back six months to 20231130, since November
    // has no 31st.
    constexpr int MONTHS[RANGE_TYPE_COUNT] = {1, 2, 3, 6, THIS_YEAR, 12, 24, 36, 48, 60};

    // The two dates may be set in either order: 20240601 and 20240101 give January to June.
    if (m_rangeMode == BetweenDays)
        return {std::min(m_startDate, m_endDate), std::max(m_startDate, m_endDate)};
    if (m_rangeMode == SinceDay)
        return {m_histDate, today};
    const int months = MONTHS[m_rangeType];
    return {months == THIS_YEAR ? MakeDate(YearOf(today), 1, 1) : AddMonths(today, -months), today};
}

bool CEffectModeData::RemoveDuplicateCompares()
{
    // The main symbol counts as seen, so comparing it with itself is a duplicate too. With main
    // symbol A, the positions B, A, B become B, empty, empty.
    std::vector seen{m_symbolID};
    bool hadAny = false;
    for (CString& id : m_othersID) {
        if (!id.empty() && std::ranges::count(seen, id) > 0) {
            hadAny = true;
            // Cleared rather than erased, because erasing would move later symbols to other
            // positions and so change their colours.
            id.clear();
        }
        seen.push_back(id);
    }
    return hadAny;
}

void CEffectModeData::Validate()
{
    CSymbolModeData::Validate();
    // The settings sheet indexes all six positions, so a shorter stored list must be padded with
    // empty IDs.
    m_othersID.resize(MOST_OTHERS);
    for (int* date : {&m_histDate, &m_startDate, &m_endDate})
        if (!IsValidDate(*date))
            *date = GetMarketDate();
    if (!GetStockMgr())
        return;
    if (m_symbolID.empty())
        m_symbolID = GetStockMgr()->GetValidSymbolID(GetListID(TRUE));
    // Replaces the ID of an emerging stock, such as "2330.TE", by "2330.TW" if the stock has been listed since the page
    // was saved.
    m_symbolID = GetStockMgr()->GetSymbolListMgr().ReplaceSymbolListExchID(m_symbolID, "TE", "TW");
}

void CEffectModeData::SetInitSymbolParam(cstr head)
{
    CListID list;
    // Text is taken for a list only if it has a comma, has no bar and can be parsed.
    if (head.find('|') != CString::npos || head.find(',') == CString::npos || !list.FromString(head))
        return CSymbolModeData::SetInitSymbolParam(head);
    // The list must be set before the symbol is looked up in m_listID.
    SetListID(list);
    if (GetStockMgr())
        m_symbolID = GetStockMgr()->GetValidSymbolID(&m_listID);
}

// Loads the settings. Those that an older page file lacks get the values that were the defaults then, not those of a
// new pane.
BOOL CEffectModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL loaded = CSymbolModeData::LoadAttr(set, version);
    if (const auto face = set->GetText(TEXT_FACE))
        m_font.SetTextFace(*face);
    if (const auto face = set->GetText(DIGIT_FACE))
        m_font.SetDigitFace(*face);
    // A new pane has 5 seconds and one year instead of these 3 seconds and one month.
    if (!set->Get<int>("CycleTime"))
        m_cycleTime = 3;
    if (!set->Get<int>("RangeType"))
        m_rangeType = 0;
    if (!set->Get<int>("HistDate"))
        m_histDate = GetMarketDate();
    return loaded;
}

BOOL CEffectModeData::SaveAttr(IAttrSet* set, int version) const
{
    if (!m_font.GetTextFace().empty())
        set->SetText(TEXT_FACE, m_font.GetTextFace());
    if (!m_font.GetDigitFace().empty())
        set->SetText(DIGIT_FACE, m_font.GetDigitFace());
    return CSymbolModeData::SaveAttr(set, version);
}
