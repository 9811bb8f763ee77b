/*
 * Manages the bars of a frame window, which stand in rows along its four sides or float in small
 * windows. The list m_entries owns the bars, and its order is also their order within a row: Place
 * sets a bar's side and row, MoveBefore its spot there. Docking, floating and removing end with
 * RecalcFrameLayout, and OnSizeParent shares out the frame's free area. SetSite has to come before
 * Add, which creates each bar as a child of the top strip.
 */
#include "platform/bars/CommandBars.h"

#include "platform/bars/BarLayout.h"
#include "platform/bars/FloatingWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/Cursor.h"
#include "platform/windows/WindowDC.h"

#include <map>

namespace {

// The order counts: OnSizeParent lays out the sides in it, so top and bottom bars span the whole
// width and the others get the height between them. DropToolBar tries the sides in it too.
constexpr XTPBarPosition dockedPositions[] = {xtpBarTop, xtpBarBottom, xtpBarLeft, xtpBarRight};
constexpr Side sideOf[] = {Side::Top, Side::Bottom, Side::Left, Side::Right};  // indexed by XTPBarPosition
constexpr UINT menuBarId = 1;
constexpr int leastBarLength = 64;
constexpr int dockingReach = 16;  // pixels: a bar that is dropped this near to the frame's edge docks there

bool Allows(const CXTPToolBar& bar, XTPBarPosition position)
{
    return bar.GetDockingFlags() & (1U << position);
}

}  // namespace

// A bar and its place. Entries are held by pointer so that their addresses survive the reordering
// of m_entries: the callbacks of the floating window keep a reference to theirs.
struct CXTPCommandBars::Entry {
    // floatingWnd: the small window that holds the bar while it floats; null until then. Declared before `bar`, so that
    // the bar is destroyed first.
    std::unique_ptr<CFloatingWnd> floatingWnd;
    std::unique_ptr<CXTPToolBar> bar;
    // The side of the last docking, to which a double click on the floating window's caption
    // returns the bar.
    XTPBarPosition lastSide = xtpBarTop;
    int row = 0;  // the row in which the bar is docked, counted from the frame's edge; some numbers may be unused
};

// CDockBar: the strip along one side of the frame that holds its docked bars. A line separates it from the frame's
// content.
class CXTPCommandBars::CDockBar : public CWnd {
public:
    CDockBar(CXTPCommandBars& bars, Side side)
        : m_bars(bars)
        , m_side(side)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint()
    {
        CPaintDC dc(this);
        CRect rect = GetClientRect();
        dc.FillSolidRect(rect, GetTheme().line);
        // The strip taken from the frame's edge is one pixel thinner than the window, so the line
        // colour stays visible next to the content. LayOutSide adds this pixel to the thickness of
        // the rows.
        dc.FillSolidRect(TakeStrip(rect, m_side, (IsUpright(m_side) ? rect.Width() : rect.Height()) - 1),
                         GetTheme().panel);
    }
    void OnContextMenu(CWnd*, CPoint screenPoint) { m_bars.ContextMenu(nullptr, screenPoint); }

    CXTPCommandBars& m_bars;
    Side m_side;
};

const MessageMap CXTPCommandBars::CDockBar::s_messages{&CWnd::s_messages,
                                                       {
                                                           {WM_PAINT, &CDockBar::OnPaint},
                                                           {WM_CONTEXTMENU, &CDockBar::OnContextMenu},
                                                       }};

const MessageMap CXTPCommandBars::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_SIZEPARENT, &CXTPCommandBars::OnSizeParent},
                                             }};

CXTPCommandBars::CXTPCommandBars() = default;
// Defined after Entry and CDockBar because a unique_ptr needs the complete type to destroy its
// object.
CXTPCommandBars::~CXTPCommandBars() = default;

UINT CXTPCommandBars::TrackPopupMenu(const CMenu* menu, UINT flags, int x, int y, CWnd* owner)
{
    return menu ? menu->TrackPopupMenu(flags, x, y, owner) : 0;
}

