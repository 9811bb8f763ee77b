#pragma once

#include "web/HtmlViewWnd.h"

class IExternalHost {
public:
    virtual BOOL OnHostNotify(cstr name, cstr value) = 0;

protected:
    ~IExternalHost() = default;
};

// A page of the broker inside a signing dialog. The dialog hears "SignUsPaper" when the page says that it is signed;
// only a page of the server that was asked for can say so.
class CTradeHostHtml : public CHtmlViewWnd {
public:
    void Navigate(WebRequest request);  // headers and form go only over https or to this machine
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
