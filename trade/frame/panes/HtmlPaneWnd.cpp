#include "trade/frame/panes/HtmlPaneWnd.h"

#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NOT_LOGGED_IN = 47431;  // 您尚未登入

}  // namespace

void CHtmlPaneWnd::ShowTradeBarPage(cstr tsid)
{
    if (!ShowPage(tsid, "TradeBar"))
        ShowLoggedOutPage(tsid);
}

void CHtmlPaneWnd::ShowLoggedOutPage(cstr tsid)
{
    if (!ShowPage(tsid, "Logout"))
        SetHTML(LoadString(IDS_NOT_LOGGED_IN));
}

bool CHtmlPaneWnd::ShowPage(cstr tsid, const char* name)
{
    const auto& pages = DealMgr()->GetExtraConfig(tsid);
    const auto page = pages.find(name);
    if (page == pages.end() || page->second.empty())
        return false;
    Navigate(ExpandUrlMacros(page->second));
    return true;
}
