/*
 * Runs a band of items from right to left and lets the mouse stop, drag and click it. A timer
 * calls Tick, which goes through ScrollBy: this moves m_left, takes new items from NextItem at the
 * right, drops old ones at the left and scrolls the picture. A drag ends in ScrollBy, too. Measure
 * stores where the pieces of an item lie, and both drawing and hit testing rely on these numbers,
 * so they must be renewed when the fonts change.
 */
#include "news/ticker/Marquee.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT_PTR TICK_TIMER = 1;
// Number of items kept after they have left the window, so that the user can drag them back.
constexpr size_t ITEMS_KEPT = 10;
constexpr int NARROWEST_ITEM = 20;

// STEPS: how often and how far the ticker moves, for each Speed. This gives 200, 100 and 50 pixels a second. More steps
// a second would cost time, but look no better.
constexpr struct {
    // The entries follow the order of Speed, because m_speed - Fast is the index.
    UINT periodMs;
    int pixels;
} STEPS[] = {{30, 6}, {30, 3}, {40, 2}};

}  // namespace

const MessageMap CMarquee::s_messages{&CWnd::s_messages,
                                      {
                                          {WM_TIMER, &CMarquee::Tick},
                                          {WM_PAINT, &CMarquee::OnPaint},
                                          {WM_LBUTTONDOWN, &CMarquee::OnLButtonDown},
                                          {WM_LBUTTONDBLCLK, &CMarquee::OnLButtonDblClk},
                                          {WM_MOUSEMOVE, &CMarquee::OnMouseMove},
                                          {WM_LBUTTONUP, &CMarquee::OnLButtonUp},
                                          {WM_MOUSELEAVE, &CMarquee::OnMouseLeave},
                                          {WM_RBUTTONDOWN, &CMarquee::OnCancelMode},
                                          {WM_CANCELMODE, &CMarquee::OnCancelMode},
                                          {WM_CAPTURECHANGED, &CMarquee::OnCancelMode},
                                          {WM_SETCURSOR, &CMarquee::OnSetCursor},
                                          {WM_COLOR_SET_CHANGED, &CMarquee::FitFonts},
                                          {WM_SIZE, &CMarquee::FitFonts},
                                      }};

BOOL CMarquee::Create(CWnd* parent, UINT id)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD, {}, parent, id) || !m_tips.Create(this))
        return FALSE;
    m_tips.AddHitTestTool(this);
    return TRUE;
}

void CMarquee::SetSpeed(int speed)
{
    // The range is checked first, so a bad value is not stored. While the ticker is paused, the
    // speed is kept for SetPaused, which starts the timer with it.
    if (speed >= Fast && speed <= Slow && std::exchange(m_speed, speed) != speed && !m_isPaused)
        SetTimer(TICK_TIMER, STEPS[m_speed - Fast].periodMs);
}

void CMarquee::SetFonts(const CFontSize& fonts)
{
    m_chosenFonts = fonts;
    FitFonts();
}

// Makes the fonts smaller until the band fits into the window, whose height depends on the page's layout.
void CMarquee::FitFonts()
{
    // Starting from the chosen fonts lets the text grow again when the window gets higher.
    m_fonts = m_chosenFonts;
    const int room = GetClientRect().Height();
    while (room > 0 && GetBandRect().Height() > room && m_fonts.Shrink())
        continue;
    RemeasureAll();
}

void CMarquee::SetPaused(bool isPaused)
{
    if (std::exchange(m_isPaused, isPaused) == isPaused)
        return;
    if (isPaused)
        KillTimer(TICK_TIMER);
    else
        SetTimer(TICK_TIMER, STEPS[m_speed - Fast].periodMs);
}

void CMarquee::Reset()
{
    m_items.clear();
    // An item left in m_hovered would keep Tick from moving the band.
    m_hovered = m_pressed = nullptr;
    Invalidate();
}

