/*
 * Keeps five pages under one tab control and shows one at a time. A click on a tab, SelectPage and
 * SetInSight all end in ShowChosenPage, which activates a quote page only while it is chosen and
 * the window is in sight. Symbols chosen on the pages go to the owner through m_onSymbolChosen,
 * and the font size passes from the shared settings to the three quote pages.
 */
#include "trade/minitrade/MiniTradeQuoteTab.h"

#include "app/settings/Config.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int IDC_QUOTE_TAB = 6946, IDC_TABS = 1100, IDC_ORDERS = 25192, IDC_FILLS = 25193;
constexpr UINT IDS_PAGE_BASE = 63001;  // 個股

}  // namespace

const MessageMap CMiniTradeQuoteTab::s_messages{
    &CWnd::s_messages,
    {
        {Notification{TCN_SELCHANGE, IDC_TABS}, &CMiniTradeQuoteTab::ShowChosenPage},
        {WM_SIZE, &CMiniTradeQuoteTab::RecalcLayout},
    }};

bool CMiniTradeQuoteTab::Create(CWnd& parent)
{
    // Loaded before the pages are created, since the symbol page reads the font size and the link
    // setting while it is created.
    m_settings.Load(GetConfig().GetUserDataFolder());
    m_orders.SetLayout(QuickLayout::StockOrders);
    m_fills.SetLayout(QuickLayout::StockFills);
    if (!CreateEx(WS_EX_CONTROLPARENT, "MiniQuotes", {}, WS_CHILD, {}, &parent, IDC_QUOTE_TAB)
        || !m_symbolPage.Create(*this) || !m_watchList.Create(*this) || !m_holdings.Create(*this)
        || !m_orders.Create(nullptr, {}, WS_CHILD, {}, this, IDC_ORDERS)
        || !m_fills.Create(nullptr, {}, WS_CHILD, {}, this, IDC_FILLS)
        || !m_tabs.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, {}, this, IDC_TABS))
        return false;

    // The captions must follow the order of the Page enum: Fills, page 4, takes string 63005.
    for (int page = OneSymbol; page <= Fills; ++page)
        m_tabs.InsertItem(page, LoadString(IDS_PAGE_BASE + page));
    for (CMiniTradeBaseWnd* page : GetQuotePages())
        page->m_onFontStep = [this](int steps) { StepFontSize(steps); };
    // The callback is looked up at the time of the call, so the owner may set it after Create, but
    // must do so before a symbol is chosen.
    m_symbolPage.m_onSymbolChosen = [this](const CStockAttr& symbol) { m_onSymbolChosen(symbol); };
    for (CMiniTradeUDQuoteWnd* page : {&m_watchList, &m_holdings}) {
        page->m_onRowSelected = [this](const CStockKey& symbol) { m_onSymbolChosen(symbol); };
        page->m_onRowOpened = [this](const CStockKey& symbol) {
            m_symbolPage.ShowSymbol(symbol.GetID());
            SelectPage(OneSymbol);
        };
    }
    ApplyLook();
    SelectPage(OneSymbol);
    return true;
}

void CMiniTradeQuoteTab::SetInSight(bool isInSight)
{
    // A repeated call with the same value does nothing, so an open report is not queried again.
    if (std::exchange(m_isInSight, isInSight) != isInSight)
        ShowChosenPage();
}

void CMiniTradeQuoteTab::SelectPage(Page page)
{
    m_tabs.SetCurSel(page);
    // Needed because SetCurSel sends no TCN_SELCHANGE.
    ShowChosenPage();
}

void CMiniTradeQuoteTab::ApplyLook()
{
    for (CMiniTradeBaseWnd* page : GetQuotePages())
        page->SetFontSize(m_settings.GetFontSize());
}

void CMiniTradeQuoteTab::OnTradeLoginChanged()
{
    m_settings.Load(GetConfig().GetUserDataFolder());
    ApplyLook();
    m_orders.OnServiceChanged();
    m_fills.OnServiceChanged();
}

void CMiniTradeQuoteTab::StepFontSize(int steps)
{
    m_settings.SetFontSize(CFontMgr2::StepFontSize(m_settings.GetFontSize(), steps));
    ApplyLook();
}

void CMiniTradeQuoteTab::ShowChosenPage()
{
    // Relies on GetPages having the same order as the tabs.
    CWnd* const chosen = GetPages()[m_tabs.GetCurSel()];
    for (CWnd* page : GetPages()) {
        // Hiding the page that holds the focus would leave the keyboard in an invisible window, so
        // the tabs take the focus first.
        if (page != chosen && page->IsChild(GetFocus()))
            m_tabs.SetFocus();
        page->ShowWindow(page == chosen ? SW_SHOWNA : SW_HIDE);
    }
    for (CMiniTradeBaseWnd* page : GetQuotePages())
        page->SetActive(m_isInSight && page == chosen);
    // A report gets its account each time it comes into sight. During Create the window is not yet
    // in sight, so m_findAccount is not called there.
    if (auto* report = dynamic_cast<CQuickReportWnd*>(chosen); report && m_isInSight) {
        report->GetPane().ShowAccount(m_findAccount());
        report->GetPane().PostMessage(WM_TRADE_QUERIED);
    }
}

void CMiniTradeQuoteTab::RecalcLayout()
{
    CRect room = GetClientRect();
    m_tabs.MoveWindow(room);
    // Reduces the rectangle to the area inside the tabs. Hidden pages are moved too and so have
    // the right size when chosen.
    m_tabs.AdjustRect(FALSE, &room);
    for (CWnd* page : GetPages())
        page->MoveWindow(room);
}
