/*
 * Arranges controls along a bar, draws them, and turns mouse input into commands, open menus or a
 * drag of the whole bar. RecalcBarLayout gives each control a rectangle, which OnPaint and HitTest
 * then rely on; controls that find no room are offered in an overflow menu. Changes usually go
 * through DelayLayout, which posts one layout for several of them. m_hot, m_pressed and m_popped
 * point into m_controls without owning anything, so Forget must clear them for a control that goes
 * away. The menu bar at the end fills the same machinery from a menu.
 */
#include "platform/bars/ToolBar.h"

#include "platform/bars/BarLayout.h"
#include "platform/bars/CommandBars.h"
#include "platform/bars/PaintManager.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/menus/Marks.h"
#include "platform/menus/MenuTracker.h"
#include "platform/resources/MenuTemplate.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int dragThreshold = 8;
constexpr int outlineThickness = 2;

// True for a control that stands on the bar, or in its overflow menu when the bar is too short.
bool HasPlace(const CXTPControl& control)
{
    // xtpHideWrap has to be masked out: otherwise a control once moved to the overflow menu would
    // not be measured again and could not return when the bar grows.
    return (control.GetHideFlags() & ~xtpHideWrap) == xtpNoHide;
}

}  // namespace

// A double click takes the same path as a press, so the second of two quick clicks on a button
// counts as well.
const MessageMap CXTPToolBar::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_PAINT, &CXTPToolBar::OnPaint},
                                             {WM_SIZE, &CXTPToolBar::RecalcBarLayout},
                                             {WM_MOUSEMOVE, &CXTPToolBar::OnMouseMove},
                                             {WM_MOUSELEAVE, &CXTPToolBar::OnMouseLeave},
                                             {WM_LBUTTONDOWN, &CXTPToolBar::OnLButtonDown},
                                             {WM_LBUTTONDBLCLK, &CXTPToolBar::OnLButtonDown},
                                             {WM_LBUTTONUP, &CXTPToolBar::OnLButtonUp},
                                             {WM_CONTEXTMENU, &CXTPToolBar::OnContextMenu},
                                             {WM_CAPTURECHANGED, &CXTPToolBar::OnCaptureChanged},
                                             {WM_IDLEUPDATECMDUI, &CXTPToolBar::OnUpdateCmdUI},
                                         }};

CXTPToolBar::CXTPToolBar()
    : m_tips(std::make_unique<CToolTipCtrl>())
{
}

CXTPToolBar::~CXTPToolBar()
{
    // With m_commandBars cleared first, nothing that the removal sets off in this bar can reach
    // the command bars. The controls go here, while the other members still exist.
    m_commandBars = nullptr;
    m_controls.RemoveAll();
}

BOOL CXTPToolBar::CreateToolBar(DWORD style, CWnd* parent, UINT id)
{
    m_barId = id;
    m_visible = style & WS_VISIBLE;
    if (!Create("ToolBar", "", style | WS_CHILD, {}, parent, id) || !m_tips->Create(this))
        return FALSE;
    m_tips->AddHitTestTool(this);
    return TRUE;
}

BOOL CXTPToolBar::LoadToolBar(UINT resourceId)
{
    const auto ids = LoadToolBarTemplate(resourceId);
    if (m_title.empty())
        m_title = LoadString(resourceId);
    return ids && SetButtons(*ids);
}

