#include "platform/menus/MenuTracker.h"

#include "platform/windows/MessageLoop.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr UINT_PTR subMenuTimer = 1, scrollTimer = 2;
constexpr UINT subMenuDelayMs = 200, scrollPeriodMs = 50;
constexpr int rowsPerNotch = 3;
constexpr int armingDistance = 4;

class CMenuItemUI : public CCmdUI {
public:
    explicit CMenuItemUI(MenuItem& item)
        : CCmdUI(item.id)
        , m_item(item)
    {
    }

    // Enables the item, unless the menu was made with the item greyed.
    void Enable(BOOL on) override { m_item.enabled = on && m_allowed; }
    void SetCheck(int check) override { m_item.checked = check != 0; }
    void SetText(cstr text) override { m_item.text = text; }
    void SetRadio(BOOL on) override
    {
        m_item.radio = true;
        m_item.checked = on;
    }

private:
    MenuItem& m_item;
    bool m_allowed = m_item.enabled;
};

CRect ShiftedInto(CRect rect, const CRect& area)
{
    rect.bottom = rect.top + std::min(rect.Height(), area.Height());
    rect.MoveToXY(std::max(std::min(rect.left, area.right - rect.Width()), area.left),
                  std::max(std::min(rect.top, area.bottom - rect.Height()), area.top));
    return rect;
}

}  // namespace

void UpdateMenuItems(CMenu& menu, CWnd& owner, bool greyWithoutHandler)
{
    for (MenuItem& item : menu.Items()) {
        if (item.id == 0 || item.separator || !item.visible)
            continue;
        CMenuItemUI ui(item);
        ui.m_nIndex = static_cast<int>(&item - menu.Items().data());
        ui.DoUpdate(&owner, greyWithoutHandler && !item.subMenu);
    }
}

UINT CMenu::TrackPopupMenu(UINT flags, int x, int y, CWnd* owner) const
{
    const HWND ownerHandle = HandleOf(owner);
    const MenuOutcome outcome = CMenuTracker({{x, y, x, y}, flags, ownerHandle, false, {}}).Track(*this);
    // returns the chosen command, but none if the owner was destroyed while the menu was open
    if (flags & TPM_RETURNCMD)
        return ownerHandle && !IsWindow(ownerHandle) ? 0 : outcome.command;
    if (outcome.command)
        ::PostMessage(ownerHandle, WM_COMMAND, outcome.command);
    return TRUE;
}

const MessageMap CMenuTracker::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_TIMER, &CMenuTracker::OnTimer},
                                          }};

CMenuTracker::CMenuTracker(MenuRequest request)
    : m_request(std::move(request))
{
}

MenuOutcome CMenuTracker::Track(CMenu menu)
{
    if (CWnd* capturing = GetCapture())
        capturing->SendMessage(WM_CANCELMODE);
    auto root = Prepare(std::move(menu));
    if (root->IsEmpty())
        return {};
    const CRect workArea = MonitorFromPoint(m_request.anchor.CenterPoint()).workArea;
    root->Show(PlaceMenu(root->GetNeededSize(), m_request.anchor, m_request.flags, workArea),
               FromHandle(m_request.owner));
    root->SetCapture();
    m_levels.push_back(std::move(root));
    CreateMessageWindow();
    if (m_request.byKeyboard)
        Select(0, m_levels[0]->NextEnabled(CPopupMenuWnd::none, 1));

    {
        const CMessageHook hook([this](MSG& message) { return !m_outcome && TakeInput(message); });
        // The menu closes as soon as it loses the capture: a dialog has opened, the owner was destroyed or another
        // program has come to the front. RunLoopUntil may return only after that dialog, and keys typed in the dialog
        // must not reach the menu.
        const CMessageObserver lost(WM_CAPTURECHANGED, [this](const MSG& message) {
            if (message.hwnd != m_levels[0]->GetSafeHwnd())
                return;
            m_outcome = m_outcome.value_or(MenuOutcome{});
            CloseAbove(0);
            m_levels[0]->ShowWindow(SW_HIDE);
        });
        RunLoopUntil([this] { return m_outcome || !m_levels[0]->HasCapture(); });
    }
    CloseAbove(0);
    m_levels.clear();
    ShowPrompt(0);
    return m_outcome.value_or(MenuOutcome{});
}

