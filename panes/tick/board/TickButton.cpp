#include "panes/tick/board/TickButton.h"

#include "ui/style/ColorSet.h"

void CTickButton::Create(CWnd* parent, UINT id, UINT stripId, int pictureWidth)
{
    m_pictures.Create(stripId, pictureWidth, 0, CLR_NONE);
    SetNoFocus();
    CButton::Create("", BS_PUSHBUTTON, {}, parent, id);
}

void CTickButton::SetPicture(int index)
{
    if (std::exchange(m_picture, index) != index)
        Invalidate();
}

void CTickButton::Paint(CDC& dc)
{
    const CRect face = GetClientRect();
    dc.FillSolidRect(face, GetFrameColorSet(this)->GetColor(Color::BG));
    const COLORREF ink = DrawFlatFace(dc, face, GetButtonState());
    m_pictures.DrawTinted(&dc, m_picture, face.Centered(m_pictures.GetImageSize()).TopLeft(), ink);
}
