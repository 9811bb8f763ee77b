#include "panes/bills/FilterPage.h"

#include "modules/common/Messages.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "panes/bills/BillTrades.h"

void CTickChartChequeRateHtmlWnd::ShowFilter(cstr filter)
{
    m_filter = filter;
    NavigateUrl(
        fmt::format("http://[PELM.HTMLSERVER]/pelmweb/velv1.aspx?a=S&c={}&filter={}", m_page, UrlEncode(m_filter)));
}

void CTickChartChequeRateHtmlWnd::FireTradeDateChange(cstr date)
{
    if (!GetHtmlCtrl().FireEvent("chgTradeDateChange", {date}))
        Refresh();  // without scripts the page shows a new date only after a reload
}

// SetFilter checks and shows the filter that the user has chosen on the page. PostCall is needed, because the page's
// script waits for SetFilter to return.
void CTickChartChequeRateHtmlWnd::SetFilter(cstr filter)
{
    PostCall(GetSafeHwnd(), [this, filter] {
        if (const UINT fault = FindFilterFault(filter)) {
            ShowMessageBoxById(this, fault);
            return;
        }
        ShowFilter(filter);
        if (m_onChosen)
            m_onChosen(filter);
    });
}

void CTickChartChequeRateHtmlWnd::FollowLink(cstr url)
{
    if (const std::optional<CString> filter = GetQueryValue(GetSubstringAfter(url, "?"), "filter"))
        SetFilter(*filter);
    else
        CHtmlViewWnd::FollowLink(url);
}
