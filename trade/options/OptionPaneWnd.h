#pragma once

#include "panekit/framework/PaneWnd.h"
#include "panekit/framework/SymbolMenu.h"
#include "platform/controls/ScrollBar.h"
#include "platform/windows/Seen.h"
#include "trade/options/ChoiceBox.h"
#include "trade/options/ContractQuotePaneWnd.h"
#include "trade/options/OptCallPutContractWnd.h"
#include "trade/options/OptGrid.h"
#include "trade/options/OptionCells.h"
#include "trade/options/OptionLayout.h"
#include "trade/options/QuoteStripWnd.h"
#include "trade/options/StrikeColumnWnd.h"
#include "ui/widgets/Buttons.h"

struct VELS_NOTIFY;

// The option table: the calls and puts of one month or strike, or the vertical spreads between them.
// The settings say what is shown: every choice of the user changes them, and the window follows.
class COptionPaneWnd : public CPaneWnd, private IOptGridSource {
public:
    // Children
    static constexpr UINT ID_CALL_GRID = 10, ID_PUT_GRID = 11, ID_SPREAD_GRID = 12;
    static constexpr UINT ID_STRIKES = 13, ID_SPOT_QUOTE = 14, ID_RELATED_QUOTE = 15;
    static constexpr UINT ID_CYCLE = 1101;
    static constexpr UINT ID_CALLS_RIGHT = 1102, ID_PUTS_RIGHT = 1103, ID_CALLS_LEFT = 1104, ID_PUTS_LEFT = 1105;
    static constexpr UINT ID_OF_CALLS = 1106, ID_OF_PUTS = 1107, ID_BULL = 1108, ID_BEAR = 1109;
    static constexpr UINT ID_CALL_QUOTE = 9140, ID_PUT_QUOTE = 9141, ID_CONTRACTS = 9142, ID_SCROLL_BAR = 9165;
    static constexpr UINT ID_LIST = 26139, ID_SIDE = 26140, ID_PRODUCT = 26142, ID_FUTURES = 26143, ID_GAP = 26144;

    // Commands
    static constexpr UINT ID_TO_SPREADSHEET = 8034, ID_OPTION_SETTINGS = 7107;
    static constexpr UINT ID_BY_MONTH = 9151, ID_BY_STRIKE = 9152;
    static constexpr UINT ID_SHOW_BOTH = 9153, ID_SHOW_SPREADS = 9156, ID_FIT_COLUMNS = 9157;

    static constexpr UINT_PTR PAGE_TIMER = 9160;

    ~COptionPaneWnd() override;

    COptionModeData& Settings() const { return GetSettings<COptionModeData>(); }
    const COptionTable& GetTable() const { return m_table; }
    int GetTopRow() const { return m_topRow; }

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override { SetInView(active); }
    void OnViewVisible(BOOL shown) override { SetInView(shown); }
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    BOOL GetSymbol(CString& id) const override;  // the chosen contract, or else the product
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    // Null while all rows are in view: a picture then shows them, together with the quotes around the table.
    std::unique_ptr<PrintedTable> PreparePrint() override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void PaintContent(CDC* dc) override;
    BOOL OnSymbolSync(cstr symbol) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Whether the row at the money is still to be centred. That happens as soon as the underlying has a price, and
    // after each change of size, but not once the user has scrolled.
    enum class Centring { Wanted, Done, Off };

    class CRowScrollBar : public CScrollBar {
        COLORREF GetGroundColor(CDC& dc) override;
    };
    class CShiftArrowButton : public CXTButton {
        void DrawItem(DRAWITEMSTRUCT* item) override;
    };

    // CellMeaning: the contract and field of a cell in the call or the put grid.
    struct CellMeaning {
        int row;
        OptionSide side;
        int field;
    };

    struct PricedCell {
        const COptGrid* grid = nullptr;
        int item = 0, column = 0;
        bool operator==(const PricedCell&) const = default;
    };

    // Implements IOptGridSource
    int GetTotalRows() const override;
    CString GetItemKey(const COptGrid& grid, int item) const override;
    QuoteCell MakeGridCell(const COptGrid& grid, int item, int column) const override;
    bool IsInTheMoney(const COptGrid& grid, int item) const override;
    bool PassCellToOrder(const COptGrid& grid, int item, int column, OrderClick click) override;

    // Messages
    void OnSize();
    void OnTimer(UINT_PTR id);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnRefreshRequest();

    // Each of these functions shows changed settings in the window, and then calls the next one.
    void ReloadSeries();
    void ApplyListSelection();
    void ShowRows();
    void RecalcLayout();
    void ScrollTo(int topRow);
    void TurnTo(int topRow);  // scrolls there, and stores the place

    // Functions for the change to another product.
    void ShowProduct();  // opens another product, at its first regular month
    void FillProductCombos();
    void SetupGridColumns();
    void ShowLowerContracts();
    void CentreAtTheMoney();
    void StartRotation();
    void SetInView(bool isInView);

    // Functions that are called when quotes have changed.
    void RedrawRow(int row);
    void RedrawAllRows();
    void ShowOwnQuotes();
    int GetShownDaysToExpiry() const;

