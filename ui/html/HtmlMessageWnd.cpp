/*
 * Opens clicked web addresses in the default browser and leaves other links to CVELHtmlCtrl.
 */
#include "ui/html/HtmlMessageWnd.h"

#include "platform/system/Launch.h"

void CHtmlMessageWnd::OnLinkClicked(const WebLink& link)
{
    if (link.kind == WebLink::Kind::Address)
        OpenDefaultBrowser(link.target);
    else
        CVELHtmlCtrl::OnLinkClicked(link);
}
