#pragma once

#include "ui/trade/bars/QuickBar.h"

class CQuickTradeInterface4;
struct CQTModeData4;

// The order fields above a price ladder: a page for each kind of deal, created at first use.
class CQuickBarWnd4 : public CWnd {
public:
    CQuickBarWnd4(CQuickTradeInterface4& host, CQTModeData4& settings);

    CQuickBarBase4& GetPage() const { return *m_page; }  // the page shown at present; valid once the window is created
    std::optional<AccInfo> GetAccount() const;
    int GetPageWidth() const;  // width without the side bar

    void ShowSymbolForKind(int dealType, cstr symbol);
    void ChooseAccount(cstr accountId);  // the window keeps this account, also when it is opened again
    void LayoutPage();
    void SaveChoices();
    void RestoreChoices();
    void NotifyLogin();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT, int, int) { LayoutPage(); }
    int OnMouseActivate(CWnd* topLevel, UINT hitTest, UINT message);
    void OnChoice(WPARAM choice, LPARAM isNoSymbol);
    void OnSideBar();
    void OnFocusBack();

    bool SelectPage(int dealType);

    CQuickTradeInterface4& m_host;
    CQTModeData4& m_settings;
    std::map<int, std::unique_ptr<CQuickBarBase4>> m_pages;
    CQuickBarBase4* m_page = nullptr;
};