BOOL CXTPToolBar::SetButtons(std::span<const UINT> ids)
{
    // An id of 0 is no control but marks the next one as the beginning of a group. Zeros in a row
    // count once, and a trailing zero has no effect.
    m_controls.RemoveAll();
    bool beginsGroup = false;
    for (const UINT id : ids) {
        if (id == 0) {
            beginsGroup = true;
            continue;
        }
        const int first = m_controls.GetCount();
        CREATECONTROLSTRUCT create;
        create.pCommandBar = this;
        create.nID = id;
        // The site may put its own control into `create`, choose a style or have the id skipped.
        OnCreateControl(create);
        if (!create.skip) {
            CXTPControl* control =
                create.pControl ? m_controls.Add(std::move(create.pControl), id) : m_controls.AddButton(id);
            if (create.buttonStyle != xtpButtonAutomatic)
                control->SetStyle(create.buttonStyle);
        }
        // If nothing was added for this id, beginsGroup stays set for the next one: in {10, 0, 11,
        // 12} with 11 skipped, the group begins at 12.
        if (m_controls.GetAt(first) && std::exchange(beginsGroup, false))
            m_controls.GetAt(first)->SetBeginGroup(TRUE);
    }
    return TRUE;
}

CWnd* CXTPToolBar::GetSite() const
{
    return m_commandBars ? m_commandBars->GetSite() : GetOwner();
}

void CXTPToolBar::SetVisible(BOOL visible)
{
    if (std::exchange(m_visible, visible != 0) == (visible != 0))
        return;
    // In a frame the window is not shown or hidden here; the frame layout is computed anew
    // instead.
    if (m_commandBars)
        m_commandBars->RecalcFrameLayout();
    else
        ShowWindow(visible ? SW_SHOWNA : SW_HIDE);
}

void CXTPToolBar::ShowTextBelowIcons(BOOL below)
{
    m_textBelowIcons = below;
    DelayLayout();
}

CXTPPaintManager* CXTPToolBar::GetPaintManager() const
{
    // Setting a null manager returns the bar to the shared one.
    return m_paintManager ? m_paintManager.get() : XTPPaintManager();
}

void CXTPToolBar::SetPaintManager(std::unique_ptr<CXTPPaintManager> manager)
{
    m_paintManager = std::move(manager);
    DelayLayout();
}

CSize CXTPToolBar::CalcBarSize()
{
    // The size has room for all controls that have a place, including those now in the overflow
    // menu. An upright bar swaps the two measures.
    int thickness = 0;
    const int length = NeededLength(MeasureControls(GetShownControls(), thickness));
    const CRect border = GetToolBarBorder();
    const CSize inside = IsUpright() ? CSize(thickness, length) : CSize(length, thickness);
    return inside + CSize(border.left + border.right, border.top + border.bottom);
}

void CXTPToolBar::DelayLayout()
{
    // The flag merges several changes into one posted call. Without a window it stays false, so
    // that a later change can still post.
    if (GetSafeHwnd() && !std::exchange(m_layoutPending, true))
        PostCall(GetSafeHwnd(), [this] { LayOutIfPending(); });
}

void CXTPToolBar::RecalcBarLayout()
{
    const CRect border = GetToolBarBorder();
    CRect inside = GetClientRect();
    inside.DeflateRect(border.left, border.top, border.right, border.bottom);
    // Maps a distance along the bar to a rectangle that fills its thickness. If `inside` begins at
    // left 8, start 10 and length 24 give 18 to 42 on a lying bar; on an upright one the start
    // counts from the top.
    const auto rectOf = [&](int start, int length) {
        return IsUpright() ? CRect(inside.left, inside.top + start, inside.right, inside.top + start + length)
                           : CRect(inside.left + start, inside.top, inside.left + start + length, inside.bottom);
    };

    const std::vector<CXTPControl*> shown = GetShownControls();
    int thickness = 0;
    std::vector<BarSlot> slots = MeasureControls(shown, thickness);
    // A negative result means that no overflow button is needed. A slot with a negative start
    // found no room.
    const int overflowStart = ArrangeSlots(slots, IsUpright() ? inside.Height() : inside.Width());
    m_overflowButton = overflowStart < 0 ? CRect() : rectOf(overflowStart, barOverflowLength);
    for (size_t index = 0; index < shown.size(); ++index) {
        // The flag is also cleared here, which brings a control back from the overflow menu.
        shown[index]->SetHideFlag(xtpHideWrap, slots[index].start < 0);
        if (slots[index].start >= 0)
            shown[index]->SetRect(rectOf(slots[index].start, slots[index].length));
    }
    // Without this a control that left the bar would keep its old rectangle, and would still be
    // drawn and hit there.
    for (const auto& control : m_controls) {
        if (!control->IsVisible())
            control->SetRect({});
    }
    Invalidate(FALSE);
}

