#pragma once

// How the user wants to hear of orders and fills.
struct ReportOptions {
    static ReportOptions Get();
    void Store() const;

    bool alerts = true;  // false: no alerts at all; the next two say of what
    bool ofOrders = true;
    bool ofFills = true;
    bool usesCentre = false;  // false: popups tell of reports
    bool popupsCloseThemselves = false;
    bool light = true;
    bool sound = true;
    bool followsAccounts = true;  // the reports turn to an account that has news
};
