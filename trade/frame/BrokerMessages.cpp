/*
 * Fills a modal dialog with a message that the trade manager looks up by number.
 */
#include "trade/frame/BrokerMessages.h"

#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"

bool ShowBrokerMessage(CWnd* parent, int number, UINT titleId, CAnnounceDlg::Buttons buttons, UINT closeTextId)
{
    const std::optional<BrokerMessage> message = DealMgr()->GetHtmlTextMessage({}, number);
    if (!message)
        return true;
    CAnnounceDlg dialog(parent, message->width, message->height);
    dialog.SetTitle(LoadString(titleId));
    dialog.SetButtonMode(buttons);
    if (closeTextId)
        dialog.SetCloseTextId(closeTextId);
    // An address takes precedence over the text if the message has both.
    message->url.empty() ? dialog.SetHtmlText(message->html) : dialog.SetHtmlUrl(message->url);
    return dialog.DoModal() == IDOK;
}