BOOL CXTPCommandBars::SetSite(CWnd* frame)
{
    for (const XTPBarPosition side : dockedPositions) {
        m_docks[side] = std::make_unique<CDockBar>(*this, sideOf[side]);
        if (!m_docks[side]->Create("DockBar", "", WS_CHILD, {}, frame, 0))
            return FALSE;
    }
    return Create("CommandBars", "", WS_CHILD, {}, frame, 0);
}

CXTPToolBar* CXTPCommandBars::Add(std::unique_ptr<CXTPToolBar> bar, UINT barId, cstr title, XTPBarPosition position)
{
    // The top strip serves as the first parent until Place hands the bar to its own side or to a
    // floating window. After a failure nothing is recorded.
    if (!bar->CreateToolBar(WS_VISIBLE, m_docks[xtpBarTop].get(), barId))
        return nullptr;
    bar->m_commandBars = this;
    bar->SetTitle(title);
    Entry& entry = *m_entries.emplace_back(std::make_unique<Entry>());
    entry.bar = std::move(bar);
    Place(entry, position, NewRow(position));
    entry.bar->DelayLayout();
    return entry.bar.get();
}

CXTPMenuBar* CXTPCommandBars::SetMenu(cstr title, UINT menuId)
{
    if (!m_menuBar && (m_menuBar = Add<CXTPMenuBar>(menuBarId, title))) {
        m_menuBar->EnableDocking(xtpFlagAlignTop | xtpFlagStretched);
        // VisibleRows sorts by row number and NewRow gives none below 0, so -1 puts the menu bar
        // nearest to the frame's edge.
        EntryOf(m_menuBar)->row = -1;
    }
    if (m_menuBar)
        m_menuBar->LoadMenu(menuId);
    return m_menuBar;
}

void CXTPCommandBars::Remove(CXTPToolBar* bar)
{
    const auto found = std::ranges::find(m_entries, EntryOf(bar), &std::unique_ptr<Entry>::get);
    if (found == m_entries.end())
        return;
    if (bar == m_menuBar)
        m_menuBar = nullptr;
    // The entry leaves the list before the layout, which no longer finds it, but the bar is
    // destroyed only when the function returns.
    const std::unique_ptr<Entry> removed = std::move(*found);
    m_entries.erase(found);
    RecalcFrameLayout();
}

CXTPToolBar* CXTPCommandBars::GetToolBar(UINT barId) const
{
    const auto found =
        std::ranges::find_if(m_entries, [&](const auto& entry) { return entry->bar->GetBarID() == barId; });
    return found == m_entries.end() ? nullptr : (*found)->bar.get();
}

std::vector<CXTPToolBar*> CXTPCommandBars::GetBars() const
{
    std::vector<CXTPToolBar*> bars;
    for (const auto& entry : m_entries)
        bars.push_back(entry->bar.get());
    return bars;
}

void CXTPCommandBars::DockToolBar(CXTPToolBar* bar, XTPBarPosition side)
{
    // NewRow still counts the bar at its old place: a bar alone in row 0 of the same side goes to
    // row 1. This looks the same, since VisibleRows skips unused numbers.
    if (Entry* entry = EntryOf(bar))
        Place(*entry, side, NewRow(side));
    RecalcFrameLayout();
}

void CXTPCommandBars::DockRightOf(CXTPToolBar* bar, CXTPToolBar* neighbour)
{
    Entry *entry = EntryOf(bar), *left = EntryOf(neighbour);
    if (!entry || !left || entry == left)
        return;
    Place(*entry, neighbour->GetPosition(), left->row);
    // MoveBefore can only put an entry ahead of another, so getting behind it takes two moves.
    // With the order N A B, B first goes before N, as B N A, then N before B, as N B A.
    MoveBefore(*entry, left);
    MoveBefore(*left, entry);
    RecalcFrameLayout();
}