CRect CMenuTracker::PlaceMenu(CSize size, const CRect& anchor, UINT flags, const CRect& workArea)
{
    const int roomBelow = workArea.bottom - anchor.bottom, roomAbove = anchor.top - workArea.top;
    const bool fitsAbove = size.cy <= roomAbove, fitsBelow = size.cy <= roomBelow;
    bool above = flags & TPM_BOTTOMALIGN ? fitsAbove || !fitsBelow : !fitsBelow && fitsAbove;
    // The menu scrolls rather than covers the button that opened it.
    if (!fitsAbove && !fitsBelow && anchor.Height() > 0) {
        above = roomAbove > roomBelow;
        size.cy = std::max(roomAbove, roomBelow);
    }
    const int left = flags & TPM_RIGHTALIGN ? anchor.right - size.cx : anchor.left;
    return ShiftedInto({CPoint(left, above ? anchor.top - size.cy : anchor.bottom), size}, workArea);
}

CRect CMenuTracker::PlaceSubMenu(CSize size, const CRect& row, const CRect& workArea)
{
    const int left = row.right + size.cx <= workArea.right ? row.right : row.left - size.cx;
    return ShiftedInto({CPoint(left, row.top - CPopupMenuWnd::edge), size}, workArea);
}

void CMenuTracker::OnTimer(UINT_PTR id)
{
    const int level = LevelAt(m_pointer);
    const int direction = level < 0 ? 0 : m_levels[level]->ScrollDirectionAt(m_pointer);
    if (id == scrollTimer && direction != 0) {
        CloseAbove(level);
        return m_levels[level]->ScrollByRows(direction);
    }
    KillTimer(id);
    if (id == subMenuTimer && level >= 0)
        OpenSubMenu(level, false);
}

bool CMenuTracker::TakeInput(const MSG& message)
{
    switch (message.message) {
    case WM_MOUSEMOVE:
    case WM_NCMOUSEMOVE: OnPointerMoved(message.pt); return true;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDOWN:
    case WM_NCLBUTTONDOWN: OnButtonDown(message.pt); return true;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP: OnButtonUp(message.pt); return true;
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN: OnKey(static_cast<UINT>(message.wParam)); return true;
    case WM_MOUSEWHEEL:
        if (const int level = LevelAt(message.pt); level >= 0) {
            CloseAbove(level);
            m_levels[level]->ScrollByRows(-static_cast<short>(HIWORD(message.wParam)) * rowsPerNotch / WHEEL_DELTA);
        }
        return true;
    default:
        return (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST)
               || (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST);
    }
}

void CMenuTracker::OnPointerMoved(CPoint point)
{
    if (std::exchange(m_pointer, point) == point)
        return;
    const CSize moved = point - m_pointerAtStart;
    m_armed = m_armed || std::abs(moved.cx) + std::abs(moved.cy) > armingDistance;

    const int level = LevelAt(point);
    if (level < 0) {
        if (m_request.reachesNeighbour && m_request.reachesNeighbour(point))
            return Finish({MenuOutcome::Kind::ToPointer, 0, point});
        return Select(Deepest(), CPopupMenuWnd::none);
    }
    // Selects the items that lead to this sub-menu again: on its way here the pointer may have selected others.
    for (int outer = 0; outer < level; ++outer)
        m_levels[outer]->Select(m_openedFrom[outer]);
    if (m_levels[level]->ScrollDirectionAt(point) != 0)
        SetTimer(scrollTimer, scrollPeriodMs);
    if (const int index = m_levels[level]->HitTest(point); index != m_levels[level]->GetSelected()) {
        Select(level, index);
        SetTimer(subMenuTimer, subMenuDelayMs);
    }
}

void CMenuTracker::OnButtonDown(CPoint point)
{
    const int level = LevelAt(point);
    if (level < 0) {
        const bool onNeighbour = m_request.reachesNeighbour && m_request.reachesNeighbour(point);
        return Finish({onNeighbour ? MenuOutcome::Kind::ToPointer : MenuOutcome::Kind::PressedOutside, 0, point});
    }
    m_armed = true;
    Select(level, m_levels[level]->HitTest(point));
    OpenSubMenu(level, false);
}

void CMenuTracker::OnButtonUp(CPoint point)
{
    const int level = LevelAt(point);
    if (level < 0 || !m_armed)
        return;
    Select(level, m_levels[level]->HitTest(point));
    Activate(level, false);
}

