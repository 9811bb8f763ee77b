#pragma once

#include "web/HtmlViewWnd.h"

class IExternalHost {
public:
    virtual BOOL OnHostNotify(cstr name, cstr value) = 0;

protected:
    ~IExternalHost() = default;
};

// A page of the broker in a signing dialog. It tells the dialog "SignUsPaper" when the user has signed. Only a page
// from the requested server can report that.
class CTradeHostHtml : public CHtmlViewWnd {
public:
    void Navigate(WebRequest request);  // sends headers and form data only over https or to this computer
    void SetListener(IExternalHost* listener) { m_listener = listener; }

    void SetValue(cstr name, cstr value) override;
    CString GetViewSize() override { return {}; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnDocumentComplete(bool) override { GetHtmlCtrl().SetFocusToDocument(); }
    void FollowLink(cstr url) override { GetHtmlCtrl().Follow(url); }

private:
    IExternalHost* m_listener = nullptr;
};
