// How the market is classified, and the figures by which sectors and their members are compared.
#pragma once

#include "modules/records/StockKey.h"

// The sectors of one market, or of one part of it.
struct SectorGroup {
    CString key;  // "market,part"; "market," when the market has no parts
    CString marketName;
    CString partName;
    std::vector<CString> symbols = {};
    std::map<CString, CString, LessNoCase> names = {};  // the sectors' names by their symbols

    CString GetMarket() const { return key.Left(key.Find(',')); }
};

std::vector<SectorGroup> ReadSectorGroups(const TextTable& rows = CStockKey::GetInfoArray(InfoTable::Sectors));
// Finds the group of sectors with `key`. Without `key`, the market's first group; without `market`, the first of all.
// Null: not in the table.
const SectorGroup* FindSectorGroup(const std::vector<SectorGroup>& groups, cstr market, cstr key);

// The indices that a market's money flow is measured against; empty for a market without them.
std::vector<CString> GetReferenceIndices(cstr market, cstr subExchange);
// Returns the second index of a market that has two, such as OTC.TW beside TSE.TW; else an empty text. Shares are
// measured against the turnover of both.
CString GetComplementIndex(const CStockAttr& reference);
std::vector<CString> GetMarketSectors(const CStockAttr& reference);  // all sector indices

// Fields that the server's quotes do not have
constexpr int SHARE_GAP_FIELD = -1034;  // the share of the turnover minus its average
constexpr int WEEK_CHANGE_FIELD = 199, MONTH_CHANGE_FIELD = 200, QUARTER_CHANGE_FIELD = 201;

// Returns a change or a share in percent. `field` may also be SHARE_GAP_FIELD or a change over a longer time. Nothing
// without a record or a valid value.
std::optional<double> GetPercent(const CStockKey* symbol, int field);

// The members of a sector or another symbol. They may arrive late.
class CSectorMembers {
public:
    // `id`: the sector or symbol whose members are loaded; empty: none
    void SetOwner(cstr id, int block);
    bool OnDataNotify(int event, const NyDNotify& notice);  // true: the members have changed
    cstr GetOwnerID() const { return m_owner.GetID(); }
    const std::vector<CString>& Get() const { return m_members; }
    bool IsWaiting() const;  // true: the members have not arrived yet

private:
    bool Read();

    CStockKey m_owner;
    int m_block = 0;
    std::vector<CString> m_members;
};
