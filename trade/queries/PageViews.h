// The account queries whose answer is a web page.
#pragma once

#include "trade/frame/ActReportConfig.h"
#include "trade/queries/AccountQueryDlg.h"
#include "ui/html/HtmlMessageWnd.h"

// The equity and margin of a futures account. The broker's view setting 5206 contains a web address, or "page:NAME" for
// a page that the broker's plug-in fetches. Such a page is asked for regularly, because no notice tells when prices
// have changed the equity.
class CModeViewFutOptPrivilege2 : public CAccountQueryDlg {
public:
    CModeViewFutOptPrivilege2();

protected:
    TSRequestPtr MakeRequest(ITSObject* service) override;
    bool ShowResult(const ITSResult& result) override;
    void ShowNothing(cstr reason) override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer(UINT_PTR id);

    CHtmlMessageWnd m_page;
};

// The broker's web page with the user's orders or fills. After a notice it is loaded again as soon as it is visible.
// Long pages are loaded less often, because all windows wait while a page is laid out.
class CModeViewHtmlDlg : public CDialog {
public:
    explicit CModeViewHtmlDlg(CActReportConfig::Extra pageKind)
        : m_pageKind(pageKind)
    {
    }

    BOOL Create(CWnd* parent);  // creates the dialog hidden

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    void OnSize(UINT type, int cx, int cy);
    void OnTradeAccounts(TradeAccounts news, const char* tsid);
    void OnQueryBroadcast(WPARAM window, LPARAM);
    void OnTradeNotice() { OnQueryBroadcast(0, 0); }
    void OnTimer(UINT_PTR id);

    void LoadIfOutdated();
    void LoadPage(cstr tsid, bool isLoggedIn);

    // Page: covers the whole dialog. Painting it shows that the dialog is visible, so an outdated page is then loaded.
    struct Page : CHtmlMessageWnd {
        void Paint(CDC& dc) override;
    };

    const CActReportConfig::Extra m_pageKind;
    bool m_isOutdated = false, m_isResting = false;
    Page m_wndHtml;
};

// Converts the text to HTML. Lines with a title and an amount form a table; other lines span its width.
CString EquityTextToHtml(cstr text);
