#include "platform/controls/XTButton.h"
#include "platform/menus/Menu.h"

DWORD CXTButton::SetXButtonStyle(DWORD style, BOOL redraw)
{
    if (redraw)
        Invalidate();
    return std::exchange(m_xStyle, style);
}

CString CXTButton::GetButtonText(BOOL withoutMnemonic) const
{
    return withoutMnemonic ? StripMnemonics(GetWindowText()) : GetWindowText();
}

void CXTButton::SetTextAndImagePos(CPoint image, CPoint text, BOOL redraw)
{
    m_places = {image, text};
    if (redraw)
        Invalidate();
}

CButton::Content CXTButton::PlaceContent(const CRect& face) const
{
    Content content = CButton::PlaceContent(face);
    if (m_places) {
        content.picture.MoveToXY(m_places->image.x, m_places->image.y);
        content.text = {m_places->text, CPoint(face.right, m_places->text.y + GetFont()->GetHeight())};
    }
    return content;
}

void CXTButton::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_BTN);
    DRAWITEMSTRUCT item = DescribeButton(dc);
    DrawItem(&item);
}
