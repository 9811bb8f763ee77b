#pragma once

// How the user wants to hear of orders and fills.
struct ReportOptions {
    static ReportOptions Get();
    void Store() const;

    bool alerts = true;  // false: no alerts at all, whatever ofOrders and ofFills say
    bool ofOrders = true;
    bool ofFills = true;
    bool usesCentre = false;  // true: reports go to the message centre; false: they open popups
    bool popupsCloseThemselves = false;
    bool light = true;
    bool sound = true;
    bool followsAccounts = true;  // the order lists switch to the account of a new report
};
