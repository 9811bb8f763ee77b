#pragma once

#include "modules/alerts/AlertItem.h"
#include "news/ticker/Marquee.h"
#include "panekit/framework/ModeData.h"

// The columns that the user can choose. Page files store their numbers.
namespace MonitorColumn {
enum : int {
    ID,
    Name,
    Time,
    Price,
    Change,
    ChangePercent,
    Volume,
    TotalVolume,
    Bid,
    Ask,
    Note,
    Market,

    // Columns that only the table of alerts has
    AlertName = -1,
    TriggerCount = -2,
    Direction = -3,
    BarVolume = -4,
    BarChange = -5,
    BarChangePercent = -6,
    Message = -7,
    Source = -8,
    DataTime = -9,
};
UINT GetTitleID(int column, int nameKind);
}  // namespace MonitorColumn

// Numbers of columns, stored as one text: "1|3|-2".
struct ColumnCodes : std::vector<int> {
    using std::vector<int>::vector;
};

template <>
struct AttrText<ColumnCodes> {
    static CString Write(const ColumnCodes& codes);
    static std::optional<ColumnCodes> Read(cstr text);
};

// The settings of a monitor pane.
class DUZModeData : public CModeDataOf<DUZModeData, PaneMode::Monitor> {
public:
    // Page files store these numbers.
    enum UIType : int { Matches, Alerts };
    enum MatchForm : int { Grids = 1, Ticker = 2 };
    enum AlertRows : int { ByTime, BySymbol };  // a row for each alert, or only for the latest one of each symbol
    enum FilterKind { FilterSymbol, FilterAlertName };
    enum SortState : int { Unsorted, Descending, Ascending };
    static constexpr int MAX_GRIDS = 5;

    void Validate() override;
    void SetDefault() override;
    void SetInitSymbolParam(cstr head) override;  // takes the symbol list from `head`, which has the form "|list"
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;

    BOOL HasListID() const override { return TRUE; }
    CListID* GetListID(BOOL refresh = FALSE) override;
    void SetListID(const CListID& list) override { m_listID = list; }
    BOOL IsSymbolLocked() const override { return m_lockSymbol; }
    void ResetUnpinned() override;

    // The columns in the order shown, code and name first.
    std::vector<int> GetColumns(UIType type) const;
    std::vector<AlertSource> GetAvailableTriggerSources() const;

    int m_uiType = Alerts;
    int m_matchForm = Grids;
    int m_speed = CMarquee::Medium;
    int m_gridCount = 1;
    CListID m_listID;
    bool m_lockSymbol = false;
    bool m_filterProd = false;  // true: only alerts for symbols in m_listID are shown

    int m_nameKind = 0;  // 0: the usual name; 1 and 2: short and full name; 3 and 4: both in English
    bool m_showTitle = true;
    bool m_showHeader = true;
    bool m_showUpDownSymbol = true;
    bool m_showId = true;
    bool m_showName = true;
    ColumnCodes m_matchOrder{2, 3, 4, 5, 6, 7, 8, 9, 11};
    ColumnCodes m_matchColumns = m_matchOrder;
    ColumnCodes m_alertOrder{2, 3, 4, 6, -1, -8, -3};
    ColumnCodes m_alertColumns = m_alertOrder;

    int m_alertRows = ByTime;
    int m_sortField = NO_SORT;  // the sorted column, as GetSortField returns it
    int m_sortState = Unsorted;
    int m_firstCol = -1;  // the first column beside the fixed ones, after the user has scrolled sideways
    bool m_autoWidths = true;
    std::vector<int> m_columnWidths;  // widths of the alerts' columns, in the order shown
    std::vector<int> m_triggerSources{0, 1};

    // What the user searches for in the alerts; not stored
    FilterKind m_filterKind = FilterSymbol;
    CString m_filterText;

    static constexpr int NO_SORT = -999;
    static const SettingsTable<DUZModeData> s_settings;
};

// True if the user may see trades: he needs an account for foreign markets.
bool AreMatchesAllowed();

// Whether the user may receive the alerts of a source at all.
bool IsTriggerSourceAllowed(AlertSource source);