    // Places and painting: OptionPaneLayout.cpp
    void CreateChildren();
    void ApplyLook();
    OptionMeasures GetMeasures() const;
    int CalcStrikeColumnWidth() const;
    int CalcLowerHeight(int width) const;
    void PlaceChildren();
    void LayoutTitle();
    void LayoutBand();
    void FitColumns();
    void ShowStrikeColumn();
    CRect GetSpreadGroupRect(int firstColumn) const;

    // Mouse, keys and lists: OptionPaneInput.cpp
    void OnKeyDown(UINT key);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnVScroll(UINT code, UINT position);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp();
    void OnHeaderClick(UINT gridId, GridNotify* notice);
    void OnColumnSized(GridNotify* notice);
    void OnCellClicked(UINT gridId, GridNotify* notice);
    void OnCellDoubleClicked(UINT gridId, GridNotify* notice);
    void OnStrikeClicked(CStrikeColumnWnd::Notice* notice);
    void OnMarkerDoubleClicked(CStrikeColumnWnd::Notice* notice);
    void OnNameClicked(UINT stripId);
    void OnNameDoubleClicked(UINT stripId);
    void OnListSelect();
    void OnListClosed();
    void OnSideSelect();
    void OnProductSelect();
    void OnArbContractSelect();
    void OnStrikeGapSelect();
    void OnSpreadKind(UINT button);
    void OnShiftArrow(UINT button);
    void OnToggleRotation();
    void ScrollByUser(int topRow);
    void SelectContracts(OptionPair pair, std::optional<OptionSide> side);

    // Menus: OptionPaneCommands.cpp
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnUpdateCommand(CCmdUI* item);
    void OnRowKind(UINT command);
    void OnShowType(UINT command);
    void OnFitColumns();
    void OnToSpreadsheet();
    void OnOptionSettings() { EditSettings(0, DefaultButtons::Hidden); }
    void OnAddToList() { AddSymbolsToList(*this, std::exchange(m_menuSymbol, {})); }
    void OnSetAlert() { SetUpAlert(*this, m_menuSymbol); }
    CString FindSymbolAt(CPoint screenPoint) const;
    void ChangeSettings(const std::function<void(COptionModeData&)>& change);

    std::array<COptGrid*, 3> GetGrids() { return {&m_gridCall, &m_gridPut, &m_gridSpread}; }
    COptGrid& GetGrid(UINT id) { return *GetGrids().at(id - ID_CALL_GRID); }
    CQuoteStripWnd& GetStrip(UINT id) { return id == ID_SPOT_QUOTE ? m_spotQuote : m_relatedQuote; }
    OptionSide GetSide(const COptGrid& grid) const { return &grid == &m_gridPut ? OptionSide::Put : OptionSide::Call; }
    CellMeaning GetMeaning(const COptGrid& grid, int item, int column) const;
    SpreadQuoteRow GetSpread(int item) const;
    // The price that the table itself has calculated for a cell, and which an order may use.
    Points GetOwnPrice(const PricedCell& cell) const;
    std::vector<int>& GetStoredWidths(const COptGrid& grid) const;

    COptionTable m_table;
    std::vector<int> m_fields;  // fields to show, including the arbitrage columns
    OptionLayout m_layout;
    CRect m_preMarketLabel;
    CRect m_gapLabel;
    int m_topRow = 0;
    // The row to which the table was scrolled. m_topRow lies above it while the table is high enough to show more rows,
    // as it is behind the trade desk.
    int m_chosenTopRow = 0;
    int m_daysLeft = 0;
    Centring m_centring = Centring::Wanted;
    bool m_isInView = true;
    // true: contracts were listed or removed while the table was hidden, so it must be loaded again
    bool m_isStale = false;
    bool m_isPreMarket = false;
    PricedCell m_pointed;  // the cell under the mouse
    CSeen<Points> m_pointedPrice;
    CString m_menuSymbol;                    // symbol for which the context menu was opened last
    CString m_chosen;                        // symbol of the chosen contract
    std::optional<OptionSide> m_chosenSide;  // side of the chosen contract; kept when the user chooses a strike
    CBrush m_ground;

    COptGrid m_gridCall{*this};
    COptGrid m_gridPut{*this};
    COptGrid m_gridSpread{*this};
    CStrikeColumnWnd m_strikes;
    CQuoteStripWnd m_spotQuote;
    CQuoteStripWnd m_relatedQuote;
    CChoiceBox m_cbList, m_cbProduct, m_cbArbContract;
    CVELCustomizeComboBox m_cbSide, m_cbStrikeGap;
    // the buttons that scroll the columns; index: id of the button minus ID_CALLS_RIGHT
    std::array<CShiftArrowButton, 4> m_shiftArrows;
    std::array<CButton, 4> m_spreadKinds;
    CVELTwoStateBtn m_btnCycle;
    CRowScrollBar m_scrollBar;
    CToolTipCtrl m_tips;
    CCallQuotePaneWnd m_callQuote;
    CPutQuotePaneWnd m_putQuote;
    COptCallPutContractWnd m_contracts;
};
