/*
 * Keeps a list of prices either centred on the current price or at the row the user scrolled to. A
 * derived view calls PlaceRows whenever it composes its rows. A new symbol turns following on,
 * scrolling turns it off, and the button toggles it.
 */
#include "panes/tick/levels/PriceListWnd.h"

namespace {

constexpr UINT IDS_FOLLOW = 43670;  // 自動
constexpr UINT IDB_VIEW_BUTTONS = 57;
constexpr int FOLLOW_PICTURE = 8;

}  // namespace

const MessageMap CPriceListWnd::s_messages{&CTickScrollWnd::s_messages,
                                           {{Command{ID_FOLLOW}, &CPriceListWnd::OnFollow}}};

void CPriceListWnd::OnSymbolChanged()
{
    SetFollowing(true);
    Recompose();
}

int CPriceListWnd::PlaceRows(int rowCount, int rowsInView, int currentRow)
{
    m_needsScrollBar = rowsInView < rowCount;
    // With 10 rows in view and the current price in row 12, the top row becomes 12 - 5 = 7. In row
    // 3 it would be -2, so it becomes 0.
    if (m_isFollowing)
        m_topRow = std::max(currentRow - rowsInView / 2, 0);
    return m_topRow = SetScrollState(rowCount, rowsInView, m_topRow);
}

void CPriceListWnd::CreateButtons()
{
    AddButton(ID_FOLLOW, IDB_VIEW_BUTTONS, FOLLOW_PICTURE, IDS_FOLLOW);
}

void CPriceListWnd::ScrollTo(int position)
{
    SetFollowing(false);
    m_topRow = position;
}

void CPriceListWnd::OnFollow()
{
    // If CanStopFollowing() is false, this is true in either state, so a press can only resume
    // following.
    SetFollowing(!m_isFollowing || !CanStopFollowing());
    Recompose();
}

void CPriceListWnd::SetFollowing(bool isFollowing)
{
    m_isFollowing = isFollowing;
    CheckButton(ID_FOLLOW, isFollowing);
}
