#pragma once

#include "market/StockMgr.h"
#include "modules/records/testing/PausedMarket.h"

// All that a pane needs in a test: the paused market, the demo user logged in, and a stock manager that brings
// every event to the registered windows.
//
//     CTestMarket market;
//     CMyPane pane ...
//     market.Do("price 2330.TW 900");
class CTestMarket : public CPausedMarket {
public:
    explicit CTestMarket(cstr settings = "");
    ~CTestMarket() override;

    CStockMgr m_stocks;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    bool m_isLoggedIn = false;
};