void CXTPCommandBars::FloatToolBar(CXTPToolBar* bar, CPoint screenTopLeft)
{
    if (Entry* entry = EntryOf(bar)) {
        Place(*entry, xtpBarFloating, entry->row);
        entry->floatingWnd->SetContentSize(bar->CalcBarSize());
        entry->floatingWnd->MoveTo(screenTopLeft);
    }
    RecalcFrameLayout();
}

void CXTPCommandBars::DropToolBar(CXTPToolBar* bar, CPoint screenPointer, CPoint offsetInBar)
{
    for (const XTPBarPosition side : dockedPositions) {
        // A strip without bars has no thickness but still lies at its edge, so the reach makes it
        // a zone of 32 pixels for a drop.
        CRect zone = m_docks[side]->GetWindowRect();
        zone.InflateRect(dockingReach, dockingReach);
        if (Allows(*bar, side) && zone.PtInRect(screenPointer)) {
            DockAt(*EntryOf(bar), side, screenPointer);
            return RecalcFrameLayout();
        }
    }
    if (Allows(*bar, xtpBarFloating))
        FloatToolBar(bar, screenPointer + -offsetInBar);
}

void CXTPCommandBars::RecalcFrameLayout()
{
    ::SendMessage(HandleOf(GetSite()), WM_RECALCPARENT);
}

// Returns the state of all bars, as "id,visible,position,row,x,y;" for each.
CString CXTPCommandBars::SaveBarState() const
{
    CString state;
    for (const auto& entry : m_entries) {
        const CXTPToolBar& bar = *entry->bar;
        const CPoint at = entry->floatingWnd ? entry->floatingWnd->GetWindowRect().TopLeft() : CPoint();
        state += fmt::format("{},{},{},{},{},{};", bar.GetBarID(), bar.IsVisible(), static_cast<int>(bar.GetPosition()),
                             entry->row, at.x, at.y);
    }
    return state;
}

BOOL CXTPCommandBars::LoadBarState(cstr state)
{
    enum Field { Id, Visible, Position, Row, X, Y, FieldCount };
    // All records are read and checked before the first bar is touched, so one faulty record
    // leaves every bar unchanged.
    std::vector<std::vector<int>> records;
    for (cstr text : Split(state, ';', EmptyParts::Skip)) {
        std::vector<int>& record = records.emplace_back();
        for (cstr field : Split(text, ',')) {
            const auto number = ParseNumber<short>(field);
            if (!number)
                return FALSE;
            record.push_back(*number);
        }
        if (record.size() != FieldCount || record[Position] < xtpBarTop || record[Position] > xtpBarFloating)
            return FALSE;
    }

    for (const std::vector<int>& record : records) {
        Entry* entry = EntryOf(GetToolBar(record[Id]));
        if (!entry)
            continue;
        entry->bar->m_visible = record[Visible];
        if (const auto position = static_cast<XTPBarPosition>(record[Position]); Allows(*entry->bar, position))
            Place(*entry, position, record[Row]);
        // Asks the bar and not the record, since Place is skipped for a position that the bar does
        // not allow.
        if (entry->bar->GetPosition() == xtpBarFloating)
            entry->floatingWnd->MoveTo({record[X], record[Y]});
        // Moving each bar to the end in turn restores the saved order, and bars without a record
        // stay in front. With A B C and records for B and A, the list becomes A C B, then C B A.
        MoveBefore(*entry, nullptr);
    }
    RecalcFrameLayout();
    return !records.empty();
}

BOOL CXTPCommandBars::PreTranslateFrameMessage(const MSG& message)
{
    // Windows also sends WM_SYSKEYDOWN for F10 without Alt, so the Alt key itself is asked for.
    return message.message == WM_SYSKEYDOWN && IsKeyDown(VK_MENU) && m_menuBar
           && m_menuBar->OpenByAccessKey(static_cast<UINT>(message.wParam));
}

void CXTPCommandBars::ContextMenu(CXTPToolBar*, CPoint) {}

