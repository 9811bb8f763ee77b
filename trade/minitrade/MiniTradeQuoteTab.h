#pragma once

#include "platform/controls/TabCtrl.h"
#include "trade/minitrade/MiniTradeQuoteWnd.h"
#include "trade/minitrade/MiniTradeSettings.h"
#include "trade/minitrade/MiniTradeUDQuoteWnd.h"
#include "trade/reports/QuickReportWnd.h"

// The five quote pages in their tabs. All use the same font size.
class CMiniTradeQuoteTab : public CWnd {
public:
    enum Page { OneSymbol, WatchList, Holdings, Orders, Fills };

    bool Create(CWnd& parent);  // creates the window hidden
    void SetInSight(bool isInSight);
    void SelectPage(Page page);
    void ApplyLook();
    void OnTradeLoginChanged();  // loads the user's settings; call this after each login

    CMiniTradeQuoteWnd& GetSymbolPage() { return m_symbolPage; }

    std::function<void(const CStockAttr&)> m_onSymbolChosen;
    // Returns the account whose orders a report shows first. Must be set before the first report opens.
    std::function<CString()> m_findAccount;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    std::array<CMiniTradeBaseWnd*, 3> GetQuotePages() { return {&m_symbolPage, &m_watchList, &m_holdings}; }
    std::array<CWnd*, 5> GetPages() { return {&m_symbolPage, &m_watchList, &m_holdings, &m_orders, &m_fills}; }

    void StepFontSize(int steps);
    void ShowChosenPage();
    void RecalcLayout();

    CMiniTradeSettings m_settings;
    CTabCtrl m_tabs;
    CMiniTradeQuoteWnd m_symbolPage{m_settings};
    CMiniTradeUDQuoteWnd m_watchList{ListType::User}, m_holdings{ListType::Holdings};
    CQuickReportWnd m_orders, m_fills;
    bool m_isInSight = false;
};
