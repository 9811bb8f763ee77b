#include "ui/widgets/OwnerDrawCaptionDlg.h"

#include "platform/drawing/ImageList.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDB_PINS = 25147;
constexpr int unpinnedImage = 0, pinnedImage = 2;

}  // namespace

const MessageMap COwnerDrawCaptionDlg::s_messages{&CXTResizeDialog::s_messages,
                                                  {
                                                      {WM_NCPAINT, &COwnerDrawCaptionDlg::OnNcPaint},
                                                      {WM_NCLBUTTONDOWN, &COwnerDrawCaptionDlg::OnNcLButtonDown},
                                                      {WM_NCLBUTTONDBLCLK, &COwnerDrawCaptionDlg::OnNcLButtonDown},
                                                  }};

void COwnerDrawCaptionDlg::SetPinned(bool pinned)
{
    m_pinned = pinned;
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME);
}

CRect COwnerDrawCaptionDlg::GetCaptionRect() const
{
    CRect client = GetClientRect();
    ClientToScreen(&client);
    client.OffsetRect(-GetWindowRect().left, -GetWindowRect().top);
    return {client.left, client.left, client.right, client.top};
}

CRect COwnerDrawCaptionDlg::GetPinRect() const
{
    if (!m_pinned)
        return {};
    CRect caption = GetCaptionRect();
    const int buttonWidth = GetSystemMetrics(SM_CXSIZE);
    if (GetStyle() & WS_SYSMENU)
        // The close button is at the right end of the title bar, so the pin goes beside it.
        caption.right -= buttonWidth;
    return TakeRight(caption, buttonWidth);
}

void COwnerDrawCaptionDlg::DrawTitleBarDetail(CDC& dc)
{
    CImageList pins;
    if (!m_pinned || !pins.Create(IDB_PINS, Measure::smallIcon, 0, CLR_NONE))
        return;
    // Clears the area of the pin, because a long title may reach into it.
    dc.FillSolidRect(GetPinRect(), GetTheme().panel);
    pins.DrawTinted(&dc, IsPinned() ? pinnedImage : unpinnedImage, GetPinRect().Centered(pins.GetImageSize()).TopLeft(),
                    IsPinned() ? GetTheme().accent : GetTheme().label);
}

BOOL COwnerDrawCaptionDlg::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.dwExStyle |= WS_EX_OWNCAPTION;
    return CXTResizeDialog::PreCreateWindow(cs);
}

void COwnerDrawCaptionDlg::OnNcPaint()
{
    Default();
    CWindowDC dc(this);
    DrawTitleBarDetail(dc);
}

void COwnerDrawCaptionDlg::OnNcLButtonDown(UINT, CPoint screen)
{
    if ((GetPinRect() + GetWindowRect().TopLeft()).PtInRect(screen))
        OnPinClicked();
    else
        Default();
}
