#pragma once

#include "ui/html/VELHtmlCtrl.h"

struct COrder;

// A web page shown in place of the order bar until the user logs in, for a broker whose order bar is a web page.
class CHtmlPaneWnd : public CVELHtmlCtrl {
public:
    static constexpr UINT ID = 11052;

    void ShowTradeBarPage(cstr tsid);
    // Shows the order bar's web page with the order's symbol and side.
    bool ShowOrderPage(cstr tsid, const COrder& order);
    // Shows the broker's page for users who are not logged in. If there is none, shows a text that says so.
    void ShowLoggedOutPage(cstr tsid);

private:
    bool ShowPage(cstr tsid, const char* name, cstr query = {});
};