void CXTPToolBar::OnUpdateCmdUI()
{
    CWnd* site = GetSite();
    if (!site || !m_visible)
        return;
    // The count is read anew in each round, so the loop copes with a list that changes during an
    // update.
    for (int index = 0; index < m_controls.GetCount(); ++index) {
        if (CXTPControl* control = m_controls.GetAt(index); !(control->GetFlags() & xtpFlagManualUpdate))
            control->OnUpdateCmdUI(*site, m_commandBars != nullptr);
    }
}

// Runs one menu after another until the user picks a command or leaves. Track returns when a menu
// closes, and its outcome tells whether to go on to the next or previous menu, or to the one under
// the pointer.
void CXTPToolBar::TrackPopup(CXTPControlPopup& first, bool byKeyboard)
{
    const HWND self = GetSafeHwnd(), site = HandleOf(GetSite());
    // Takes a screen point and gives the menu there that could open instead of the current one. It
    // serves the tracker while a menu is open and the loop after it has closed. The window is
    // checked before any member is touched.
    const auto menuAt = [this, self](CPoint point) -> CXTPControlPopup* {
        if (!IsWindow(self))
            return nullptr;
        ScreenToClient(&point);
        auto* popup = dynamic_cast<CXTPControlPopup*>(HitTest(point));
        return popup && popup != m_popped && popup->GetKind() == CXTPControlPopup::Kind::Menu && popup->GetEnabled()
                   ? popup
                   : nullptr;
    };

    MenuOutcome outcome;
    for (CXTPControlPopup* popup = &first; popup;) {
        SetHot(nullptr);
        m_popped = popup;
        Invalidate(FALSE);
        // A popup that has no room on the bar opens its menu from the overflow button.
        MenuRequest request{popup->IsVisible() ? popup->GetRect() : m_overflowButton, 0, site, byKeyboard, {}};
        ClientToScreen(&request.anchor);
        if (popup->GetKind() == CXTPControlPopup::Kind::Menu)
            request.reachesNeighbour = menuAt;
        outcome = CMenuTracker(std::move(request)).Track(popup->PrepareMenu());
        // The bar may have been destroyed while the menu was open. From then on its members must
        // not be used, so this test comes first.
        if (!IsWindow(self))
            return;

        using enum MenuOutcome::Kind;
        byKeyboard = outcome.kind == ToNext || outcome.kind == ToPrevious;
        if (byKeyboard && m_popped)  // m_popped is null if the bar's controls were replaced while the menu was open
            popup = NextPopup(*m_popped, outcome.kind == ToNext ? 1 : -1);
        else
            popup = outcome.kind == ToPointer ? menuAt(outcome.pointer) : nullptr;
    }
    m_popped = nullptr;
    Invalidate(FALSE);
    // Posted, not sent: the command is handled after this function has ended, so it may rebuild or
    // destroy the bar.
    if (outcome.command)
        ::PostMessage(site, WM_COMMAND, outcome.command);
}

bool CXTPToolBar::IsPressed(const CXTPControl& control) const
{
    // A control whose menu is open looks pressed wherever the pointer is. A held button looks
    // pressed only while the pointer is over it.
    return &control == m_popped || (&control == m_pressed && &control == m_hot);
}

// Sending waits for the site's answer, so `create` is filled in when SetButtons reads it.
void CXTPToolBar::OnCreateControl(CREATECONTROLSTRUCT& create)
{
    ::SendMessage(HandleOf(GetSite()), WM_XTP_BEFORECREATECONTROL, 0, ToParam(&create));
}

