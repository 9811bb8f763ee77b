#pragma once

#include "web/HtmlViewWnd.h"

class CPaneWnd;
class CUserPaneModeData;

// The web view of a user pane.
class CUserHtmlSink : public CHtmlViewWnd {
public:
    explicit CUserHtmlSink(CPaneWnd& pane)
        : m_pane(pane)
    {
    }

    virtual void SetLinkAddrs(cstr /*links*/) {}
    virtual void NavigateToLink();

    // CHtmlExternal
    CString GetViewSize() override { return {}; }
    void OnPageCommand(cstr text) override;
    void SendSymbolList(cstr symbols) override;
    void SetPaneValue(cstr name, cstr value) override;
    CString GetPaneValue(cstr name) override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnDocumentComplete(bool succeeded) override;
    CUserPaneModeData& GetSettings() const;

    CPaneWnd& m_pane;
};