void CXTPCommandBars::OnSizeParent(FrameLayout* layout)
{
    if (layout->layer != FrameLayer::CommandBars)
        return;
    for (const XTPBarPosition side : dockedPositions)
        LayOutSide(side, layout->free);
    for (const auto& entry : m_entries) {
        // LoadBarState changes only the flag m_visible; the window follows it here.
        entry->bar->ShowWindow(entry->bar->IsVisible() ? SW_SHOWNA : SW_HIDE);
        LayOutFloating(*entry);
    }
}

CXTPCommandBars::Entry* CXTPCommandBars::EntryOf(const CXTPToolBar* bar) const
{
    const auto found = std::ranges::find_if(m_entries, [&](const auto& entry) { return entry->bar.get() == bar; });
    return found == m_entries.end() ? nullptr : found->get();
}

// Records the side and row and gives the bar its new parent window; the next layout sets its
// rectangle. The floating window is created once and kept, hidden, while the bar is docked.
void CXTPCommandBars::Place(Entry& entry, XTPBarPosition position, int row)
{
    CXTPToolBar& bar = *entry.bar;
    bar.m_position = position;
    bar.DelayLayout();
    entry.row = row;
    if (position != xtpBarFloating) {
        entry.lastSide = position;
        bar.SetParent(m_docks[position].get());
        return;
    }
    if (!entry.floatingWnd) {
        entry.floatingWnd = std::make_unique<CFloatingWnd>();
        // WS_EX_NOACTIVATE keeps the frame active. Otherwise a press in the frame would first take the focus from a
        // field on the floating bar, and what was typed there would not count.
        const DWORD exStyle = bar.GetDockingFlags() == xtpFlagFloating ? WS_EX_NOACTIVATE : 0;
        entry.floatingWnd->Create(*GetSite(), StripMnemonics(bar.GetTitle()), CFloatingWnd::Sizing::Fixed, exStyle);
        entry.floatingWnd->m_onClose = [&bar] { bar.SetVisible(FALSE); };
        entry.floatingWnd->m_onCaptionDoubleClick = [this, &entry] {
            if (Allows(*entry.bar, entry.lastSide))
                DockToolBar(entry.bar.get(), entry.lastSide);
        };
        entry.floatingWnd->m_onDropped = [this, &entry] {
            const CPoint pointer = GetCursorPos();
            // The offset cancels out if no side takes the bar: with the pointer at 500,400 and the
            // window at 480,390 it is 20,10, and FloatToolBar leaves the window at 480,390.
            DropToolBar(entry.bar.get(), pointer, pointer + -entry.floatingWnd->GetWindowRect().TopLeft());
        };
    }
    // Needed for a reused window too, since docking has given the bar to a strip.
    entry.floatingWnd->SetContent(bar);
}

void CXTPCommandBars::MoveBefore(const Entry& entry, const Entry* successor)
{
    const auto placeOf = [this](const Entry* wanted) {
        return std::ranges::find(m_entries, wanted, &std::unique_ptr<Entry>::get);
    };
    const auto from = placeOf(&entry);
    std::unique_ptr<Entry> moved = std::move(*from);
    m_entries.erase(from);
    // The successor is searched for only now because erasing has invalidated earlier iterators. A
    // null successor is not found, so the entry goes to the end.
    m_entries.insert(placeOf(successor), std::move(moved));
}

// Returns one more than the highest row on the side, so rows 0 and 3 give 4. Hidden bars count as
// well and so keep their rows.
int CXTPCommandBars::NewRow(XTPBarPosition side) const
{
    int row = 0;
    for (const auto& entry : m_entries) {
        if (entry->bar->GetPosition() == side)
            row = std::max(row, entry->row + 1);
    }
    return row;
}

std::vector<std::vector<CXTPCommandBars::Entry*>> CXTPCommandBars::VisibleRows(XTPBarPosition side) const
{
    // The map sorts the rows by number and has none for unused numbers, so rows 3, -1 and 0 come
    // out as -1, 0, 3. No row is empty, which LayOutSide needs for row.back().
    std::map<int, std::vector<Entry*>> byNumber;
    for (const auto& entry : m_entries) {
        if (entry->bar->IsVisible() && entry->bar->GetPosition() == side)
            byNumber[entry->row].push_back(entry.get());
    }
    std::vector<std::vector<Entry*>> rows;
    for (auto& [number, row] : byNumber)
        rows.push_back(std::move(row));
    return rows;
}