CRect CXTPToolBar::GetToolBarBorder() const
{
    // `across` centres a button in the thickness of the bar: measures of 32 and 24 would give 4.
    // The result holds four border widths, not a place; `lead` applies only to the end where the
    // controls begin.
    constexpr int across = (Measure::toolBar - Measure::toolButton) / 2, lead = 8;
    return IsUpright() ? CRect(across, lead, across, across) : CRect(lead, across, across, across);
}

INT_PTR CXTPToolBar::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const CXTPControl* control = HitTest(point);
    // A tip that would merely repeat the visible caption is left out.
    if (!control || control->GetTooltip().empty()
        || (control->ShowsCaption() && control->GetTooltip() == control->GetCaption()))
        return -1;
    *info = {GetSafeHwnd(), control->GetID(), control->GetRect(), control->GetTooltip()};
    return control->GetID();
}

void CXTPToolBar::OnBarContextMenu(CPoint screenPoint)
{
    if (m_commandBars)
        m_commandBars->ContextMenu(this, screenPoint);
    else
        Default();
}

void CXTPToolBar::OnPaint()
{
    CPaintDC dc(this);
    CXTPPaintManager& paint = *GetPaintManager();
    paint.FillCommandBarEntry(&dc, GetClientRect());
    dc.SetBkMode(TRANSPARENT);
    dc.SetFont(paint.GetRegularFont());

    bool isFirst = true;
    for (const auto& control : m_controls) {
        const CRect rect = control->GetRect();
        if (rect.IsRectEmpty())
            continue;
        // The exchange runs for each control that has a rectangle, so the first one gets no
        // separator even if it begins a group.
        if (!std::exchange(isFirst, false) && control->GetBeginGroup()) {
            const CRect gap = IsUpright() ? CRect(rect.left, rect.top - barGroupGap, rect.right, rect.top)
                                          : CRect(rect.left - barGroupGap, rect.top, rect.left, rect.bottom);
            paint.DrawSeparator(&dc, gap, IsUpright());
        }
        if (dc.RectVisible(rect))
            control->Draw(&dc);
    }
    if (!m_overflowButton.IsRectEmpty())
        DrawMark(dc, Mark::More, m_overflowButton, paint.GetIconColor({}));
}

void CXTPToolBar::OnMouseMove(UINT, CPoint point)
{
    if (m_dragStart) {
        // The bar stays where it is during a drag and only the outline moves, so the distance from
        // the grip is also the outline's offset from the bar.
        const CSize moved = point - *m_dragStart;
        // 5 right and 3 down make 8, which is not yet a drag; 5 and 4 are. Once the outline is
        // visible it follows each move, even back to the start.
        if (!m_dragOutline.IsRectEmpty() || std::abs(moved.cx) + std::abs(moved.cy) > dragThreshold)
            ShowDragOutline({GetWindowRect().TopLeft() + moved, CalcBarSize()});
        return;
    }
    SetHot(HitTest(point));
    TrackMouseEvent();
}

void CXTPToolBar::OnMouseLeave()
{
    SetHot(nullptr);
}

void CXTPToolBar::OnLButtonDown(UINT, CPoint point)
{
    if (m_overflowButton.PtInRect(point))
        return ShowOverflowMenu();
    // A press on an empty spot starts a drag. If OnPress returns true the control has dealt with
    // the press itself, and it is not touched again here.
    CXTPControl* control = HitTest(point);
    if (!control && CanBeDragged()) {
        SetCapture();
        m_dragStart = point;
    } else if (control && control->GetEnabled() && !control->OnPress(point)) {
        SetCapture();
        m_hot = m_pressed = control;
        control->Redraw();
    }
}

