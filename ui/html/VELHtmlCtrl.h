#pragma once

#include "app/WebRequest.h"
#include "platform/drawing/Theme.h"
#include "platform/web/WebViewHost.h"

class CHtmlExternal;

// The web control of views and bars.
class CVELHtmlCtrl : public CWebViewHost {
public:
    // Sent to the control, which then takes the size of its owner's font.
    static constexpr UINT WM_HTML_REFRESH = WM_USER + 301;
    // Sent to the parent after SetNoticeParent. wParam is a `const char*` that lives until the message returns.
    static constexpr UINT WM_HTML_CLICKED = WM_USER + 302;              // anywhere in the page; no text
    static constexpr UINT WM_HTML_EVENT_CLICKED = WM_USER + 303;        // the text of a "KeloEvent" link, maybe empty
    static constexpr UINT WM_HTML_EVENT_RIGHT_CLICKED = WM_USER + 304;  // the text of such a link
    static constexpr UINT WM_HTML_LINK_CLICKED = WM_USER + 305;         // a web or mail address; it is not followed

    using CWebViewHost::Create;
    // Takes the place and the id of a control of a dialog.
    BOOL CreateFromStatic(UINT id, CWnd* parent);

    // Headers are lines "Name: value".
    void Navigate(cstr url, cstr headers = "", std::optional<std::string> postData = {});
    void SetHTML(cstr html);

    void SetHtmlExternal(CHtmlExternal* external) { m_external = external; }  // answers trusted pages: see AllowScripts
    // Calls a script function of the page, if it has one. FALSE: no scripts run, or the page is not trusted.
    BOOL FireEvent(cstr name, const std::vector<CString>& arguments = {}) { return CallScript(name, arguments); }

    // off: the control follows links itself
    void SetNoticeParent(bool on) { m_tellsParent = on; }
    void Set3DBorder(bool on);
    void SetNoFocus(bool on) { m_refusesFocus = on; }
    void SetColorStyle(std::optional<ThemeStyle> style);  // nullopt: the program's style
    void CountOnPaper() { m_countsOnPaper = true; }       // pages that do not say that they can be dark are white
    void SetFocusToDocument() { SetFocus(); }

    // In header and footer "&p", else "&b", is the sheet's number, "&P" their count, "&d" the date, "&t" the time,
    // "&w" the page's title.
    void IEDefaultPrint(cstr header = "", cstr footer = "");
    void IEDefaultPrintPreview(cstr header = "", cstr footer = "");
    void Printing(CDC* dc, int scale);  // draws the shown part of the page, on white, at the origin of `dc`

    std::function<void(bool succeeded)> m_onLoaded;  // called when GetTitle and GetContentSize are known
    std::function<void(const WebRequest&)> m_onDownload;

protected:
    void OnPageLoaded(bool succeeded) override;
    CString FindAgain(cstr url) const override { return WithPresentPort(url); }
    void OnLinkClicked(const WebLink& link) override;
    void OnDownloadOffered(const WebRequest& file) override;
    CString OnPageCall(cstr name, const std::vector<CString>& arguments) override;
    Theme GetPageTheme(bool followsStyle) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnRefresh();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnRButtonUp(UINT flags, CPoint point);

    void TellParent(UINT message, cstr text) const;

    CHtmlExternal* m_external = nullptr;
    std::optional<ThemeStyle> m_colorStyle;
    bool m_countsOnPaper = false;
    bool m_tellsParent = false;
    bool m_refusesFocus = false;
};
