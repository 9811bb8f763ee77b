#pragma once

#include "platform/system/Launch.h"
#include "ui/html/VELHtmlCtrl.h"

// An HTML text in a dialog, such as an announcement or a footer. Its links open in the user's web browser.
class CHtmlMessageWnd : public CVELHtmlCtrl {
public:
    void SetHtmlText(cstr html) { SetHTML(html); }
    void SetHtmlUrl(cstr url) { Navigate(url); }

protected:
    void OnLinkClicked(const WebLink& link) override
    {
        if (link.kind == WebLink::Kind::Address)
            OpenDefaultBrowser(link.target);
        else
            CVELHtmlCtrl::OnLinkClicked(link);
    }
};
