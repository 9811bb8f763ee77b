#pragma once

#include "panekit/framework/ModeData.h"
#include "trade/options/OptionTable.h"

// What an option table shows, and in which order. Page files contain these numbers.
enum class OptionDisplay { Both = 1, Calls, Puts, Spreads };
enum class StrikeOrder { Ascending = 1, Descending };
enum class OptionHeadings { Fields = 1, Months };
enum class OptionSortState { Natural, Ascending, Descending };
enum class GridAlign { Left = 1, Right };

// The settings of an option table. Its symbol is an option product. Members are named as in the file.
class COptionModeData : public CModeDataOf<COptionModeData, PaneMode::Option> {
public:
    static constexpr Range CYCLE_SECS{3, 180};
    static constexpr int MAX_STRIKE_GAP = 5;
    static constexpr int NO_SORT = -1;

    // Functions for the settings that apply now, which may differ from the stored ones. Spreads, for instance, always
    // show the strikes of one month in ascending order.
    bool ShowsSpreads() const { return m_showType == OptionDisplay::Spreads; }
    bool Shows(OptionSide side) const;  // true: the table shows the contracts of this side (calls or puts)
    bool ShowsArbitrage() const { return m_showArbitrage && m_showType == OptionDisplay::Both; }
    bool ShowsLowerArea() const { return m_showQuote && !ShowsSpreads(); }
    OptionListKind GetListKind() const { return ShowsSpreads() ? OptionListKind::Months : m_type; }
    bool AreStrikesAscending() const { return ShowsSpreads() || m_priceSortType == StrikeOrder::Ascending; }
    bool IsTransposed() const
    {
        return GetListKind() == OptionListKind::Strikes && m_fieldType == OptionHeadings::Months;
    }
    std::vector<int> GetFields(OptionSide side) const;  // includes the arbitrage columns for the puts
    int GetStrikeGap() const;

    // GetSortKey returns the column by which the rows are sorted. nullopt: they are in their natural order, because the
    // user has chosen no column, or because it isn't shown.
    std::optional<OptionSortKey> GetSortKey() const;
    void StepSortState(OptionSide side, int field);  // each call steps from descending to ascending to unsorted
    void ResetSort();

    // The month or strike shown. Empty if the stored one belongs to the other kind of list.
    CString GetActiveItemText() const;
    void SetActiveItem(cstr item);
    int GetScrollPosition() const;
    void SaveScrollPosition(int topRow);

    // If the stored symbol is not an option product, or not allowed for this user, replaces it by a similar one that
    // is.
    void LoadProductChoice();
    // If the stored month or strike is neither listed nor shown, replaces it by the default one. As long as nothing at
    // all is listed, keeps it.
    void LoadItemChoice(const COptionTable& table);
    // The contract for the lower area; empty if that has no place for this side. If the stored one isn't in the table,
    // replaces it by the contract at the money, or else by the first one.
    CString LoadContractChoice(const COptionTable& table, OptionSide side);

    void Validate() override;
    void SetInitSymbolParam(cstr head) override;
    BOOL GetSymbol(CString& id) const override;
    BOOL GetSyncSymbol(CString& id) const override;  // sets `id` to the underlying
    // `id`: an option product, or the underlying of one
    BOOL SetSymbol(cstr id, BOOL force = FALSE, BOOL testOnly = FALSE) override;
    void ClearSymbol() override { m_symbolID.clear(); }
    void ResetUnpinned() override;

    CString m_symbolID;
    CString m_symbolGroupInfo;  // for example "category,group,symbol"
    OptionListKind m_type = OptionListKind::Months;
    OptionDisplay m_showType = OptionDisplay::Both;
    StrikeOrder m_priceSortType = StrikeOrder::Ascending;
    OptionHeadings m_fieldType = OptionHeadings::Fields;
    SpreadKind m_spreadQuoteType = SpreadKind::BullCall;
    CString m_priceGapInfo;  // number of rows between the two legs of a spread
    bool m_showQuote = false;
    bool m_showArbitrage = false;
    bool m_cycleMode = true;
    int m_cycleSec = 5;

    std::vector<int> m_titleID = {Field::Bid,    Field::Ask,    Field::Last,
                                  Field::Change, Field::Volume, Field::TotalVolume};
    bool m_fitColumnWidth = true;
    std::vector<int> m_callGridColWidth;  // in pixels; 0: as wide as the text needs
    std::vector<int> m_putGridColWidth;
    std::vector<int> m_spreadQuoteGridColWidth;
    int m_firstCol = -1;
    GridAlign m_gridAlign = GridAlign::Left;  // the end to which the user has scrolled the columns

    CString m_activeItem;        // kind of list and chosen item: "1,2025/03W2" or "2,22000"
    CString m_scrollPosInfo;     // m_activeItem and the top row: "2,22000,7"
    bool m_call = true;          // true: the rows are sorted by a column of the calls; false: by one of the puts
    int m_sortColumn = NO_SORT;  // field by which the table is sorted
    OptionSortState m_ascending = OptionSortState::Natural;

    CString m_callProdID;  // the call and the put whose quotes are shown below the table
    CString m_putProdID;
    CRect m_separator;  // empty: the separator is in its usual place

    static const SettingsTable<COptionModeData> s_settings;
};
