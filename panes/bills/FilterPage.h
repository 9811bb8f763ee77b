#pragma once

#include "web/HtmlViewWnd.h"

// The content server's page on which the user chooses bill trades. A click on one of its links sends the choice. A page
// with scripts may call SetFilter instead.
class CTickChartChequeRateHtmlWnd : public CHtmlViewWnd {
public:
    explicit CTickChartChequeRateHtmlWnd(int page = 10)
        : m_page(page)
    {
    }

    void ShowFilter(cstr filter);
    void FireTradeDateChange(cstr date);  // makes the page show `date`
    const CString& GetFilterText() const { return m_filter; }
    std::function<void(cstr filter)> m_onChosen;  // called when the user chooses trades

    // Overrides of CHtmlExternal
    void SetFilter(cstr filter) override;
    CString GetFilter() override { return m_filter; }

protected:
    void FollowLink(cstr url) override;
    void Refresh() override { ShowFilter(CString(m_filter)); }

private:
    int m_page;
    CString m_filter;
};

// The filter page of the trade list.
class DUZChequeRateDetailHtmlWnd : public CTickChartChequeRateHtmlWnd {
public:
    DUZChequeRateDetailHtmlWnd()
        : CTickChartChequeRateHtmlWnd(12)
    {
    }

    void SetDetailFilter(cstr filter) override { SetFilter(filter); }
    CString GetDetailFilter() override { return GetFilter(); }
};
