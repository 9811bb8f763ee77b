#pragma once

#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "trade/quickorder/QuickTradeMgr.h"

// The whole client, and its quick order windows as a user works them. What fails throws.
class CQuickTradeDesk {
public:
    static constexpr const char *stocks = "SIM0-0000001", *futures = "SIM0-1000001";
    static constexpr const char *stock = "2317.TW", *future = "FITXN*1.TF";

    // `settings` become those of all windows.
    explicit CQuickTradeDesk(const CQTModeData4& settings = OneClickSettings());
    static CQTModeData4 OneClickSettings();  // with touch orders, without confirmation

    // Opens one more window, on that symbol, with a quantity of 1; the calls below are about it.
    CQuickTradeDlg4& Open(cstr symbol);

    CQuickTradeMgr& Manager() const;
    CWnd& Item(int id) const;
    CQuickTradeWnd4& Body() const;
    CQTVeltReportCtrl4& Grid() const;

    int Tick(int ticksAboveLast) const;  // a scaled price, counted from the last one at the opening
    double Price(int ticksAboveLast) const { return m_symbol.PriceToDouble(Tick(ticksAboveLast)); }
    CPoint Cell(int ticksAboveLast, int column) const;
    CString CellText(int ticksAboveLast, int column) const;

    void Do(cstr command) const;           // runs a command of the embedded services
    void Trade(int ticksAboveLast) const;  // waits until the client has heard of the trade

    // The broker's orders of the account: "B 1 @-2" with the ticks of a limit, "S 2 @market", "B 1 @0 cancelled".
    std::vector<CString> Journal() const;

    CTestClient client;

private:
    CQuickTradeDlg4* m_dialog = nullptr;
    CStockAttr m_symbol;
    int m_lastPrice = 0;
};
