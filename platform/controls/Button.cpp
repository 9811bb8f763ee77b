/*
 * Draws buttons of every kind and turns the mouse and the space bar into clicks. A press sets
 * `m_held`, which follows the mouse while the button has the capture; the release ends in Click,
 * which changes the check by the button's kind and then sends BN_CLICKED. The user sets `m_held`
 * and the program `m_pressed`, and GetButtonState merges both with the check into one look. Paint
 * settles group boxes and owner-drawn buttons first and leaves the others to DrawButton, which
 * draws either a mark with text or a push button's face.
 */
#include "platform/controls/Button.h"

#include "platform/drawing/Icon.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

namespace {

constexpr int pictureGap = 6;  // pixels between a button's picture or check mark and its text
constexpr int disabledAlpha = 90;
constexpr std::string_view menuMark = "▼";

}  // namespace

// WM_LBUTTONDBLCLK goes to the same handler as a press. Otherwise the second of two quick clicks
// would be lost.
const MessageMap CButton::s_messages{&CControl::s_messages,
                                     {
                                         {WM_GETDLGCODE, &CButton::OnGetDlgCode},
                                         {WM_NCHITTEST, &CButton::OnNcHitTest},
                                         {WM_LBUTTONDOWN, &CButton::OnLButtonDown},
                                         {WM_LBUTTONDBLCLK, &CButton::OnLButtonDown},
                                         {WM_MOUSEMOVE, &CButton::OnMouseMove},
                                         {WM_LBUTTONUP, &CButton::OnLButtonUp},
                                         {WM_KEYDOWN, &CButton::OnKeyDown},
                                         {WM_KEYUP, &CButton::OnKeyUp},
                                         {WM_KILLFOCUS, &CButton::OnKillFocus},
                                         {WM_CAPTURECHANGED, &CButton::OnCaptureChanged},
                                     }};

BOOL CButton::Create(cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id)
{
    const DWORD exStyle = (style & BS_TYPEMASK) == BS_GROUPBOX ? WS_EX_TRANSPARENT : 0;
    return CreateEx(exStyle, "Button", text, style | WS_CHILD, rect, parent, id);
}

void CButton::SetCheck(int check)
{
    // std::exchange returns the old value, so setting the same check again causes no repaint. The
    // owner is not told: BN_CLICKED comes from Click alone.
    if (std::exchange(m_check, check) != check)
        Invalidate();
}

void CButton::SetState(BOOL pressed)
{
    m_pressed = pressed;
    Invalidate();
}

void CButton::SetButtonStyle(DWORD kind)
{
    // The kinds are numbers, not flags, so the old one must be cleared: BS_CHECKBOX (2) put on top
    // of BS_AUTORADIOBUTTON (9) would give 0xB, which is BS_OWNERDRAW.
    ModifyStyle(BS_TYPEMASK, kind);
    Invalidate();
}

bool CButton::IsRadioButton() const
{
    return GetButtonStyle() == BS_RADIOBUTTON || GetButtonStyle() == BS_AUTORADIOBUTTON;
}

void CButton::SetBitmap(const CBitmap& picture)
{
    m_picture = picture;
    Invalidate();
}

void CButton::SetColors(std::optional<ButtonColors> colors)
{
    if (std::exchange(m_colors, colors) != colors)
        Invalidate();
}

CSize CButton::GetIdealSize() const
{
    const int text = GetFont()->GetTextWidth(StripMnemonics(GetWindowText()));
    if (HasMark())
        return {checkMarkSize + pictureGap + text + 2 * Measure::cellPadding, Measure::row};
    const int picture = GetPictureSize().cx;
    return {text + picture + (picture && text ? pictureGap : 0) + 2 * Measure::groupGap, Measure::control};
}

void CButton::Click()
{
    if (!IsWindowEnabled())
        return;
    switch (GetButtonStyle()) {
    case BS_AUTOCHECKBOX: SetCheck(m_check == BST_UNCHECKED ? BST_CHECKED : BST_UNCHECKED); break;
    case BS_AUTO3STATE: SetCheck((m_check + 1) % (BST_INDETERMINATE + 1)); break;
    case BS_AUTORADIOBUTTON:
        // The group includes this button, so it is unchecked here too. SetCheck must therefore
        // come afterwards.
        UncheckOthersOfGroup();
        SetCheck(BST_CHECKED);
        break;
    default: break;
    }
    // Sent after the change, so that the owner's handler reads the new check from GetCheck.
    Tell(BN_CLICKED);
}

