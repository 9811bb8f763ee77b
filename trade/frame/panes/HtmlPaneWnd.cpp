/*
 * Shows pages whose addresses the service's configuration lists by name. A missing or empty entry
 * makes ShowPage return false, and the callers then fall back from the order bar's page to the
 * logged-out page and from there to a plain text.
 */
#include "trade/frame/panes/HtmlPaneWnd.h"

#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/Order.h"
#include "modules/utility/NetUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NOT_LOGGED_IN = 47431;  // 您尚未登入

}  // namespace

void CHtmlPaneWnd::ShowTradeBarPage(cstr tsid)
{
    if (!ShowPage(tsid, "TradeBar"))
        ShowLoggedOutPage(tsid);
}

bool CHtmlPaneWnd::ShowOrderPage(cstr tsid, const COrder& order)
{
    return ShowPage(tsid, "TradeBar", fmt::format("symbol={}&bs={}", UrlEncode(order.prodId), order.bs));
}

void CHtmlPaneWnd::ShowLoggedOutPage(cstr tsid)
{
    if (!ShowPage(tsid, "Logout"))
        SetHTML(LoadString(IDS_NOT_LOGGED_IN));
}

bool CHtmlPaneWnd::ShowPage(cstr tsid, const char* name, cstr query)
{
    const auto& pages = DealMgr()->GetExtraConfig(tsid);
    const auto page = pages.find(name);
    if (page == pages.end() || page->second.empty())
        return false;
    CString address = ExpandUrlMacros(page->second);
    // An address that has a query already is continued with '&': "p?a=1" becomes "p?a=1&symbol=…".
    if (!query.empty())
        address += (address.Contains("?") ? '&' : '?') + query;
    Navigate(address);
    return true;
}
