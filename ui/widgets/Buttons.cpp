/*
 * Draws buttons with tinted pictures, with a colour pair for two states, or with an arrow that
 * opens a menu. Each class replaces only part of the drawing or input of CXTButton and hands the
 * rest back to it, for instance while no pictures are loaded or no colours are set.
 */
#include "ui/widgets/Buttons.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr int arrowWidth = 18;

}  // namespace

// Returns FALSE if `image` is not in the strip, but stores it all the same.
BOOL CVELIconButton::InitBitmap(UINT stripId, int pictureWidth, int image)
{
    m_images.Create(stripId, pictureWidth, 0, CLR_NONE);
    m_image = image;
    Invalidate();
    return image >= 0 && image < GetImageCount();
}

void CVELIconButton::SetImage(int image)
{
    // std::exchange returns the old index, so the button is repainted only if the picture really
    // changes.
    if (std::exchange(m_image, image) != image)
        Invalidate();
}

void CVELIconButton::DrawItem(DRAWITEMSTRUCT* item)
{
    if (GetImageCount() == 0)
        return CXTButton::DrawItem(item);
    const CRect& face = item->rcItem;
    const COLORREF ink = IsFlat() ? DrawFlatFace(*item->pDC, face, GetButtonState())
                                  : DrawButtonFace(*item->pDC, face, GetButtonState());
    m_images.DrawTinted(item->pDC, GetShownImage(), face.Centered(m_images.GetImageSize()).TopLeft(), ink);
}

int CVELTwoStateBtn::GetShownImage() const
{
    // With exactly two pictures, the checked state is the index: 0 or 1. With any other number,
    // the picture that was set is shown.
    return GetImageCount() == 2 ? GetChecked() : CVELIconButton::GetShownImage();
}

void CVELTwoStateTextBtn::SetStateColors(Colors on, Colors off)
{
    m_onAndOff = {on, off};
    Invalidate();
}

void CVELTwoStateTextBtn::DrawItem(DRAWITEMSTRUCT* item)
{
    if (!m_onAndOff || !IsWindowEnabled())
        return CXTButton::DrawItem(item);
    CDC& dc = *item->pDC;
    const Colors& colors = GetButtonState().pressed ? m_onAndOff->first : m_onAndOff->second;
    dc.FillSolidRect(item->rcItem, IsHot() ? Lighter(colors.face) : colors.face);
    dc.FrameSolidRect(item->rcItem, colors.border);
    dc.SetTextColor(colors.text);
    dc.DrawText(GetWindowText(), item->rcItem, DT_ONE_LINE | DT_CENTER);
    if (HasFocus())
        DrawFocusFrame(dc, item->rcItem.Deflated(1, 1));
}

// In a quick series of clicks, Windows sends a double-click message in place of every second
// press, so both go to the same handler.
const MessageMap CCoolBtn::s_messages{&CXTButton::s_messages,
                                      {
                                          {WM_LBUTTONDOWN, &CCoolBtn::OnLButtonDown},
                                          {WM_LBUTTONDBLCLK, &CCoolBtn::OnLButtonDown},
                                          {WM_KEYDOWN, &CCoolBtn::OnKeyDown},
                                      }};

void CCoolBtn::DrawItem(DRAWITEMSTRUCT* item)
{
    CXTButton::DrawItem(item);
    // A copy, from which the strip for the arrow is taken.
    CRect face = item->rcItem;
    DrawChevron(*item->pDC, TakeRight(face, arrowWidth), Direction::Down,
                IsWindowEnabled() ? GetTheme().label : GetTheme().faint);
}

CButton::Content CCoolBtn::PlaceContent(const CRect& face) const
{
    // Keeps the text clear of the arrow. The padding is added back because the arrow's strip
    // already leaves a gap: a face 100 wide keeps 82 plus the padding.
    return CXTButton::PlaceContent({face.left, face.top, face.right - arrowWidth + Measure::cellPadding, face.bottom});
}

void CCoolBtn::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    key == VK_SPACE ? OpenMenu() : CXTButton::OnKeyDown(key, repeat, flags);
}

void CCoolBtn::OpenMenu()
{
    const CRect button = GetWindowRect();
    const CMenu menu = m_menu;  // a copy, because the button may be destroyed while the menu is open
    // Nothing may use a member after this call, for the same reason.
    menu.TrackPopupMenu(TPM_LEFTALIGN, button.left, button.bottom, GetOwner());
}
