#include "trade/accounts/BrokerPages.h"

#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/UrlReplace.h"
#include "ui/html/Browser.h"

bool OpenBrokerPage(BrokerPage page, const AccInfo& account)
{
    const auto& views = DealMgr()->GetViewSetting();
    const auto view = views.find(static_cast<int>(page));
    return view != views.end()
           && OpenBrowser({.request = {CUrlReplace::UrlReplace(account, ExpandUrlMacros(view->second.address),
                                                               view->second.parameter)},
                           .isPersonal = true});
}
