/*
 * Keeps the pane's subscriptions in step with its settings and its visibility. Changed settings, a
 * refresh, a return into view and certain quote events all lead to Resubscribe, which empties the
 * pool, lets the derived pane fill it again and then lays out. Other quote events pass through the
 * pool first, and the derived pane then learns whether one of its own records was concerned.
 */
#include "panes/breadth/MarketPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/quotes/Connection.h"
#include "panes/breadth/MarketModeData.h"
#include "platform/drawing/DC.h"
#include "platform/menus/Menu.h"
#include "ui/style/ColorSet.h"

const MessageMap CMarketPaneWnd::s_messages{&CPaneWnd::s_messages,
                                            {
                                                {WM_CONTEXTMENU, &CMarketPaneWnd::OnContextMenu},
                                                {WM_QUOTE_EVENT, &CMarketPaneWnd::OnQuoteEvent},
                                                {WM_SIZE, &CMarketPaneWnd::OnSize},
                                                {WM_REFRESH_PANE, &CMarketPaneWnd::OnRefresh},
                                                {Command{ID_SHOW_TITLE}, &CMarketPaneWnd::OnShowTitle},
                                                {UpdateCommand{ID_SHOW_TITLE}, &CMarketPaneWnd::OnUpdateShowTitle},
                                            }};

CMarketPaneWnd::CMarketPaneWnd(UINT menuId)
    : m_menuId(menuId)
{
}

void CMarketPaneWnd::InitialUpdate()
{
    if (!IsReady())
        CreateChildren();
    CPaneWnd::InitialUpdate();
    // Set before Resubscribe, which does nothing while this is false.
    m_isInView = true;
    Resubscribe();
}

void CMarketPaneWnd::ApplyModeData(CModeData* edited)
{
    CPaneWnd::ApplyModeData(edited);
    // Validates before Resubscribe, so that Subscribe and LayOut work with corrected settings.
    GetActiveModeData()->Validate();
    Resubscribe();
}

bool CMarketPaneWnd::IsBareFullScreen()
{
    const IMainFrame* mainFrame = GetMainFrame(this);
    return mainFrame && mainFrame->IsPlainFullScreen();
}

void CMarketPaneWnd::Resubscribe()
{
    // Changes made while the pane is out of view are not lost: SetInView subscribes afresh when it
    // returns.
    if (!m_isInView)
        return;
    Unsubscribe();
    Subscribe();
    LayOut();
}

void CMarketPaneWnd::Follow(cstr id, std::initializer_list<int> series)
{
    // A symbol for which the pool gives no record is skipped.
    if (CStockKey* symbol = m_pool.AddPoolStockKey(id)) {
        for (const int one : series)
            symbol->UpdateTick(one);
    }
}

int CMarketPaneWnd::GetTitleHeight() const
{
    const CMarketModeData& settings = GetMarketSettings();
    return settings.m_showTitle ? settings.GetLargerFont(FontKind::Text).GetHeight() + 6 : 0;
}

COLORREF CMarketPaneWnd::GetTitleColor(cstr symbol) const
{
    // A symbol that is not in the pool keeps the normal colour, whatever the user's rights are.
    const bool isWithheld = m_pool.GetPoolStockKey(symbol) && !GetStockMgr()->IsSymbolExchAuthorized(symbol);
    return GetColorSet().GetColor(isWithheld ? Color::SymbolIDTextNoData : Color::Text);
}

void CMarketPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    CMenu menu = CMenu::LoadPopup(m_menuId);
    ShowContextMenu(menu, screenPoint);
}

void CMarketPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsReady() || !m_isInView || !notice)
        return;
    // A status event counts as a return of the line only in real-time mode; otherwise it goes on
    // to OnMarketEvent like other events.
    const bool isLineBack = event == NyDEvent::SystemStatus && GetStockMgr()->IsRealTime();
    if (isLineBack || event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange)
        Resubscribe();
    else
        OnMarketEvent(event, *notice, m_pool.DoNyDSDataNotify(event, notice) > 0);
}

void CMarketPaneWnd::OnSize()
{
    if (IsReady())
        LayOut();
}

void CMarketPaneWnd::OnRefresh()
{
    Resubscribe();
}

void CMarketPaneWnd::OnShowTitle()
{
    GetMarketSettings().m_showTitle = !GetMarketSettings().m_showTitle;
    OnSize();
    SetPageModified(Modified::Settings);
}

void CMarketPaneWnd::OnUpdateShowTitle(CCmdUI* item)
{
    item->SetCheck(GetMarketSettings().m_showTitle);
    item->Enable(!IsPageLocked());
}

// Releases the records while the pane is out of view, so that the server sends nothing for it.
void CMarketPaneWnd::SetInView(bool isInView)
{
    // Tab changes and visibility changes both arrive here, so the same state can be reported
    // twice; the exchange stores the new state and drops the repeat. Before the pane is ready,
    // m_isInView stays untouched.
    if (!IsReady() || std::exchange(m_isInView, isInView) == isInView)
        return;
    if (isInView)
        Resubscribe();
    else
        Unsubscribe();
}

CMarketModeData& CMarketPaneWnd::GetMarketSettings() const
{
    // The cast is unchecked: a derived pane's mode data must derive from CMarketModeData.
    return static_cast<CMarketModeData&>(*GetActiveModeData());
}