// Moves the band by one step, unless anything captures the mouse: a drag of the band or a splitter, or a menu.
void CMarquee::Tick()
{
    if (m_hovered || GetCapture() || !IsWindowVisible() || GetTopLevelWindow()->IsIconic())
        return;
    ScrollBy(STEPS[m_speed - Fast].pixels);
    // The band moves under a resting mouse, which sends no WM_MOUSEMOVE, so the item below it is
    // looked up after the step.
    if (m_mouse)
        SetHovered(GetItemAt(*m_mouse));
}

INT_PTR CMarquee::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const std::shared_ptr<CMarqueeItem> item = GetItemAt(point);
    if (!item || item->GetToolTipText().empty())
        return -1;
    *info = {m_hWnd, reinterpret_cast<UINT_PTR>(item.get()), GetBandRect(), item->GetToolTipText()};
    return 1;
}

std::shared_ptr<CMarqueeItem> CMarquee::GetItemAt(CPoint point) const
{
    if (!GetBandRect().PtInRect(point))
        return nullptr;
    for (int x = point.x - m_left; const PlacedItem& placed : m_items) {
        // The clickable range runs from the first hot piece to the last, including the gaps
        // between them. With hot pieces at 20 to 50 and 60 to 160, x = 55 hits the item and x = 10
        // misses it.
        const auto isHot = [](const PlacedPiece& piece) { return piece.isHot; };
        const auto first = std::ranges::find_if(placed.pieces, isHot);
        const auto last = std::find_if(placed.pieces.rbegin(), placed.pieces.rend(), isHot);
        if (first != placed.pieces.end() && x >= first->left && x < last->right)
            return placed.item;
        x -= placed.width;
    }
    return nullptr;
}

void CMarquee::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    for (int left = m_left; const PlacedItem& placed : m_items) {
        DrawItem(dc, placed, left);
        left += placed.width;
    }
}

void CMarquee::OnLButtonDown(UINT, CPoint point)
{
    // The capture brings mouse messages here even from outside the window, and also makes Tick
    // wait. A press beside the hot pieces starts a drag.
    SetCapture();
    m_pressed = GetItemAt(point);
    if (!m_pressed)
        m_dragX = point.x;
}

void CMarquee::OnLButtonDblClk(UINT flags, CPoint point)
{
    // Windows sends WM_LBUTTONDBLCLK in place of the second WM_LBUTTONDOWN, so the press has to be
    // handled here too.
    OnLButtonDown(flags, point);
    m_isDoubleClick = true;
}

void CMarquee::OnMouseMove(UINT, CPoint point)
{
    m_mouse = point;
    TrackMouseEvent();
    // A drag from x = 100 to x = 90 gives 10, which moves the band 10 pixels to the left. A drag
    // to the right gives a negative number.
    if (m_dragX)
        return ScrollBy(*std::exchange(m_dragX, point.x) - point.x);
    const std::shared_ptr<CMarqueeItem> item = GetItemAt(point);
    SetHovered(!m_pressed || item == m_pressed ? item : nullptr);
}

void CMarquee::OnLButtonUp(UINT, CPoint point)
{
    // A click counts if the button goes down and up on the same item. Item and flag are copied
    // before OnCancelMode clears them, and the copy keeps the item alive even if OnClick empties
    // the band.
    const std::shared_ptr<CMarqueeItem> clicked = GetItemAt(point) == m_pressed ? m_pressed : nullptr;
    const bool isDouble = m_isDoubleClick;
    OnCancelMode();
    if (clicked)
        clicked->OnClick(*this, isDouble);
}

void CMarquee::OnMouseLeave()
{
    m_mouse.reset();
    SetHovered(nullptr);
}

void CMarquee::OnCancelMode()
{
    // ReleaseCapture sends WM_CAPTURECHANGED, which leads back here. The second call finds the
    // state cleared and the capture gone.
    m_pressed = nullptr;
    m_isDoubleClick = false;
    m_dragX.reset();
    if (HasCapture())
        ReleaseCapture();
}

BOOL CMarquee::OnSetCursor()
{
    SetCursor(LoadCursor(m_hovered && m_hovered->IsLink() ? IDC_HAND : IDC_ARROW));
    return TRUE;
}

void CMarquee::RemeasureAll()
{
    for (PlacedItem& placed : m_items)
        Measure(placed);
    Invalidate();
}

