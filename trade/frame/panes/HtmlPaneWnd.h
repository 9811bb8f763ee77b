#pragma once

#include "ui/html/VELHtmlCtrl.h"

struct COrder;

// Stands in the place of the order bar until the user has logged in, for a broker with an order bar of web pages.
class CHtmlPaneWnd : public CVELHtmlCtrl {
public:
    static constexpr UINT ID = 11052;

    void ShowTradeBarPage(cstr tsid);
    bool ShowOrderPage(cstr tsid, const COrder& order);  // the trade bar's page with the order's symbol and side
    void ShowLoggedOutPage(cstr tsid);  // the broker's page, else a text that says that the user is not logged in

private:
    bool ShowPage(cstr tsid, const char* name, cstr query = {});
};
