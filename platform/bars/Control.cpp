/*
 * Measures, paints and runs the items of a tool bar and keeps the list that holds them. A new
 * caption, icon, style or group start asks the bar for another layout, while enabling and ticking
 * just repaint the item's own rectangle. The bar drives the rest: it measures with GetSize, places
 * with SetRect, paints with Draw and hands a press to OnPress, and OnExecute then tells the owner
 * by WM_NOTIFY and, if that returns 0, by WM_COMMAND. Insert sets the link to the bar, so a
 * control must be in a list before it is measured, drawn or executed.
 */
#include "platform/bars/Control.h"

#include "platform/bars/PaintManager.h"
#include "platform/bars/ToolBar.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Scoped.h"
#include "platform/menus/Marks.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int captionMargin = 10;
constexpr int iconMargin = 5;
constexpr int splitArrowWidth = 14;

// Lets ordinary command update handlers work on a control that has no window. What a handler sets
// is passed to the control's own setters, so an unchanged state causes no repaint, and an override
// of SetEnabled is respected.
class CControlUI : public CCmdUI {
public:
    explicit CControlUI(CXTPControl& control)
        : CCmdUI(control.GetID())
        , m_control(control)
    {
        m_pOther = control.GetParent();
    }

    void Enable(BOOL on) override { m_control.SetEnabled(on); }
    void SetCheck(int check) override { m_control.SetChecked(check != 0); }
    void SetText(cstr text) override { m_control.SetCaption(text); }

private:
    CXTPControl& m_control;
};

CXTPPaintManager::State StateOf(const CXTPControl& control)
{
    // These values are matched to the fields of State by position, so their order must follow its
    // declaration.
    return {control.GetSelected() != 0, control.GetPressed() != 0, control.GetChecked() != 0,
            control.GetEnabled() != 0};
}

}  // namespace

void CXTPControl::SetID(UINT id)
{
    m_id = m_iconId = id;
    // The string holds up to three parts: "a\nb\nc" gives description a, tooltip b and caption c.
    // With "a\nb", b is both tooltip and caption, and a single part serves for all three. If there
    // are no parts, the old texts stay, though id and icon have already changed.
    const std::vector<CString> texts = Split(LoadString(id), '\n');
    if (texts.empty())
        return;
    m_description = texts.front();
    m_tooltip = texts[std::min<size_t>(1, texts.size() - 1)];
    m_caption = texts.back();
}

void CXTPControl::SetCaption(cstr caption)
{
    // exchange returns the old caption, so setting the same text again, as an update handler may
    // do repeatedly, starts no layout.
    if (std::exchange(m_caption, caption) != caption)
        DelayLayoutParent();
}

void CXTPControl::SetIconId(UINT id)
{
    if (std::exchange(m_iconId, id) != id)
        DelayLayoutParent();
}

void CXTPControl::SetStyle(XTPButtonStyle style)
{
    m_style = style;
    DelayLayoutParent();
}

void CXTPControl::SetFlags(DWORD flags)
{
    m_flags = flags;
    DelayLayoutParent();
}

void CXTPControl::SetBeginGroup(BOOL separatorBefore)
{
    m_beginGroup = separatorBefore;
    DelayLayoutParent();
}

void CXTPControl::SetEnabled(BOOL enabled)
{
    // Comparing with 0 first makes every nonzero BOOL equal, so 2 after TRUE is no change. A
    // repaint is enough, because the size does not depend on this state.
    if (std::exchange(m_enabled, enabled != 0) != (enabled != 0))
        Redraw();
}

void CXTPControl::SetChecked(BOOL checked)
{
    if (std::exchange(m_checked, checked != 0) != (checked != 0))
        Redraw();
}

void CXTPControl::SetVisible(BOOL visible)
{
    // Changes this one bit and keeps the reasons set by the layout. A control with flags 0x3 goes
    // to 0x2 when shown, and so stays hidden until the bar has room for it.
    SetHideFlags(visible ? m_hideFlags & ~xtpHideGeneric : m_hideFlags | xtpHideGeneric);
}

