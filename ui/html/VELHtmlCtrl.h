#pragma once

#include "app/WebRequest.h"
#include "platform/drawing/Theme.h"
#include "platform/web/WebViewHost.h"

class CHtmlExternal;
class IPrintable;

// Shows web pages in views and bars.
class CVELHtmlCtrl : public CWebViewHost {
public:
    // These messages tell the parent of clicks, if SetNoticeParent is on. wParam: const char*, a text that is valid
    // until the message returns.
    static constexpr UINT WM_HTML_EVENT_CLICKED = WM_USER + 303;        // a click on a "KeloEvent" link; may be empty
    static constexpr UINT WM_HTML_EVENT_RIGHT_CLICKED = WM_USER + 304;  // a right click on a "KeloEvent" link
    // A click on a web or mail link, which is not opened; the text is its address.
    static constexpr UINT WM_HTML_LINK_CLICKED = WM_USER + 305;

    // Replaces the control `id` of a dialog.
    BOOL CreateFromStatic(UINT id, CWnd* parent);

    void Navigate(cstr url) { Load({url}); }
    void SetHTML(cstr html) { LoadSentHtml(html); }

    // Scripts of a trusted page can call the functions of `external`. AllowScripts tells which server is trusted.
    void SetHtmlExternal(CHtmlExternal* external) { m_external = external; }
    // Calls a script function of the page, if it has one. FALSE: no scripts run, or the page is not trusted.
    BOOL FireEvent(cstr name, const std::vector<CString>& arguments = {}) { return CallScript(name, arguments); }

    // true: tells the parent of clicks on links; false: opens the links itself
    void SetNoticeParent(bool on) { m_tellsParent = on; }
    void Set3DBorder(bool on) { ModifyStyle(WS_BORDER, on ? WS_BORDER : 0, SWP_FRAMECHANGED); }
    void SetNoFocus(bool on) { m_refusesFocus = on; }
    void SetColorStyle(ThemeStyle style);  // chooses the colours of the page, in place of those of the program's style
    // CountOnPaper: shows pages on a white background in every colour style. Only a page with a dark version follows
    // the style.
    void CountOnPaper() { m_countsOnPaper = true; }
    void SetFocusToDocument() { SetFocus(); }

    // `title` stands at the top of each sheet; empty: the title of the page.
    void IEDefaultPrint(cstr title = "");
    void IEDefaultPrintPreview(cstr title = "");
    std::shared_ptr<IPrintable> MakePrintout() const;  // null: the page is hidden, or PrepareForPaper has failed

protected:
    CString FindAgain(cstr url) const override { return WithPresentPort(url); }
    void OnLinkClicked(const WebLink& link) override;
    void OnPrintAsked() override;
    std::optional<CString> AskForFile(bool allowsMany) override;
    CString OnPageCall(cstr name, const std::vector<CString>& arguments) override;
    Theme GetPageTheme(bool followsStyle) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void TakeFocus();
    void OnRButtonUp(UINT flags, CPoint point);

    void TellParent(UINT message, cstr text) const;

    CHtmlExternal* m_external = nullptr;
    std::optional<ThemeStyle> m_colorStyle;
    bool m_countsOnPaper = false;
    bool m_tellsParent = false;
    bool m_refusesFocus = false;
};
