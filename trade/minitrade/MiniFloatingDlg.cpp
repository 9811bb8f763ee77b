/*
 * Gives a small topmost window a menu button in its caption and passes changes of colours and
 * fonts on to its controls. CreateFloating registers the window for notices and OnDestroy ends
 * that again. System colour changes and settings notices both lead to SpreadLook, which informs
 * the controls and then the derived class.
 */
#include "trade/minitrade/MiniFloatingDlg.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/login/LoginTypes.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDI_MENU = 6260;

}  // namespace

const MessageMap CMiniFloatingDlg::s_messages{&CTopMostDlg::s_messages,
                                              {
                                                  {WM_NCLBUTTONDOWN, &CMiniFloatingDlg::OnNcLButtonDown},
                                                  {WM_LOGIN_EVENT, &CMiniFloatingDlg::OnSettingsEvent},
                                                  {WM_SYSCOLORCHANGE, &CMiniFloatingDlg::SpreadLook},
                                                  {WM_DESTROY, &CMiniFloatingDlg::OnDestroy},
                                              }};

CColorSet* CMiniFloatingDlg::GetColorSet()
{
    return GetFrameColorSet(GetFrame() ? &GetFrame()->GetFrameWindow() : nullptr);
}

CRect CMiniFloatingDlg::GetMenuButtonRect() const
{
    // Moves the pin's rectangle left by its own width: a pin from 100 to 120 puts the button at 80
    // to 100.
    return GetPinRect() - CPoint(GetPinRect().Width(), 0);
}

bool CMiniFloatingDlg::CreateFloating(UINT templateId, UINT menuId)
{
    // Stored before Create, because drawing the caption and handling its clicks depend on it.
    m_menuId = menuId;
    if (!Create(templateId, &GetFrameMgr()->GetManagerWindow()))
        return false;
    ApplyTopMost(true);
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    return true;
}

void CMiniFloatingDlg::SetFrame(IMainFrame& frame)
{
    const HWND window = frame.GetFrameWindow().m_hWnd;
    if (std::exchange(m_hwndFrame, window) != window)
        SpreadLook();
}

IMainFrame* CMiniFloatingDlg::GetFrame() const
{
    return GetMainFrame(FromHandle(m_hwndFrame));
}

void CMiniFloatingDlg::DrawTitleBarDetail(CDC& dc)
{
    // The base class draws first, so that its caption doesn't cover the menu button.
    CTopMostDlg::DrawTitleBarDetail(dc);
    if (!m_menuId)
        return;
    dc.FillSolidRect(GetMenuButtonRect(), GetTheme().panel);
    DrawIconPicture(dc, IDI_MENU, GetMenuButtonRect(), Measure::smallIcon, GetTheme().label);
}

void CMiniFloatingDlg::OnNcLButtonDown(UINT, CPoint screen)
{
    // The click comes in screen coordinates but the button and pin are in window coordinates, so
    // both are moved by the window's corner.
    const CPoint corner = GetWindowRect().TopLeft();
    if (const CRect button = GetMenuButtonRect() + corner; m_menuId && button.PtInRect(screen))
        CMenu::LoadPopup(m_menuId).TrackPopupMenu(TPM_RIGHTBUTTON, button.left, button.bottom, this);
    else if ((GetPinRect() + corner).PtInRect(screen))
        OnPinClicked();
    else
        Default();
}

void CMiniFloatingDlg::OnSettingsEvent(int kind, const VELS_NOTIFY* notice)
{
    // The notice is read only after the kind is known to be Call.
    if (kind == VelsNotify::Call && (notice->code == VelsCall::FontsChanged || notice->code == VelsCall::ColorsChanged))
        SpreadLook();
}

void CMiniFloatingDlg::OnDestroy()
{
    // The manager can be gone already when the program ends.
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CTopMostDlg::OnDestroy();
}

// Tells the controls of new colours by a posted call, because the frame gets its own colours later than this window.
void CMiniFloatingDlg::SpreadLook()
{
    PostCall(m_hWnd, [this] {
        SendMessageToDescendants(WM_COLOR_SET_CHANGED);
        OnLookChanged();
    });
}