void CXTPControl::SetHideFlags(DWORD flags)
{
    const DWORD changed = std::exchange(m_hideFlags, flags) ^ flags;
    // the layout itself sets all flags but xtpHideGeneric, and must not start another layout
    if (changed & xtpHideGeneric)
        DelayLayoutParent();
}

void CXTPControl::SetHideFlag(DWORD flag, bool on)
{
    SetHideFlags(on ? m_hideFlags | flag : m_hideFlags & ~flag);
}

BOOL CXTPControl::GetSelected() const
{
    return m_bar && m_bar->IsSelected(*this);
}

BOOL CXTPControl::GetPressed() const
{
    return m_bar && m_bar->IsPressed(*this);
}

void CXTPControl::OnExecute()
{
    // Site and id are read before the notification, because its handler may delete this control.
    // Nothing after NotifySite may touch a member.
    const HWND site = HandleOf(m_bar->GetSite());
    const UINT id = m_id;
    if (NotifySite(CBN_XTP_EXECUTE) == 0)
        SendMessage(site, WM_COMMAND, id);
}

void CXTPControl::OnCalcDynamicSize(bool) {}

CSize CXTPControl::GetSize(CDC*)
{
    return GetFaceSize();
}

void CXTPControl::SetRect(const CRect& rect)
{
    m_rect = rect;
}

void CXTPControl::Draw(CDC* dc)
{
    GetPaintManager().DrawRectangle(dc, m_rect, StateOf(*this));
    DrawFace(*dc, m_rect);
}

bool CXTPControl::OnPress(CPoint)
{
    return false;
}

void CXTPControl::OnUpdateCmdUI(CWnd& target, BOOL disableIfNoHandler)
{
    CControlUI(*this).DoUpdate(&target, disableIfNoHandler);
}

void CXTPControl::AddToOverflowMenu(CMenu& menu)
{
    menu.AppendMenu(MF_STRING, m_id, m_caption);
}

CXTPPaintManager& CXTPControl::GetPaintManager() const
{
    // A control that is not on a bar yet uses the common paint manager.
    return *(m_bar ? m_bar->GetPaintManager() : XTPPaintManager());
}

bool CXTPControl::ShowsIcon() const
{
    // A control whose icon cannot be loaded counts as having none, even with xtpButtonIcon.
    // ShowsCaption then falls back to the text, so a control never shows neither.
    return m_style != xtpButtonCaption
           && !LoadIconPicture(m_iconId, GetPaintManager().GetIconSize(), GetTheme().label).IsEmpty();
}

bool CXTPControl::ShowsCaption() const
{
    return !ShowsIcon() || m_style == xtpButtonIconAndCaption
           || (m_style == xtpButtonAutomatic && m_bar->IsTextBelowIcons());
}

// With a control height of 24 and a caption 50 wide, an icon alone takes 24 x 24, a caption alone
// 50 + 2 * 10 = 70 x 24, and both side by side 24 + 50 + 5 = 79 x 24. With the text below,
// measured in the smaller layout's own font as 50 x 12, it is max(24, 50 + 2 * 5) = 60 wide and 24
// + 12 = 36 high.
CSize CXTPControl::GetFaceSize() const
{
    const CXTPPaintManager& paint = GetPaintManager();
    const int side = paint.GetControlHeight();
    const CString caption = StripMnemonics(m_caption);
    if (!ShowsCaption())
        return {side, side};
    if (!ShowsIcon())
        return {paint.GetRegularFont().GetTextWidth(caption) + 2 * captionMargin, side};
    if (!m_bar->IsTextBelowIcons())
        return {side + paint.GetRegularFont().GetTextWidth(caption) + iconMargin, side};
    const CSize text = GetThemeFont(ThemeFont::PaneTab).GetTextExtent(caption);
    return {std::max(side, text.cx + 2 * iconMargin), side + text.cy};
}