void CMenuTracker::OnKey(UINT key)
{
    KillTimer(subMenuTimer);
    const int level = Deepest();
    CPopupMenuWnd& menu = *m_levels[level];
    const MenuItem* item = menu.GetItem(menu.GetSelected());
    const auto step = [&](int from, int direction) {
        Select(level, menu.NextEnabled(from, direction));
        menu.Reveal(menu.GetSelected());
    };
    const auto leave = [&](MenuOutcome::Kind kind) {
        if (m_request.reachesNeighbour)
            Finish({kind, 0, {}});
    };
    switch (key) {
    case VK_DOWN: return step(menu.GetSelected(), 1);
    case VK_UP: return step(menu.GetSelected(), -1);
    case VK_HOME: return step(CPopupMenuWnd::none, 1);
    case VK_END: return step(CPopupMenuWnd::none, -1);
    case VK_RETURN: return Activate(level, true);
    case VK_RIGHT: return item && item->subMenu ? OpenSubMenu(level, true) : leave(MenuOutcome::Kind::ToNext);
    case VK_LEFT: return level > 0 ? CloseAbove(level - 1) : leave(MenuOutcome::Kind::ToPrevious);
    case VK_ESCAPE: return level > 0 ? CloseAbove(level - 1) : Finish({});
    default:
        if ((key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z'))
            OnAccessKey(static_cast<char>(key));
    }
}

// Chooses the item with this access key. When several items have the same key, each press selects the next of them.
void CMenuTracker::OnAccessKey(char key)
{
    const int level = Deepest();
    const std::vector<int> matches = m_levels[level]->FindByAccessKey(key);
    if (matches.empty())
        return;
    const auto next = std::ranges::upper_bound(matches, m_levels[level]->GetSelected());
    Select(level, next == matches.end() ? matches.front() : *next);
    m_levels[level]->Reveal(m_levels[level]->GetSelected());
    if (matches.size() == 1)
        Activate(level, true);
}

std::unique_ptr<CPopupMenuWnd> CMenuTracker::Prepare(CMenu menu) const
{
    if (!(m_request.flags & TPM_NONOTIFY)) {
        ::SendMessage(m_request.owner, WM_INITMENUPOPUP, ToParam(&menu));
        if (CWnd* owner = FromHandle(m_request.owner))
            UpdateMenuItems(menu, *owner, owner->IsFrameWnd() && !(m_request.flags & TPM_RETURNCMD));
    }
    return std::make_unique<CPopupMenuWnd>(menu, MonitorFromPoint(m_request.anchor.CenterPoint()).workArea.Height());
}

int CMenuTracker::LevelAt(CPoint point) const
{
    int level = Deepest();
    while (level >= 0 && !m_levels[level]->GetWindowRect().PtInRect(point))
        --level;
    return level;
}

void CMenuTracker::Select(int level, int index)
{
    m_levels[level]->Select(index);
    const MenuItem* item = m_levels[level]->GetItem(index);
    ShowPrompt(item && !item->subMenu ? item->id : 0);
}

void CMenuTracker::Activate(int level, bool byKeyboard)
{
    const MenuItem* item = m_levels[level]->GetItem(m_levels[level]->GetSelected());
    if (item && item->subMenu)
        OpenSubMenu(level, byKeyboard);
    else if (item && item->enabled)
        Finish({MenuOutcome::Kind::Chosen, item->id, {}});
}

// Opens the sub-menu of the selected item at `level`, and closes all others below.
void CMenuTracker::OpenSubMenu(int level, bool selectFirst)
{
    CPopupMenuWnd& parent = *m_levels[level];
    const int index = parent.GetSelected();
    if (level < Deepest() && m_openedFrom[level] == index)
        return;
    CloseAbove(level);
    const MenuItem* item = parent.GetItem(index);
    if (!item || !item->subMenu || !item->enabled)
        return;
    auto subMenu = Prepare(*item->subMenu);
    if (subMenu->IsEmpty())
        return;
    const CRect row = parent.GetItemScreenRect(index);
    subMenu->Show(PlaceSubMenu(subMenu->GetNeededSize(), row, MonitorFromRect(row).workArea), &parent);
    m_levels.push_back(std::move(subMenu));
    m_openedFrom.push_back(index);
    if (selectFirst)
        Select(level + 1, m_levels.back()->NextEnabled(CPopupMenuWnd::none, 1));
}

void CMenuTracker::CloseAbove(int level)
{
    while (Deepest() > level) {
        m_levels.pop_back();
        m_openedFrom.pop_back();
    }
}

void CMenuTracker::ShowPrompt(UINT command) const
{
    if (const CWnd* owner = FromHandle(m_request.owner))
        owner->GetTopLevelWindow()->SendMessage(WM_SETMESSAGESTRING, command);
}
