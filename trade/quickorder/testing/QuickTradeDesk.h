#pragma once

#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "trade/quickorder/QuickTradeMgr.h"

// The whole client with its quick order windows, used by tests as a user would. If a step fails, it throws.
class CQuickTradeDesk {
public:
    static constexpr const char *stocks = "SIM0-0000001", *futures = "SIM0-1000001";
    static constexpr const char *stock = "2317.TW", *future = "FITXN*1.TF";

    // All windows get these `settings`.
    explicit CQuickTradeDesk(const CQTModeData4& settings = OneClickSettings());
    static CQTModeData4 OneClickSettings();  // settings with touch orders and without a confirmation

    // Opens one more window with this symbol and a quantity of 1. The functions below use the window opened last.
    CQuickTradeDlg4& Open(cstr symbol);

    CQuickTradeMgr& Manager() const;
    CWnd& Item(int id) const;
    CQuickTradeWnd4& Body() const;
    CQTVeltReportCtrl4& Grid() const;

    // Returns a scaled price; `ticksAboveLast` counts from the last price when the window was opened.
    int Tick(int ticksAboveLast) const;
    double Price(int ticksAboveLast) const { return m_symbol.PriceToDouble(Tick(ticksAboveLast)); }
    CPoint Cell(int ticksAboveLast, int column) const;
    CString CellText(int ticksAboveLast, int column) const;

    void Do(cstr command) const;           // runs a command of the embedded quote and trade services
    void Trade(int ticksAboveLast) const;  // makes a trade at this price, and waits until the client has received it

    // The account's orders as the broker knows them, for example "B 1 @-2" (a limit 2 ticks below), "S 2 @market" or "B
    // 1 @0 cancelled".
    std::vector<CString> Journal() const;

    CTestClient client;

private:
    CQuickTradeDlg4* m_dialog = nullptr;
    CStockAttr m_symbol;
    int m_lastPrice = 0;
};