// Must split the rectangle the way GetFaceSize has measured it, and with the same fonts, or
// captions would be cut off. When just the icon or just the caption is shown, it gets the whole
// rectangle and is centred.
void CXTPControl::DrawFace(CDC& dc, const CRect& rect) const
{
    const CXTPPaintManager& paint = GetPaintManager();
    const bool captionBelow = ShowsIcon() && ShowsCaption() && m_bar->IsTextBelowIcons();
    CRect icon = rect, text = rect;
    if (captionBelow)
        text.top = (icon.bottom = rect.top + paint.GetControlHeight()) - 2;
    else if (ShowsIcon() && ShowsCaption())
        text.left = icon.right = rect.left + paint.GetControlHeight();

    if (ShowsIcon())
        DrawIconPicture(dc, m_iconId, icon, paint.GetIconSize(), paint.GetIconColor(StateOf(*this)));
    if (ShowsCaption()) {
        const ScopedFont font(dc, captionBelow ? GetThemeFont(ThemeFont::PaneTab) : paint.GetRegularFont());
        dc.SetTextColor(paint.GetTextColor(StateOf(*this)));
        const UINT alignment = ShowsIcon() && !captionBelow ? DT_LEFT : DT_CENTER;
        dc.DrawText(StripMnemonics(m_caption), text, alignment | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
}

void CXTPControl::Redraw()
{
    // An empty rectangle means the control is hidden or not laid out yet, so there is nothing to
    // repaint.
    if (m_bar && !m_rect.IsRectEmpty())
        m_bar->InvalidateRect(m_rect, FALSE);
}

void CXTPControl::DelayLayoutParent()
{
    if (m_bar)
        m_bar->DelayLayout();
}

LRESULT CXTPControl::NotifySite(int code)
{
    // The notice lives on the stack. That is enough because SendMessage returns only after the
    // handler has finished, but the handler must not keep the pointer.
    NMXTPCONTROL notice{{m_bar->GetSafeHwnd(), m_id, code}, this};
    return SendMessage(HandleOf(m_bar->GetSite()), WM_NOTIFY, m_id, ToParam(&notice));
}

CSize CXTPControlStatic::GetSize(CDC*)
{
    const CXTPPaintManager& paint = GetPaintManager();
    // One margin is enough here, since Draw starts the text at the left edge and the margin just
    // separates it from the next control.
    return {paint.GetRegularFont().GetTextWidth(StripMnemonics(GetCaption())) + iconMargin, paint.GetControlHeight()};
}

void CXTPControlStatic::Draw(CDC* dc)
{
    dc->SetTextColor(GetTheme().label);
    dc->DrawText(StripMnemonics(GetCaption()), GetRect(), DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

CMenu CXTPControlPopup::PrepareMenu()
{
    // Sent, not posted, so the owner has finished filling m_menu before it is returned.
    SendMessage(HandleOf(GetParent()->GetSite()), WM_XTP_INITCOMMANDSPOPUP, 0, ToParam(this));
    return m_menu;
}

CSize CXTPControlPopup::GetSize(CDC*)
{
    return GetFaceSize() + CSize(m_kind == Kind::SplitButton ? splitArrowWidth : 0, 0);
}

void CXTPControlPopup::Draw(CDC* dc)
{
    if (m_kind == Kind::Menu)
        return CXTPControl::Draw(dc);
    const CRect arrow = GetArrowRect();
    GetPaintManager().DrawRectangle(dc, GetRect(), StateOf(*this));
    DrawFace(*dc, {GetRect().TopLeft(), CPoint(arrow.left, arrow.bottom)});
    DrawMark(*dc, Mark::ArrowDown, arrow - CSize(2, 0), GetPaintManager().GetIconColor(StateOf(*this)));
}

bool CXTPControlPopup::OnPress(CPoint point)
{
    // A press beside the arrow is left to the bar, which executes the command on release.
    if (m_kind == Kind::SplitButton && !GetArrowRect().PtInRect(point))
        return false;
    GetParent()->TrackPopup(*this, false);
    return true;
}

void CXTPControlPopup::OnUpdateCmdUI(CWnd& target, BOOL disableIfNoHandler)
{
    // Without an id there is no command to ask about, so the state stays as it was set.
    if (GetID() == 0)
        return;
    // A menu's title has no command handler. It stays enabled all the same, or the menu could never open.
    if (!CControlUI(*this).DoUpdate(&target, disableIfNoHandler && m_kind == Kind::SplitButton) && m_kind == Kind::Menu)
        SetEnabled(TRUE);
}

void CXTPControlPopup::AddToOverflowMenu(CMenu& menu)
{
    CMenu& items = menu.AppendPopup(GetCaption(), PrepareMenu(), GetID());
    if (m_kind == Kind::SplitButton) {
        // Both go in at position 0, so the later one ends up on top: first the button's own
        // command, then the separator, then the items of its menu.
        items.InsertMenu(0, MF_BYPOSITION | MF_SEPARATOR);
        items.InsertMenu(0, MF_BYPOSITION, GetID(), GetCaption());
    }
}

CRect CXTPControlPopup::GetArrowRect() const
{
    return {GetRect().right - splitArrowWidth, GetRect().top, GetRect().right, GetRect().bottom};
}

void CXTPControlCustom::SetEnabled(BOOL enabled)
{
    CXTPControl::SetEnabled(enabled);
    if (CWnd* window = CWnd::FromHandle(m_window))
        window->EnableWindow(enabled);
}

void CXTPControlCustom::SetRect(const CRect& rect)
{
    CXTPControl::SetRect(rect);
    if (CWnd* window = CWnd::FromHandle(m_window)) {
        // The window keeps its fixed size and is centred in the room it gets. It is moved before
        // it is shown, and SW_SHOWNA leaves the activation where it is.
        window->MoveWindow(rect.Centered(m_size));
        window->ShowWindow(rect.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
    }
}

void CXTPControls::Remove(const CXTPControl* control)
{
    const int index = IndexOf(control);
    if (index < 0)
        return;
    // The bar drops its references while the control is still in the list and alive.
    m_bar.Forget(*control);
    // Keeps the control until the end of this function: its windows may still call it while they are destroyed.
    const std::unique_ptr<CXTPControl> removed = std::move(m_controls[index]);
    m_controls.erase(m_controls.begin() + index);
    m_bar.DelayLayout();
}

void CXTPControls::RemoveAll()
{
    while (!m_controls.empty())
        Remove(m_controls.back().get());
}

CXTPControl* CXTPControls::GetAt(int index) const
{
    return index >= 0 && index < GetCount() ? m_controls[index].get() : nullptr;
}

int CXTPControls::IndexOf(const CXTPControl* control) const
{
    const auto found = std::ranges::find(m_controls, control, &std::unique_ptr<CXTPControl>::get);
    return found == m_controls.end() ? -1 : static_cast<int>(found - m_controls.begin());
}

CXTPControl* CXTPControls::FindControl(UINT id) const
{
    // The projection is applied through the unique_ptr. If several controls share an id, the
    // leftmost one is found.
    const auto found = std::ranges::find(m_controls, id, &CXTPControl::GetID);
    return found == m_controls.end() ? nullptr : found->get();
}

void CXTPControls::Insert(std::unique_ptr<CXTPControl> control, UINT id, int before)
{
    // A control that already has this id keeps its texts and icon, so a caption set before adding
    // is not overwritten by the string resource.
    if (control->GetID() != id)
        control->SetID(id);
    control->m_bar = &m_bar;
    // GetAt returns null for atEnd and for other positions out of range, and the control is then
    // appended. With three controls, 1 inserts before the second and 3 appends.
    CXTPControl& added =
        **m_controls.insert(GetAt(before) ? m_controls.begin() + before : m_controls.end(), std::move(control));
    // Called after the control has its bar and its place in the list, because OnAdded may create
    // child windows that need both.
    added.OnAdded();
    m_bar.DelayLayout();
}