CButton::Content CButton::PlaceContent(const CRect& face) const
{
    const CSize picture = GetPictureSize();
    const int textWidth = GetFont()->GetTextWidth(StripMnemonics(GetWindowText()));
    if (textWidth == 0)
        return {face.Centered(picture), {}};

    CRect rest = face.Deflated(2, 0);
    const int lead = picture.cx > 0 ? picture.cx + pictureGap : 0;
    // Example: `rest` is 96 wide, the picture 16 and the text 40. Then `lead` is 22 and `spare`
    // 34, so centred content starts 17 pixels in. If the text is too wide, `spare` is 0 and the
    // content starts at the left edge.
    const int spare = std::max(rest.Width() - lead - textWidth, 0);
    const int margin = std::min(spare, Measure::cellPadding);
    // BS_CENTER is BS_LEFT and BS_RIGHT together, so it serves as the mask. Neither bit means
    // centred, just as both do.
    const DWORD side = GetStyle() & BS_CENTER;
    rest.left += side == BS_LEFT ? margin : side == BS_RIGHT ? spare - margin : spare / 2;
    const CRect pictureRect = CRect(rest.left, rest.top, rest.left + picture.cx, rest.bottom).Centered(picture);
    rest.left += lead;
    return {pictureRect, rest};
}

ControlState CButton::GetButtonState() const
{
    ControlState state = GetControlState();
    // A checked button without a mark, such as one with BS_PUSHLIKE, shows its check by looking
    // pressed.
    state.pressed = m_held || m_pressed || (m_check != BST_UNCHECKED && !HasMark());
    // A question that takes named answers only keeps all keys to itself. Its buttons show no focus: Enter presses none.
    state.focused = state.focused && !(GetParent()->SendMessage(WM_GETDLGCODE) & DLGC_WANTALLKEYS);
    return state;
}

DRAWITEMSTRUCT CButton::DescribeButton(CDC& dc) const
{
    DRAWITEMSTRUCT item = DescribeItem(dc, ODT_BUTTON, GetClientRect());
    item.itemState |= (m_held || m_pressed ? ODS_SELECTED : 0) | (m_check ? ODS_CHECKED : 0)
                      | (HasFocus() ? ODS_FOCUS : 0) | (IsHot() ? ODS_HOTLIGHT : 0);
    return item;
}

void CButton::DrawButton(CDC& dc, const CRect& rect)
{
    const ScopedState state(dc);
    dc.SetBkMode(TRANSPARENT);
    HasMark() ? DrawMarkAndText(dc, rect) : DrawPushButton(dc, rect);
}

void CButton::Paint(CDC& dc)
{
    // A group box returns before FillGround, so the area that it surrounds is not filled.
    if (GetButtonStyle() == BS_GROUPBOX)
        return DrawGroupBox(dc, GetClientRect(), GetWindowText(),
                            IsWindowEnabled() ? GetTheme().label : GetTheme().faint);
    FillGround(dc, CTLCOLOR_BTN);
    if (GetButtonStyle() == BS_OWNERDRAW)
        return AskOwnerToDraw(DescribeButton(dc));
    DrawButton(dc, GetClientRect());
}

UINT CButton::OnGetDlgCode()
{
    switch (GetButtonStyle()) {
    case BS_GROUPBOX: return DLGC_STATIC;
    case BS_DEFPUSHBUTTON: return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
    case BS_PUSHBUTTON:
    case BS_OWNERDRAW: return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
    default: return DLGC_BUTTON | (IsRadioButton() ? DLGC_RADIOBUTTON : 0);
    }
}

LRESULT CButton::OnNcHitTest(CPoint screen)
{
    return GetButtonStyle() == BS_GROUPBOX ? HTTRANSPARENT : CControl::OnNcHitTest(screen);
}

void CButton::OnLButtonDown(UINT, CPoint)
{
    // The handle is kept because SetFocus runs the focus handlers of other windows, and one of
    // them may destroy this button.
    const HWND self = m_hWnd;
    if (m_takesFocus)
        SetFocus();
    // SetFocus may have made a field refuse its entry and take the focus back. The press on this button then does not
    // count.
    if (!IsWindow(self) || (m_takesFocus && !HasFocus()))
        return;
    SetCapture();
    SetHeld(true);
}

void CButton::OnMouseMove(UINT, CPoint point)
{
    if (HasCapture())
        SetHeld(GetClientRect().PtInRect(point));
}

void CButton::OnLButtonUp(UINT, CPoint point)
{
    // Without the capture, the press did not count or was broken off, so the release is no click.
    if (!HasCapture())
        return;
    ReleaseCapture();
    SetHeld(false);
    if (GetClientRect().PtInRect(point))
        Click();
}

// OnKeyDown presses the button by the space bar. Repeats of a held key do nothing: the key may have clicked already, or
// been pressed in another window.
void CButton::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    if (key != VK_SPACE)
        CControl::OnKeyDown(key, repeat, flags);
    else if (!(flags & KF_REPEAT))
        SetHeld(true);
}

void CButton::OnKeyUp(UINT key, UINT repeat, UINT flags)
{
    // `m_held` is false if the key went down in another window or the focus was lost meanwhile.
    // The release then does not click.
    if (key != VK_SPACE || !m_held)
        return CControl::OnKeyUp(key, repeat, flags);
    SetHeld(false);
    Click();
}

