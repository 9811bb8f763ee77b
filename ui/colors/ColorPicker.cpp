/*
 * Shows a colour on a button and lets the palette change it. Mouse and keys both lead to DropDown,
 * whose callback stores the choice before it tells the parent, so GetColor already returns the new
 * colour in the parent's handler. SetColor alone tells nobody.
 */
#include "ui/colors/ColorPicker.h"

#include "platform/dialogs/DataExchange.h"
#include "platform/drawing/Theme.h"

const MessageMap CComClrBtn::s_messages{&CControl::s_messages,
                                        {
                                            {WM_LBUTTONDOWN, &CComClrBtn::OnLButtonDown},
                                            {WM_KEYDOWN, &CComClrBtn::OnKeyDown},
                                            {WM_GETDLGCODE, &CComClrBtn::OnGetDlgCode},
                                            {WM_KILLFOCUS, &CComClrBtn::OnKillFocus},
                                        }};

void CComClrBtn::SetColor(COLORREF color)
{
    m_color = color;
    Invalidate();
}

void CComClrBtn::Paint(CDC& dc)
{
    constexpr int arrowWidth = 18, inset = 5;
    const COLORREF ink = DrawButtonFace(dc, GetClientRect(), GetControlState());
    CRect swatch = GetClientRect().Deflated(inset, inset);
    DrawChevron(dc, TakeRight(swatch, arrowWidth), Direction::Down, ink);
    // CLR_DEFAULT isn't a colour that can be painted, so the default stands in for it, or black if
    // none is set.
    const COLORREF shown = m_color == CLR_DEFAULT ? m_defaultColor.value_or(0) : m_color;
    DrawSwatch(dc, swatch, IsWindowEnabled() ? shown : GetTheme().panel);
}

void CComClrBtn::OnLButtonDown()
{
    SetFocus();
    DropDown();
}

void CComClrBtn::OnKeyDown(UINT key)
{
    if (key == VK_SPACE || key == VK_DOWN || key == VK_F4)
        DropDown();
}

UINT CComClrBtn::OnGetDlgCode()
{
    // Without this, a dialog would use the arrow keys to move the focus, and VK_DOWN would not
    // open the palette.
    return DLGC_WANTARROWS;
}

void CComClrBtn::DropDown()
{
    m_popup.Open(*this, GetClientRect(), {{}, m_color, m_defaultColor}, [this](std::optional<COLORREF> choice) {
        if (choice)
            SetColor(*choice);
        Tell(choice ? CPN_XT_SELENDOK : CPN_XT_SELENDCANCEL);
    });
}

void CVelColorPicker::SetDefaultColor(COLORREF color)
{
    m_defaultColor = color;
    Invalidate();
}

void DDX_XTColorPicker(CDataExchange* exchange, int id, CComClrBtn& picker, COLORREF& color)
{
    // Has to come first: SetColor invalidates the picker, which needs its window by then.
    DDX_Control(exchange, id, picker);
    if (exchange->m_bSaveAndValidate)
        color = picker.GetColor();
    else
        picker.SetColor(color);
}
