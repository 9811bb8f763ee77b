#pragma once

#include "panekit/framework/ModeData.h"
#include "trade/options/OptionTable.h"

// The numbers of these choices stand in page files.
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

    // Effective settings: spreads go by the ascending strikes of a month, whatever else is stored.
    bool ShowsSpreads() const { return m_showType == OptionDisplay::Spreads; }
    bool Shows(OptionSide side) const;  // true: the side has a grid of its own
    bool ShowsArbitrage() const { return m_showArbitrage && m_showType == OptionDisplay::Both; }
    bool ShowsLowerArea() const { return m_showQuote && !ShowsSpreads(); }
    OptionListKind GetListKind() const { return ShowsSpreads() ? OptionListKind::Months : m_type; }
    bool AreStrikesAscending() const { return ShowsSpreads() || m_priceSortType == StrikeOrder::Ascending; }
    bool IsTransposed() const
    {
        return GetListKind() == OptionListKind::Strikes && m_fieldType == OptionHeadings::Months;
    }
    std::vector<int> GetFields(OptionSide side) const;  // the arbitrage columns stand with the puts
    int GetStrikeGap() const;

    // nullopt when the column is not shown, or the layout cannot be sorted.
    std::optional<OptionSortKey> GetSortKey() const;
    void StepSortState(OptionSide side, int field);  // from descending to ascending to natural
    void ResetSort();

    // The month or strike that is shown, and how far it is scrolled. A stored item of the other kind counts as none.
    CString GetActiveItemText() const;
    void SetActiveItem(cstr item);
    int GetScrollPosition() const;
    void SaveScrollPosition(int topRow);

    // Replaces a stored symbol that is no product, or that the user may not see, by one that he may see, if there is
    // any.
    void LoadProductChoice();

    void Validate() override;
    void SetInitSymbolParam(cstr head) override;
    BOOL GetSymbol(CString& id) const override;
    BOOL GetSyncSymbol(CString& id) const override;                               // answers the underlying
    BOOL SetSymbol(cstr id, BOOL force = FALSE, BOOL testOnly = FALSE) override;  // a product or its underlying
    void ClearSymbol() override { m_symbolID.clear(); }
    void ResetUnpinned() override;

    CString m_symbolID;
    CString m_symbolGroupInfo;  // "category,group,symbol"
    OptionListKind m_type = OptionListKind::Months;
    OptionDisplay m_showType = OptionDisplay::Both;
    StrikeOrder m_priceSortType = StrikeOrder::Ascending;
    OptionHeadings m_fieldType = OptionHeadings::Fields;
    SpreadKind m_spreadQuoteType = SpreadKind::BullCall;
    CString m_priceGapInfo;  // rows between the legs of a spread
    bool m_showQuote = false;
    bool m_showArbitrage = false;
    bool m_cycleMode = true;
    int m_cycleSec = 5;

    std::vector<int> m_titleID = {Field::Bid,    Field::Ask,    Field::Last,
                                  Field::Change, Field::Volume, Field::TotalVolume};
    bool m_fitColumnWidth = true;
    std::vector<int> m_callGridColWidth;  // pixels; 0: as the text needs
    std::vector<int> m_putGridColWidth;
    std::vector<int> m_spreadQuoteGridColWidth;
    int m_firstCol = -1;
    GridAlign m_gridAlign = GridAlign::Left;  // the side from which the grids were last scrolled

    CString m_activeItem;        // "1,2025/03W2", "2,22000"
    CString m_scrollPosInfo;     // m_activeItem and the column: "2,22000,7"
    bool m_call = true;          // the side that is sorted by
    int m_sortColumn = NO_SORT;  // the field that is sorted by
    OptionSortState m_ascending = OptionSortState::Natural;

    CString m_callProdID;  // the contracts of the lower area
    CString m_putProdID;
    CRect m_separator;  // empty: in the middle

    static const SettingsTable<COptionModeData> s_settings;
};
