#include "trade/minitrade/MiniFloatingDlg.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/login/LoginTypes.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDI_MENU = 6260;
constexpr UINT IDS_PIN = 62721;    // 設置最上層
constexpr UINT IDS_UNPIN = 62722;  // 取消最上層

}  // namespace

const MessageMap CMiniFloatingDlg::s_messages{&COwnerDrawCaptionDlg::s_messages,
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
    return GetPinRect() - CPoint(GetPinRect().Width(), 0);
}

bool CMiniFloatingDlg::CreateFloating(UINT templateId, UINT menuId)
{
    m_menuId = menuId;
    if (!Create(templateId, &GetFrameMgr()->GetManagerWindow()))
        return false;
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    SetTopMost(true);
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

void CMiniFloatingDlg::SetTopMost(bool isOnTop)
{
    if (m_menuId)
        SetPinned(isOnTop);
    SetWindowPos(isOnTop ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void CMiniFloatingDlg::DrawTitleBarDetail(CDC& dc)
{
    COwnerDrawCaptionDlg::DrawTitleBarDetail(dc);
    if (!m_menuId)
        return;
    dc.FillSolidRect(GetMenuButtonRect(), GetTheme().panel);
    DrawIconPicture(dc, IDI_MENU, GetMenuButtonRect(), Measure::smallIcon, GetTheme().label);
}

INT_PTR CMiniFloatingDlg::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    CRect pin = GetPinRect() + GetWindowRect().TopLeft();
    ScreenToClient(&pin);
    if (!pin.PtInRect(point))
        return -1;
    *info = {m_hWnd, 0, pin, LoadString(IsPinned() ? IDS_UNPIN : IDS_PIN)};
    return 0;
}

void CMiniFloatingDlg::OnNcLButtonDown(UINT, CPoint screen)
{
    const CPoint corner = GetWindowRect().TopLeft();
    if (const CRect button = GetMenuButtonRect() + corner; button.PtInRect(screen))
        CMenu::LoadPopup(m_menuId).TrackPopupMenu(TPM_RIGHTBUTTON, button.left, button.bottom, this);
    else if ((GetPinRect() + corner).PtInRect(screen))
        OnPinClicked();
    else
        Default();
}

void CMiniFloatingDlg::OnSettingsEvent(int kind, const VELS_NOTIFY* record)
{
    if (kind == VelsNotify::Call && (record->code == VelsCall::FontsChanged || record->code == VelsCall::ColorsChanged))
        SpreadLook();
}

void CMiniFloatingDlg::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    COwnerDrawCaptionDlg::OnDestroy();
}

// Later, when the frame has its new colours too.
void CMiniFloatingDlg::SpreadLook()
{
    PostCall(m_hWnd, [this] {
        SendMessageToDescendants(WM_COLOR_SET_CHANGED);
        OnLookChanged();
    });
}