bool CButton::HasMark() const
{
    const DWORD kind = GetButtonStyle();
    // The range from 2 to 9 also contains BS_GROUPBOX (7), but Paint has dealt with that kind
    // before it calls DrawButton.
    return kind >= BS_CHECKBOX && kind <= BS_AUTORADIOBUTTON && !HasStyle(BS_PUSHLIKE);
}

CSize CButton::GetPictureSize() const
{
    if (!m_picture.IsEmpty())
        return m_picture.GetSize();
    const int size = GetIconId() ? Measure::smallIcon : 0;
    return {size, size};
}

void CButton::SetHeld(bool held)
{
    if (std::exchange(m_held, held) != held)
        Invalidate();
}

void CButton::UncheckOthersOfGroup()
{
    for (CWnd* sibling : GetControlGroup(*this)) {
        if (auto* button = dynamic_cast<CButton*>(sibling); button && button->GetButtonStyle() == BS_AUTORADIOBUTTON)
            button->SetCheck(BST_UNCHECKED);
    }
}

void CButton::DrawPushButton(CDC& dc, const CRect& rect)
{
    const ControlState state = GetButtonState();
    std::optional<ButtonColors> filled = m_colors;
    // Colours from SetColors win over the accent of the default button. With either of them the
    // face is filled, even if the button is flat.
    if (!filled && GetButtonStyle() == BS_DEFPUSHBUTTON)
        filled = {GetTheme().accent, GetTheme().panel};
    const COLORREF ink = IsFlat() && !filled ? DrawFlatFace(dc, rect, state) : DrawButtonFace(dc, rect, state, filled);

    const Content content = PlaceContent(rect);
    if (!m_picture.IsEmpty())
        dc.DrawBitmap(m_picture, content.picture, {CPoint(), m_picture.GetSize()}, state.enabled ? 255 : disabledAlpha);
    else if (GetIconId())
        DrawIconPicture(dc, GetIconId(), content.picture, content.picture.Width(), ink);
    dc.SetTextColor(ink);
    if (HasStyle(BS_MULTILINE))
        DrawCaption(dc, rect, DT_CENTER);
    else if (!content.text.IsRectEmpty())
        DrawCaption(dc, content.text, DT_LEFT);
}

void CButton::DrawMarkAndText(CDC& dc, const CRect& rect)
{
    const ControlState state = GetButtonState();
    CRect text = rect;
    const CRect mark = TakeLeft(text, checkMarkSize);
    IsRadioButton() ? DrawRadioMark(dc, mark, m_check != BST_UNCHECKED, state)
                    : DrawCheckMark(dc, mark, m_check, state);
    text.left += pictureGap;
    DrawCaption(dc, text, DT_LEFT);
    if (!state.focused)
        return;
    const int width = dc.GetTextExtent(StripMnemonics(GetWindowText())).cx;
    // The frame fits the words, not the whole rectangle, and `& rect` cuts off padding that would
    // reach beyond it. Without text the frame surrounds the mark.
    DrawFocusFrame(dc, width > 0 ? TakeLeft(text, width).Inflated(Measure::cellPadding, 0) & rect : mark);
}

void CButton::DrawCaption(CDC& dc, CRect rect, UINT alignment)
{
    const CString text = GetWindowText();
    if (!HasStyle(BS_MULTILINE)) {
        // Draws `menuMark` at the end of the text like the arrow of a drop-down list. The character of the font would
        // look heavier.
        const CString words = text.ends_with(menuMark) ? text.Left(text.size() - menuMark.size()) : text;
        dc.DrawText(words, rect, DT_ONE_LINE | alignment);
        if (words.size() < text.size()) {
            // This counts on DT_LEFT, which the callers pass for a caption of one line.
            rect.left += dc.GetTextExtent(StripMnemonics(words)).cx;
            DrawChevron(dc, TakeLeft(rect, dc.GetTextExtent(menuMark).cx), Direction::Down, dc.GetTextColor());
        }
        return;
    }
    CRect needed = rect;
    // DT_CALCRECT only measures. A text 26 high in a rectangle of 40 starts 7 pixels lower; one
    // that is too high starts at the top.
    rect.top += std::max(rect.Height() - dc.DrawText(text, &needed, DT_WORDBREAK | DT_CALCRECT), 0) / 2;
    dc.DrawText(text, rect, DT_WORDBREAK | alignment);
}

std::vector<CWnd*> GetControlGroup(const CWnd& control)
{
    std::vector<CWnd*> group;
    bool found = false;
    for (CWnd* sibling = control.GetWindow(GW_HWNDFIRST); sibling; sibling = sibling->GetNextWindow()) {
        // Example: siblings A, B, C and D, with WS_GROUP on A and C. For D, the list restarts at C
        // and gives C and D; for B, it stops at C and gives A and B. `found` is still false when
        // the control itself has WS_GROUP, so the control begins its own group.
        if (sibling->GetStyle() & WS_GROUP) {
            if (found)
                break;
            group.clear();
        }
        group.push_back(sibling);
        found = found || sibling == &control;
    }
    return group;
}