void CXTPCommandBars::LayOutSide(XTPBarPosition position, CRect& free)
{
    const Side side = sideOf[position];
    const bool upright = IsUpright(side);
    const CRect before = free;
    std::vector<std::pair<CXTPToolBar*, CRect>> places;
    int total = 0;
    for (const std::vector<Entry*>& row : VisibleRows(position)) {
        std::vector<int> lengths;
        int thickness = 0;
        for (const Entry* entry : row) {
            const CSize size = entry->bar->CalcBarSize();
            lengths.push_back(upright ? size.cy : size.cx);
            thickness = std::max(thickness, upright ? size.cx : size.cy);
        }
        total += thickness;
        CRect strip = TakeStrip(free, side, thickness);
        lengths = ShareRow(std::move(lengths), upright ? strip.Height() : strip.Width(), leastBarLength);
        // The last bar is left out: it gets the whole rest of the strip, not its share, so the row
        // is filled to its end.
        for (size_t index = 0; index + 1 < row.size(); ++index)
            places.emplace_back(row[index]->bar.get(),
                                TakeStrip(strip, upright ? Side::Top : Side::Left, lengths[index]));
        places.emplace_back(row.back()->bar.get(), strip);
    }

    // The rows were cut from `free` only to find their places. Now the side takes one strip for
    // them all, with a pixel for the line: rows of 24 and 26 pixels take 51, a side without bars
    // none.
    free = before;
    const CRect dock = TakeStrip(free, side, places.empty() ? 0 : total + 1);
    m_docks[position]->MoveWindow(dock);
    m_docks[position]->ShowWindow(places.empty() ? SW_HIDE : SW_SHOWNA);
    for (const auto& [bar, rect] : places)
        bar->MoveWindow(rect - dock.TopLeft());
}

void CXTPCommandBars::LayOutFloating(Entry& entry)
{
    if (!entry.floatingWnd)
        return;
    // Hides the window together with the frame, and also while its bar is docked.
    const bool floats =
        GetSite()->IsWindowVisible() && entry.bar->IsVisible() && entry.bar->GetPosition() == xtpBarFloating;
    if (floats && entry.bar->GetClientRect().Size() != entry.bar->CalcBarSize())
        entry.floatingWnd->SetContentSize(entry.bar->CalcBarSize());
    entry.floatingWnd->ShowWindow(floats ? SW_SHOWNA : SW_HIDE);
}

// Puts the bar into the row under the pointer, before or behind the bar that is there, or else into a row of its own.
void CXTPCommandBars::DockAt(Entry& entry, XTPBarPosition side, CPoint pointer)
{
    // Stretched bars do not count as neighbours, so a dropped bar cannot join the menu bar's row.
    const auto under = std::ranges::find_if(m_entries, [&](const auto& other) {
        const CXTPToolBar& bar = *other->bar;
        return bar.IsVisible() && bar.GetPosition() == side && !(bar.GetDockingFlags() & xtpFlagStretched)
               && bar.GetWindowRect().PtInRect(pointer);
    });
    if (under == m_entries.end())
        return Place(entry, side, NewRow(side));
    Entry& neighbour = **under;
    if (&neighbour == &entry)
        return;
    // The middle comes from the size that the bar wants, since the last bar of a row is stretched:
    // one that wants 200 pixels but fills 1000 is split at 100, not at 500.
    const CPoint middle = CRect(neighbour.bar->GetWindowRect().TopLeft(), neighbour.bar->CalcBarSize()).CenterPoint();
    Place(entry, side, neighbour.row);
    MoveBefore(entry, &neighbour);
    // Past the middle the bar belongs behind its neighbour, by the same second move as in
    // DockRightOf.
    if (neighbour.bar->IsUpright() ? pointer.y > middle.y : pointer.x > middle.x)
        MoveBefore(neighbour, &entry);
}
