#pragma once

#include "web/HtmlViewWnd.h"

class CPaneWnd;
class CUserPaneModeData;

// The web view of a user pane. Above a page from another host there is a line with that host's name: anyone can make
// page files, and such a page could pretend to be the broker's and ask for the password.
class CUserHtmlSink : public CHtmlViewWnd {
public:
    virtual void SetLinkAddrs(cstr /*links*/) {}
    virtual void NavigateToLink();

    // Overrides of CHtmlViewWnd
    BOOL CanGoBack() const override;
    void GoBack() override;

    // Overrides of CHtmlExternal
    CString GetViewSize() override { return {}; }
    void OnPageCommand(cstr text) override;
    void SendSymbolList(cstr symbols) override;
    void SetPaneValue(cstr name, cstr value) override;
    CString GetPaneValue(cstr name) override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void BeginAnew() override { NavigateToLink(); }
    void StartAt(cstr address);  // shows a page that was chosen for the pane; no step leads back from it
    void FollowLink(cstr url) override;
    void MoveHtmlCtrl(int cx, int cy) override;
    void OnPageMoved(cstr from, int visits) override;
    void OnPageBegun() override;
    void OnDocumentComplete(bool succeeded) override;
    CPaneWnd& GetPane() const;
    CUserPaneModeData& GetSettings() const;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();

    CString m_foreignHost;  // as it is shown, with a mark if others can answer in its name
    // The pages whose links the user has followed. The last can be the present one: a link to a file leads nowhere.
    std::vector<CString> m_trail;
};