void CXTPToolBar::OnLButtonUp(UINT, CPoint point)
{
    // Both values must be read before ReleaseCapture, because OnCaptureChanged then clears
    // m_pressed, m_dragStart and the outline. A button released elsewhere than it was pressed
    // gives null and does nothing.
    CXTPControl* clicked = m_pressed == HitTest(point) ? m_pressed : nullptr;
    const std::optional<CPoint> grip = m_dragOutline.IsRectEmpty() ? std::nullopt : m_dragStart;
    if (HasCapture())
        ReleaseCapture();
    if (grip) {
        ClientToScreen(&point);
        // m_commandBars is set here, since CanBeDragged lets no drag begin without it.
        m_commandBars->DropToolBar(this, point, *grip);
    } else if (clicked && clicked->GetEnabled()) {
        clicked->OnExecute();
    }
}

void CXTPToolBar::OnContextMenu(CWnd*, CPoint screenPoint)
{
    OnBarContextMenu(screenPoint);
}

void CXTPToolBar::OnCaptureChanged()
{
    // Ends a drag or press however the capture was lost. m_pressed is cleared before the redraw,
    // so the control is drawn released.
    ShowDragOutline({});
    m_dragStart.reset();
    if (CXTPControl* pressed = std::exchange(m_pressed, nullptr))
        pressed->Redraw();
}

std::vector<CXTPControl*> CXTPToolBar::GetShownControls()
{
    std::vector<CXTPControl*> shown;
    for (const auto& control : m_controls) {
        // Called before HasPlace, so that a hide flag changed by it counts in the same layout.
        control->OnCalcDynamicSize(IsUpright());
        if (HasPlace(*control))
            shown.push_back(control.get());
    }
    return shown;
}

std::vector<BarSlot> CXTPToolBar::MeasureControls(const std::vector<CXTPControl*>& controls, int& thickness)
{
    CClientDC dc(nullptr);
    dc.SetFont(GetPaintManager()->GetRegularFont());
    // An empty bar keeps the height of a control instead of shrinking to nothing.
    thickness = controls.empty() ? GetPaintManager()->GetControlHeight() : 0;
    std::vector<BarSlot> slots;
    // The slots keep the order of the controls, and RecalcBarLayout matches them by index. Sizes
    // 24x22 and 60x24 give lengths 24 and 60 with thickness 24, or on an upright bar lengths 22
    // and 24 with thickness 60.
    for (CXTPControl* control : controls) {
        const CSize size = control->GetSize(&dc);
        thickness = std::max(thickness, IsUpright() ? size.cx : size.cy);
        slots.push_back({IsUpright() ? size.cy : size.cx, control->GetBeginGroup() != 0,
                         (control->GetFlags() & xtpFlagRightAlign) != 0});
    }
    return slots;
}

void CXTPToolBar::LayOutIfPending()
{
    // The flag is cleared first, so a change made during the layout can post another one.
    if (!std::exchange(m_layoutPending, false))
        return;
    if (m_commandBars && m_visible)
        m_commandBars->RecalcFrameLayout();
    // Needed even after the frame layout, which may leave the bar's size as it was and so cause no
    // WM_SIZE.
    RecalcBarLayout();
    // Updates the controls at once: a dialog may open before the next idle time, and old states would show behind it.
    OnUpdateCmdUI();
}

CXTPControl* CXTPToolBar::HitTest(CPoint point) const
{
    const auto hit =
        std::ranges::find_if(m_controls, [&](const auto& control) { return control->GetRect().PtInRect(point); });
    return hit == m_controls.end() ? nullptr : hit->get();
}

void CXTPToolBar::SetHot(CXTPControl* control)
{
    if (control == m_hot)
        return;
    // The list is built before the loop starts, so m_hot is already new when the former and the
    // new control redraw.
    for (CXTPControl* changed : {std::exchange(m_hot, control), control}) {
        if (changed)
            changed->Redraw();
    }
}

void CXTPToolBar::Forget(const CXTPControl& control)
{
    for (CXTPControl** kept : {&m_hot, &m_pressed, &m_popped}) {
        if (*kept == &control)
            *kept = nullptr;
    }
}

