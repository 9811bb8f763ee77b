#pragma once

#include "panekit/framework/PaneWnd.h"
#include "panes/quotes/QuoteColumns.h"
#include "panes/quotes/QuoteGrids.h"
#include "panes/quotes/QuoteModeData.h"
#include "panes/quotes/QuoteRows.h"
#include "panes/quotes/QuoteTitleBar.h"
#include "platform/controls/ScrollBar.h"

class CEffectChartWnd;
class CQuoteListEditor;
struct VELS_NOTIFY;
enum class OrderClick;

// The quote table: a symbol list with a column set, in one to five grids side by side.
class CQuotePaneWnd : public CPaneWnd {
public:
    static constexpr UINT ID_COLUMN_SETTINGS = 7104;
    static constexpr UINT ID_SHOW_TITLE = 7502;
    static constexpr UINT ID_FIT_COLUMNS = 8007;
    static constexpr UINT ID_ONE_GRID = 9661, ID_FIVE_GRIDS = 9665;
    static constexpr UINT ID_EDIT_SYMBOLS = 21951, ID_DELETE_SYMBOL = 21952, ID_EDIT_LISTS = 21953;
    static constexpr UINT ID_WARRANT_RETURNS = 21954;

    static constexpr UINT_PTR SORT_TIMER = 6;
    static constexpr UINT_PTR SUBSCRIBE_TIMER = 11;
    static constexpr UINT_PTR PAGE_TIMER = 8060;
    static constexpr UINT_PTR LEVEL_TIMER = 8061;

    CQuotePaneWnd();
    ~CQuotePaneWnd() override;

    const CQuoteRows& GetRows() const { return *m_rows; }
    CQuoteGrid& GetGrid(int index) const { return m_grids.At(index); }  // the grids exist from InitialUpdate on
    CQuoteTitleBar& GetTitleBar() { return m_titleBar; }

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override { SetInView(active); }
    void OnViewVisible(BOOL shown) override { SetInView(shown); }
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { ShowSettings(); }
    void OnColorSetChanged() override;

    CStockList* GetStockList() const override { return IsReady() ? &m_rows->GetList() : nullptr; }
    BOOL AcceptsSymbol(cstr id) const override;
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    std::unique_ptr<PrintedTable> PreparePrint() override;

protected:
    void PaintBackground(CDC* dc) override;
    BOOL OnSymbolSync(cstr symbol) override;
    BOOL OnListSync(const CListID& list, cstr extra) override;
    virtual void OnRowSelected() { BroadcastSymbol(); }  // called when the user selects a row

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_TITLE_BAR = 26140, ID_SCROLL_BAR = 26141;
    static constexpr UINT ID_FIRST_GRID = 26150, ID_LAST_GRID = ID_FIRST_GRID + CQuoteModeData::MAX_GRIDS - 1;
    static constexpr UINT ID_WARRANT_CHART = 26160;

    class CRowScrollBar : public CScrollBar {
        COLORREF GetGroundColor(CDC& dc) override;
    };

    // Messages
    void OnSize();
    void OnTimer(UINT_PTR id);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnPaper();

    // Mouse and keys: QuotePaneInput.cpp
    void OnKeyDown(UINT key);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnVScroll(UINT code, UINT position);
    void OnLButtonDown() { SetFocus(); }
    void OnLButtonDblClk();
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnRowClicked(UINT gridId, GridNotify* notice);
    void OnRowDoubleClicked(UINT gridId, GridNotify* notice);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnHeaderClicked(GridNotify* notice);
    void OnColumnSized(GridNotify* notice);
    void OnBorderDoubleClicked(GridNotify* notice);
    void OnColumnMoved(GridNotify* notice);
    void OnScrollLeft() { ScrollColumns(CGrid::Step::Left); }
    void OnScrollRight() { ScrollColumns(CGrid::Step::Right); }
    void SelectRow(int row);
    void OpenCursorSymbol();
    bool PassCellToOrder(int row, int column, OrderClick click);
    void ScrollTo(int topRow);
    void ScrollColumns(CGrid::Step step);
    void StoreWidths();

    // Commands: QuotePaneCommands.cpp
    void OnUpdateCommand(CCmdUI* item);
    void OnListNameClicked();
    void OnChooseList();
    void OnEditLists();
    void OnEditSymbols();
    void OnDeleteSymbol();
    void OnAddToList();
    void OnSetAlert();
    void OnRefresh();
    void OnStepSymbol(UINT command);
    void OnUpdateStepSymbol(CCmdUI* item);
    void OnColumnSettings();
    void OnEditColumnSet();
    void OnFitColumns();
    void OnGridCount(UINT command);
    void OnShowTitle();
    void OnWarrantReturns();
    void OnWarrantChosen();
    bool IsCommandEnabled(UINT command) const;
    bool MayShowList(const CListID& list) const;
    void ChangeSettings(const std::function<void(CQuoteModeData&)>& change);
    CQuoteListEditor MakeListEditor();

    CQuoteModeData& Settings() const { return GetSettings<CQuoteModeData>(); }
    void LoadColumnSet();
    void OpenList();
    void RestoreView();
    bool FetchAllQuotes();
    void ShowSettings();
    void StartTimers();
    void LayOut();
    void ShowRows();  // shows the rows after a change of their symbols or order
    void OnRowsEdited();
    void ShowPosition();
    void ShowTitle();
    void FitColumns();
    void DrawEmptyText(CDC* dc);

    void OnListsChanged();
    void OnColumnSetsChanged();
    void RefreshRows();
    void SortAgain();
    void TurnPage();
    void ShowNextLevel();
    void SetInView(bool isInView);
    // Makes the symbol at the cursor the chosen one. A sort or a new ranking does not call this: another symbol may be
    // at the cursor then, but the user's choice stays.
    void ChooseCursorSymbol();
    bool IsCursorChosen() const;
    void ChooseCursorRow();  // selects the row at the cursor, unless its symbol is chosen already
    CString GetCommandSymbol() const;

    std::shared_ptr<CQuoteRows> m_rows;  // the rows of the table, with cursor and page; never null
    CString m_menuSymbol;                // the symbol whose menu is open; the command chosen there is for this symbol
    CQuoteColumns m_columns;
    CQuoteTitleBar m_titleBar;
    CQuoteGrids m_grids;
    CRowScrollBar m_scrollBar;
    // a chart of the list's warrants in place of the grids; null: the grids are shown
    std::unique_ptr<CEffectChartWnd> m_warrantChart;
};
