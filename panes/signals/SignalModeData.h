#pragma once

#include "panes/signals/AlertCondition.h"

// The user's own limits are met by alert lists of their own.
bool IsConditionList(cstr alertKey);

// The settings of a screening pane.
class CSignalModeData : public CModeDataOf<CSignalModeData, PaneMode::Signal> {
public:
    // The numbers are stored.
    enum Type : int { Table = 1, Ticker };
    enum Column : int { Time, Symbol, Price, Change, ChangePercent, TradeVolume, TotalVolume, Message, COLUMN_COUNT };
    enum Market { ShanghaiA, ShanghaiB, ShenzhenA, ShenzhenB, HongKong, Taiwan, MARKET_COUNT };

    static bool IsOptional(int column) { return column >= Price && column <= TotalVolume; }

    struct Limits {
        bool filtersPrice = false;
        int price = 0;  // hundredths of a dollar; signals must be above
        bool filtersAverageVolume = false;
        int averageVolume = 0;  // signals must be below
    };

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;
    void ResetUnpinned() override;

    BOOL HasListID() const override { return m_symbolList; }
    CListID* GetListID(BOOL refresh = FALSE) override;
    void SetListID(const CListID& list) override { m_listID = list; }

    // Brings the lists in step with the conditions. Without any list, the first of Taiwan is shown.
    void SyncConditionAlerts();
    const AlertCondition* FindCondition(cstr alertKey) const;  // null: the list has no condition, or it is off
    CString ApplyConditionText(cstr alertKey, CString text) const;

    // Tab 0 has the signals of all lists; with more than one list, each has a tab too.
    int GetTabCount() const { return m_alertIDs.size() > 1 ? static_cast<int>(m_alertIDs.size()) + 1 : 1; }
    bool IsColumnShown(int position) const;
    int GetDefaultStartColumn() const;  // the first column that scrolls
    void ResetColumns();                // forgets widths and places, which were chosen for other columns or lists

    void FollowExchangeParts();  // call after a change of m_listed and the others

    // Which signals
    std::vector<CString> m_alertIDs;        // the alert lists that are shown
    std::vector<CString> m_alertSelectIDs;  // the alert lists that are ticked
    AlertConditions m_conditions;
    bool m_filterByExch = false;
    std::vector<int> m_exchIDs;
    bool m_listed = true;  // parts of the exchanges
    bool m_overTheCounter = true;
    bool m_hkStocks = true;
    bool m_hkDerivatives = true;
    bool m_shanghai = true;
    bool m_shenzhen = true;
    std::array<Limits, MARKET_COUNT> m_limits;
    bool m_symbolList = false;  // true: only signals of the symbols in m_listID
    CListID m_listID;

    // How they are shown
    int m_type = Table;
    int m_speed = 2;  // a CMarquee::Speed
    bool m_showTab = true;
    bool m_rotate = false;
    int m_cycleSecs = 3;
    bool m_showDB = true;  // the settings may be opened
    std::vector<int> m_columnOrder = {Time, Symbol, Price, Change, ChangePercent, TradeVolume, TotalVolume, Message};
    std::vector<int> m_shownColumns = {Price};  // which of the columns that can be hidden are shown
    std::vector<int> m_startColumns;            // one for each tab, like the widths; empty: as they come
    std::vector<std::vector<int>> m_columnWidths;

    static const SettingsTable<CSignalModeData> s_settings;
};