void CMarquee::Measure(PlacedItem& placed)
{
    placed.pieces.clear();
    int x = 0;
    for (const CMarqueeItem::Piece& piece : placed.item->Compose(*GetFrameColorSet(this))) {
        const int left = x + piece.gapBefore;
        // An empty piece leaves x as it is, so its gap is dropped as well.
        if (piece.text.empty())
            continue;
        x = left + m_fonts.GetFont(piece.font).CalcTextSize(piece.text).cx;
        placed.pieces.push_back({piece, left, x});
    }
    // AppendItems adds up widths until the window is full. With a width of 0, items without text
    // would never fill it.
    placed.width = std::max(x, NARROWEST_ITEM);
}

// ScrollBy moves the band to the left by `pixels`, and paints only the strip that comes into view.
void CMarquee::ScrollBy(int pixels)
{
    const int width = GetClientRect().Width();
    if (m_items.empty())
        m_left = width;
    // The limit keeps a drag to the right from pushing the first item out of the window. The
    // distance is taken before TrimScrolledItems, which changes m_left without moving the picture.
    const int before = std::exchange(m_left, std::min(m_left - pixels, width));
    const int moved = m_left - before;
    AppendItems();
    TrimScrolledItems();
    if (m_items.empty())
        return;
    const CRect band = GetBandRect();
    ScrollWindow(moved, 0, &band, &band);
    UpdateWindow();
}

void CMarquee::AppendItems()
{
    int right = m_left;
    for (const PlacedItem& placed : m_items)
        right += placed.width;
    while (right < GetClientRect().right) {
        std::unique_ptr<CMarqueeItem> item = NextItem();
        if (!item)
            break;
        Measure(m_items.emplace_back(PlacedItem{std::move(item)}));
        InvalidateRect(CRect(right, 0, GetClientRect().right, GetClientRect().bottom));
        right += m_items.back().width;
    }
    // The whole band has left the window and nothing follows. Once it is empty, ScrollBy starts
    // the next item at the right edge.
    if (right <= 0)
        m_items.clear();
}

void CMarquee::TrimScrolledItems()
{
    // With m_left = -310 and a first item 300 wide, m_left becomes -10, and the remaining items
    // stay where they are.
    while (m_items.size() > ITEMS_KEPT && m_left + m_items.front().width <= 0) {
        m_left += m_items.front().width;
        m_items.pop_front();
    }
}

void CMarquee::SetHovered(std::shared_ptr<CMarqueeItem> item)
{
    if (item == m_hovered)
        return;
    m_hovered = std::move(item);
    Invalidate();
}

void CMarquee::DrawItem(CDC& dc, const PlacedItem& placed, int left) const
{
    const CRect band = GetBandRect();
    for (const PlacedPiece& piece : placed.pieces) {
        const CRect rect(left + piece.left, band.top, left + piece.right, band.bottom);
        if (!dc.RectVisible(rect))
            continue;
        if (piece.ground)
            dc.FillSolidRect(rect, *piece.ground);
        dc.SetFont(m_fonts.GetFont(piece.font).GetFont());
        dc.SetTextColor(piece.color);
        dc.DrawText(piece.text, rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        if (piece.isHot && placed.item == m_hovered && placed.item->IsLink())
            dc.FillSolidRect(rect.left, rect.bottom - 1, rect.Width(), 1, piece.color);
    }
}

// Returns where the band is drawn: near the top of a high window, and in the middle of a low one.
CRect CMarquee::GetBandRect() const
{
    constexpr int LARGEST_MARGIN = 10;
    const CRect client = GetClientRect();
    const int height =
        std::max(m_fonts.GetFont(FontKind::Text).GetHeight(), m_fonts.GetFont(FontKind::Digits).GetHeight()) + 2;
    // For a band 20 pixels high, a window of 60 gives 20, limited to 10; one of 30 gives 5; one of
    // 16 gives -2, raised to 0.
    const int top = std::clamp((client.Height() - height) / 2, 0, LARGEST_MARGIN);
    return {0, top, client.right, top + height};
}
