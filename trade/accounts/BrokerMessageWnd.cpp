#include "trade/accounts/BrokerMessageWnd.h"

#include "modules/trade/logic/DealMgr.h"

bool CBrokerMessageWnd::Show(int number, CWnd& parent, const CRect& place, UINT id)
{
    const std::optional<BrokerMessage> message = DealMgr()->GetHtmlTextMessage({}, number);
    if (!message || (message->url.empty() && message->html.empty())
        || !CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE, place, &parent, id))
        return false;
    SetNoFocus(true);
    if (message->url.empty())
        SetHtmlText(message->html);
    else
        SetHtmlUrl(message->url);
    return true;
}
