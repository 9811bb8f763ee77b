#pragma once

#include "platform/controls/XTButton.h"
#include "trade/quickorder/sidebar/SideBarFigures.h"
#include "ui/widgets/GridButtonCtrl.h"

class CQuickTradeInterface4;
struct CQTModeData4;

// CQTBarInterface4: the side bar of a ladder, with a list of symbols to switch to, a button that asks the broker for
// current data, and tables of the day's orders and the positions. Derived classes differ in symbols and tables.
class CQTBarInterface4 : public CWnd {
public:
    enum Control : UINT { WatchList = 1101, Holdings = 1102, Requery = 1109, Symbols = 26089 };

    void SetSymbol(cstr id);  // adds the symbol to the list
    void LoadSymbolList();
    void LoadHoldingList();
    void FollowHoldings();  // if the list shows the holdings, loads those of the present account
    bool IsEmpty() const { return m_symbols.empty(); }
    void ShowTradeData(std::span<const COrder> todaysOrders, std::span<const COrder> positions, bool isStale);
    virtual void ShowPrice(double /*price*/) {}
    void ApplySettings();

protected:
    struct Cell {
        enum Kind { Label, Value, Buy, Sell };

        CString text;
        Kind kind = Label;
    };
    using Row = std::vector<Cell>;
    using Table = std::vector<Row>;

    CQTBarInterface4(CQuickTradeInterface4& host, CQTModeData4& settings, std::size_t mostRecentSymbols);

    virtual bool IsOwnDealType(int dealType) const = 0;
    virtual std::vector<CString> GetFirstSymbols() const = 0;
    virtual void OnSymbolsChanged(const std::vector<CString>& /*symbols*/) {}
    virtual std::vector<Table> MakeTables() const = 0;

    Table MakeDayTable() const;
    void InvalidateTables();

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CQuickTradeInterface4& m_host;
    CQTModeData4& m_settings;
    CString m_symbol;
    std::vector<COrder> m_positions;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnSize(UINT, int, int) { RecalcLayout(); }
    void OnLButtonUp(UINT, CPoint);
    void OnGridClick(WPARAM click, LPARAM);
    void OnListButton(UINT id);
    void OnRequery();

    std::vector<CString> FindOwnSymbols(const std::vector<CString>& ids) const;
    void SetSymbolList(std::vector<CString> symbols);
    void RecalcLayout();
    int GetRowHeight() const;
    void DrawRow(CDC& dc, const Row& row, const CRect& rect) const;

    const std::size_t m_mostRecentSymbols;
    std::vector<CString> m_symbols, m_held;
    DayFigures m_buys, m_sells;
    CXTButton m_holdings, m_watchList, m_requery;
    CGridButtonCtrlStk m_grid;
    CRect m_tables;
};
