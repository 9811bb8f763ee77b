#pragma once

#include "ui/html/VELHtmlCtrl.h"

// A message in a dialog: an announcement, a warning, a footer. Its links open in the desktop's browser.
class CHtmlMessageWnd : public CVELHtmlCtrl {
public:
    void SetHtmlText(cstr html) { SetHTML(html); }
    void SetHtmlUrl(cstr url, cstr headers = "") { Navigate(url, headers); }

protected:
    void OnLinkClicked(const WebLink& link) override;
};
