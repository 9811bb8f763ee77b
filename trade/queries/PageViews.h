// The account queries that answer with a page.
#pragma once

#include "trade/frame/ActReportConfig.h"
#include "trade/queries/AccountQueryDlg.h"
#include "ui/html/HtmlMessageWnd.h"

// The equity and margin of a futures account. The broker's view setting 5206 names a web address, or as "page:NAME"
// one of the pages that are asked through its plug-in. Those are asked again and again: no notice tells when prices
// have moved the equity.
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
    // Messages
    void OnTimer(UINT_PTR id);

    CHtmlMessageWnd m_page;
};

// The broker's own web page of the user's orders or fills. Notices may have made it outdated; then it is loaded again
// as soon as it is in sight. The longer it is, the less often: all windows wait while it is laid out.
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

    // Page covers the dialog, which is never painted itself.
    struct Page : CHtmlMessageWnd {
        void Paint(CDC& dc) override;
    };

    const CActReportConfig::Extra m_pageKind;
    bool m_isOutdated = false, m_isResting = false;
    Page m_wndHtml;
};

// Lines of a title and an amount become a table; any other line goes across it.
CString EquityTextToHtml(cstr text);
