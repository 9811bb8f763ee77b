/*
 * Hosts one grid, which the derived class supplies through GetGrid(), in a bar with a narrow
 * margin. CreateBar registers the window with the stock manager and OnDestroy removes it again; in
 * between, the grid follows the size of the bar.
 */
#include "news/bar/GridBar.h"

#include "app/StockMgrUtil.h"
#include "platform/menus/Menu.h"
#include "ui/grid/Grid.h"

namespace {

constexpr int MARGIN = 2;

}  // namespace

const MessageMap CGridBar::s_messages{&CControlBar::s_messages,
                                      {
                                          {WM_DESTROY, &CGridBar::OnDestroy},
                                          {WM_SIZE, &CGridBar::OnSize},
                                          {WM_CONTEXTMENU, &CGridBar::OnContextMenu},
                                      }};

BOOL CGridBar::CreateBar(CWnd& frame, UINT id, UINT menuId)
{
    m_menuId = menuId;
    return Create(frame, id) && GetStockMgr()->AddNotifyWnd(m_hWnd);
}

void CGridBar::FitToRows(int rows)
{
    // The margin counts above and below, as in OnSize. With a header of 20, rows of 18 and 3 rows,
    // the height is 20 + 54 + 4 = 78.
    SetHeight(GetGrid().GetHeaderHeight() + rows * GetGrid().GetRowHeight() + 2 * MARGIN);
}

void CGridBar::OnDestroy()
{
    // The manager may be gone already when the window is destroyed.
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CControlBar::OnDestroy();
}

void CGridBar::OnSize()
{
    GetGrid().MoveWindow(GetClientRect().Deflated(MARGIN, MARGIN));
}

void CGridBar::OnContextMenu(CWnd*, CPoint screenPoint)
{
    // Windows sends (-1, -1) when the menu is opened with the keyboard; it then opens at the bar's
    // corner.
    if (screenPoint == CPoint(-1, -1))
        screenPoint = GetWindowRect().TopLeft();
    CMenu::LoadPopup(m_menuId).TrackPopupMenu(TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, GetParent());
}
