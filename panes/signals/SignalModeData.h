#pragma once

#include "panes/signals/AlertCondition.h"

// True for an alert list that reports trades above the user's own limits.
bool IsConditionList(cstr alertKey);

// The settings of a screening pane.
class CSignalModeData : public CModeDataOf<CSignalModeData, PaneMode::Signal> {
public:
    // Page files store these numbers.
    enum Type : int { Table = 1, Ticker };
    enum Column : int { Time, Symbol, Price, Change, ChangePercent, TradeVolume, TotalVolume, Message, COLUMN_COUNT };
    enum Market { ShanghaiA, ShanghaiB, ShenzhenA, ShenzhenB, HongKong, Taiwan, MARKET_COUNT };

    static bool IsOptional(int column) { return column >= Price && column <= TotalVolume; }

    struct Limits {
        bool filtersPrice = false;
        int price = 0;  // in hundredths of a dollar; only signals above this price are shown
        bool filtersAverageVolume = false;
        int averageVolume = 0;  // only signals of symbols with a lower average volume are shown
    };

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;
    void ResetUnpinned() override;

    BOOL HasListID() const override { return m_symbolList; }
    CListID* GetListID(BOOL refresh = FALSE) override;
    void SetListID(const CListID& list) override { m_listID = list; }

    // SyncConditionAlerts adds the alert lists for which the user has switched on a limit in m_conditions, and removes
    // those whose limit is off. If no list is left, it chooses the first one of Taiwan.
    void SyncConditionAlerts();
    // The user's limit for an alert list. Null: the list has none, or the limit is switched off.
    const AlertCondition* FindCondition(cstr alertKey) const;
    CString ApplyConditionText(cstr alertKey, CString text) const;

    // Tab 0 has the signals of all lists; with more than one list, each has a tab too.
    int GetTabCount() const { return m_alertIDs.size() > 1 ? static_cast<int>(m_alertIDs.size()) + 1 : 1; }
    bool IsColumnShown(int position) const;
    int GetDefaultStartColumn() const;  // the position of the first column that can be scrolled
    void ResetColumns();  // forgets widths and scroll positions, which were set for other columns or lists

    // Sets m_exchIDs to the exchanges of which any part is chosen. Call this after a change of m_listed or another
    // part.
    void FollowExchangeParts();

    std::vector<CString> m_alertIDs;        // the alert lists whose signals are shown, in the order of their tabs
    std::vector<CString> m_alertSelectIDs;  // the alert lists that are ticked
    AlertConditions m_conditions;
    bool m_filterByExch = false;
    std::vector<int> m_exchIDs;
    bool m_listed = true;  // m_listed to m_shenzhen: whether the user has chosen this part of an exchange
    bool m_overTheCounter = true;
    bool m_hkStocks = true;
    bool m_hkDerivatives = true;
    bool m_shanghai = true;
    bool m_shenzhen = true;
    std::array<Limits, MARKET_COUNT> m_limits;
    bool m_symbolList = false;  // true: only signals of the symbols in m_listID
    CListID m_listID;

    int m_type = Table;
    int m_speed = 2;  // the speed of the ticker, a CMarquee::Speed
    bool m_showTab = true;
    bool m_rotate = false;
    int m_cycleSecs = 3;
    bool m_showDB = true;  // false: the pane's settings can't be opened
    std::vector<int> m_columnOrder = {Time, Symbol, Price, Change, ChangePercent, TradeVolume, TotalVolume, Message};
    std::vector<int> m_shownColumns = {Price};  // the columns that are shown, of those that can be hidden
    // The first scrolled column of each tab; m_columnWidths also has an entry for each.
    std::vector<int> m_startColumns;
    std::vector<std::vector<int>> m_columnWidths;

    static const SettingsTable<CSignalModeData> s_settings;
};
