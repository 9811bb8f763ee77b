/*
 * Shows the latest headlines that pass the frame's filter in a grid at its foot. Quote events
 * update the list m_news, and the grid is brought up to date only if the list has changed.
 * Settings arrive through SetModeData, and visibility depends on both the user's wish and trade
 * mode.
 */
#include "news/bar/NewsBarWnd.h"

#include "app/MainFrameInterface.h"
#include "modules/quotes/Connection.h"
#include "news/store/NewsCage.h"
#include "panekit/framework/PaneMessages.h"

namespace {

constexpr UINT IDM_NEWS_BAR = 9421;
constexpr UINT ID_GRID = 9075;
constexpr int MOST_HEADLINES = 10;

}  // namespace

const MessageMap CNewsBarWnd::s_messages{
    &CGridBar::s_messages,
    {
        {WM_QUOTE_EVENT, &CNewsBarWnd::OnQuoteEvent},
        {WM_REFRESH_PANE, &CNewsBarWnd::OnRefresh},
        {WM_KEYDOWN, &CNewsBarWnd::OnKeyDown},
        {Notification{CNewsGrid::HEADLINE_OPENED, ID_GRID}, &CNewsBarWnd::OnHeadlineClicked},
        {WM_FONTS_CHANGED, &CNewsBarWnd::ApplyLook},
    }};

BOOL CNewsBarWnd::Create(CWnd& frame)
{
    // The bar must exist first, as it is the parent window of the grid.
    return CreateBar(frame, ID, IDM_NEWS_BAR) && m_grid.Create(this, ID_GRID);
}

void CNewsBarWnd::SetModeData(const CNewsBarModeData& settings)
{
    m_settings = settings;
    if (QueryNews())
        m_grid.Reset();
    // Needed even if the headlines stay the same, because the rows or fonts may have changed.
    ApplyLook();
}

void CNewsBarWnd::SetWanted(bool isWanted)
{
    m_isWanted = isWanted;
    SetVisible(m_isWanted && !m_isInTradeMode);
}

void CNewsBarWnd::SetTradeMode(bool isOn)
{
    m_isInTradeMode = isOn;
    // Passes the stored wish again, so a wanted bar returns when trade mode ends.
    SetWanted(m_isWanted);
}

void CNewsBarWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // Some events call for a new query; a NewsTick inserts its one headline. The notice is read as
    // NewsDetail only after that event is certain. Resync, unlike Reset, leaves a list that was
    // scrolled back in place.
    if (ReplacesNews(event) ? QueryNews() : event == NyDEvent::NewsTick && m_news.InsertNews(notice->As<NewsDetail>()))
        m_grid.Resync();
}

// Requests the headlines again. They arrive later, in OnQuoteEvent.
void CNewsBarWnd::OnRefresh()
{
    if (IsVisible())
        GetNewsCage().UpdateNews();
}

void CNewsBarWnd::ApplyLook()
{
    // The font comes first because FitToRows computes the height from the grid's rows.
    m_grid.SetTextFont(m_settings.look.font.GetFont(FontKind::Text));
    FitToRows(m_settings.look.rows);
}

bool CNewsBarWnd::QueryNews()
{
    // Ten headlines are enough for the tallest bar, which has BarLook::MOST_ROWS rows.
    return m_news.QueryNews(m_settings.filter.MakeCriteria(), MOST_HEADLINES);
}