void CXTPToolBar::ShowOverflowMenu()
{
    CMenu menu;
    for (const auto& control : m_controls) {
        // A control that is hidden for another reason as well does not appear in the menu.
        if (control->GetHideFlags() == xtpHideWrap)
            control->AddToOverflowMenu(menu);
    }
    MenuRequest request{m_overflowButton, TPM_RIGHTALIGN, HandleOf(GetSite()), false, {}};
    ClientToScreen(&request.anchor);
    const HWND self = GetSafeHwnd();
    const UINT command = CMenuTracker(request).Track(std::move(menu)).command;
    if (command == 0 || !IsWindow(self))
        return;
    // A command that belongs to a control runs as if the control had been clicked; others, such as
    // those from a submenu, go to the site.
    if (CXTPControl* control = m_controls.FindControl(command))
        control->OnExecute();
    else
        ::PostMessage(request.owner, WM_COMMAND, command);
}

bool CXTPToolBar::CanBeDragged() const
{
    return m_commandBars && !(m_dockingFlags & xtpFlagStretched);
}

void CXTPToolBar::ShowDragOutline(const CRect& screenRect)
{
    // Inverting the same frame twice restores the screen, so the first round erases the old
    // outline and the second draws the new one. An empty rectangle only erases. m_dragOutline must
    // therefore change nowhere else.
    for (const CRect& outline : {std::exchange(m_dragOutline, screenRect), screenRect}) {
        if (!outline.IsRectEmpty())
            InvertScreenFrame(*GetSite(), outline, outlineThickness);
    }
}

CXTPControlPopup* CXTPToolBar::NextPopup(const CXTPControl& from, int step) const
{
    const int count = m_controls.GetCount();
    int index = m_controls.IndexOf(&from);
    for (int tried = 0; tried < count; ++tried) {
        // Adding count keeps the index from going negative: with 4 controls, a step of -1 from 0
        // gives 3. The last try reaches `from` itself, so a lone menu is followed by itself.
        index = (index + step + count) % count;
        auto* popup = dynamic_cast<CXTPControlPopup*>(m_controls.GetAt(index));
        if (popup && popup->GetKind() == CXTPControlPopup::Kind::Menu && HasPlace(*popup) && popup->GetEnabled())
            return popup;
    }
    return nullptr;
}

BOOL CXTPMenuBar::LoadMenu(UINT resourceId)
{
    CMenu menu;
    const BOOL loaded = menu.LoadMenu(resourceId);
    // Also runs after a failed load, which leaves the bar without the controls it had.
    SetMenu(menu);
    return loaded;
}

void CXTPMenuBar::SetMenu(const CMenu& menu)
{
    GetControls()->RemoveAll();
    for (const MenuItem& item : menu.Items()) {
        if (item.separator || !item.visible)
            continue;
        CXTPControl* control = nullptr;
        // An item with a submenu becomes a popup, and a plain one becomes a button with the item's
        // id.
        if (item.subMenu) {
            auto popup = std::make_unique<CXTPControlPopup>();
            popup->SetMenu(*item.subMenu);
            control = GetControls()->Add(std::move(popup), item.id);
        } else {
            control = GetControls()->AddButton(item.id);
        }
        control->SetCaption(item.text);
        control->SetTooltip("");
        control->SetStyle(xtpButtonCaption);
    }
}

bool CXTPMenuBar::OpenByAccessKey(UINT key)
{
    for (const auto& control : *GetControls()) {
        auto* popup = dynamic_cast<CXTPControlPopup*>(control.get());
        if (popup && HasPlace(*popup) && popup->GetEnabled()
            && static_cast<UINT>(AccessKeyOf(popup->GetCaption())) == key) {
            // Returns only after the menus have closed, when the bar may be gone, so nothing of it
            // is used afterwards.
            TrackPopup(*popup, true);
            return true;
        }
    }
    return false;
}

CRect CXTPMenuBar::GetToolBarBorder() const
{
    // The same widths for both directions: 6 pixels at left and right, none above or below.
    return {6, 0, 6, 0};
}
