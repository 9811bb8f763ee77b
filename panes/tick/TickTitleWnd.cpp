/*
 * Draws a symbol's name, a menu button and the symbol's groups as a list of links, and turns
 * clicks on them into calls to the pane. Reload fetches the groups, and PlaceLinks then rebuilds
 * the list, which painting, hit tests and tooltips share. The hot link is an index into that list,
 * so it is reset with each rebuild. Pointing at the name starts a delay, after which a symbol box
 * covers the name; a timer hides the box when it is no longer in use, and a symbol typed there
 * goes to the pane.
 */
#include "panes/tick/TickTitleWnd.h"

#include "app/MainFrameInterface.h"
#include "app/PageFunctions.h"
#include "app/symbols/SymbolText.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/grid/FieldColors.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDI_PANE_MENU = 6260;
constexpr UINT IDS_MENU = 47250;  // 選單

constexpr UINT_PTR BOX_WATCH_TIMER = 1;
constexpr UINT BOX_WATCH_MS = 600;
constexpr int LINE_MARGIN = 6;
constexpr int MIN_BOX_WIDTH = 160;

const CFontRef& TitleFont(const CTickModeData& settings)
{
    return settings.GetLargerFont(FontKind::BoldDigits);
}

const CFontRef& GroupFont(const CTickModeData& settings)
{
    return settings.GetSmallerFont(FontKind::Text);
}

// The mark lies to the right of the name's rectangle, so a hit test for the name does not find it.
CRect AlertMarkBehind(const CRect& name)
{
    const CSize size(Measure::smallIcon, Measure::smallIcon);
    return {CPoint(name.right + Measure::cellPadding, name.Centered(size).top), size};
}

}  // namespace

const MessageMap CTickTitleWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_PAINT, &CTickTitleWnd::OnPaint},
        {WM_SIZE, &CTickTitleWnd::OnSize},
        {WM_MOUSEMOVE, &CTickTitleWnd::OnMouseMove},
        {WM_MOUSELEAVE, &CTickTitleWnd::OnMouseLeave},
        {WM_LBUTTONDOWN, &CTickTitleWnd::OnLButtonDown},
        {WM_CONTEXTMENU, &CTickTitleWnd::OnContextMenu},
        {WM_TIMER, &CTickTitleWnd::OnTimer},
        {CVELSymbolEditToolBar::WM_SHOW_DELAY_OVER, &CTickTitleWnd::OnSymbolBoxDue},
        {Notification{CBN_XTP_EXECUTE, CVELSymbolEditToolBar::ID_SYMBOL_COMBO}, &CTickTitleWnd::OnSymbolTyped},
    }};

// The groups come first because the heights that PlaceLinks uses depend on them. The box is hidden
// since it may still hold the text of the symbol before.
void CTickTitleWnd::Reload()
{
    const CStockKey* symbol = m_pane.GetStockKey();
    const bool showsGroups = symbol && m_pane.GetTickSettings().m_showGroupInfo;
    m_groups = showsGroups ? GetSymbolGroups(*symbol) : std::vector<GroupName>();
    HideSymbolBox();
    PlaceLinks();
}

// Counts the groups that Reload fetched last, so after a change of symbol or settings it is right
// only once Reload has run.
int CTickTitleWnd::GetNeededHeight() const
{
    return GetTitleHeight() + GetGroupsHeight();
}

int CTickTitleWnd::GetTitleHeight() const
{
    const CTickModeData& settings = m_pane.GetTickSettings();
    return settings.m_showTitle ? TitleFont(settings).GetHeight() + LINE_MARGIN : 0;
}

int CTickTitleWnd::GetGroupsHeight() const
{
    return m_groups.empty() ? 0 : GroupFont(m_pane.GetTickSettings()).GetHeight() + LINE_MARGIN;
}

// Only the menu button has a tip, as the other links show their own text. The string's ID also
// serves as the tool's ID, and -1 means that there is no tool at the point.
INT_PTR CTickTitleWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int index = HitTest(point);
    if (index < 0 || m_links[index].kind != Link::MenuButton)
        return -1;
    *info = {m_hWnd, IDS_MENU, m_links[index].rect, LoadString(IDS_MENU)};
    return IDS_MENU;
}

void CTickTitleWnd::PlaceLinks()
{
    // Runs with each placement, but makes the tooltip window only while there is none.
    if (!m_tips.GetSafeHwnd() && m_tips.Create(this))
        m_tips.AddHitTestTool(this);
    const CTickModeData& settings = m_pane.GetTickSettings();
    m_links.clear();
    RemoveAlertMarks(*this);
    // An old index could point past the end of the new list, and IsOverSymbol uses it without a
    // check.
    m_hotLink = -1;

    CRect line(0, 0, GetClientRect().right, GetTitleHeight());
    const auto addText = [&](Link::Kind kind, cstr id, cstr text, const CFontRef& font) {
        const int left = line.left + 2 * Measure::cellPadding;
        // A text that is too long ends at the line's right edge and is drawn with an ellipsis. If
        // left is 8, the text 100 wide and the right edge 80, the link spans 8 to 80. A further
        // link would start beyond the edge, and the upper bound then gives it a width of 0 instead
        // of a negative one.
        line.left = std::clamp(left + font.CalcTextSize(text).cx, left, std::max<int>(left, line.right));
        m_links.push_back({kind, {left, line.top, line.left, line.bottom}, id, text});
    };
    if (settings.m_showTitle) {
        // The button is a square as wide as the line is high. Its room is taken off before the
        // name is added, so the name cannot run under it.
        line.right -= line.Height();
        m_links.push_back({Link::MenuButton, {line.right, line.top, line.right + line.Height(), line.bottom}});
        if (const CStockKey* symbol = m_pane.GetStockKey()) {
            const ShownId shown = settings.m_showSymbolID ? ShownId::Yes : ShownId::No;
            addText(Link::Symbol, symbol->GetID(), GetSymbolDisplayText(symbol->GetID(), shown), TitleFont(settings));
        }
    }
    // The second line starts where the title ends, which is 0 when the title is switched off.
    line = {0, line.bottom, GetClientRect().right, GetNeededHeight()};
    for (const GroupName& group : m_groups)
        addText(Link::Group, group.id, group.name, GroupFont(settings));
    Invalidate();
}

void CTickTitleWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = m_pane.GetColorSet();
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, colors.GetColor(Color::BG));
    dc.FillSolidRect(0, client.bottom - 1, client.right, 1,
                     colors.GetColor(m_groups.empty() ? Color::InactiveBorder : Color::GroupInfoBorder));
    dc.SetBkMode(TRANSPARENT);
    for (int index = 0; index < std::ssize(m_links); ++index)
        DrawLink(dc, m_links[index], index == m_hotLink);
}

void CTickTitleWnd::DrawLink(CDC& dc, const Link& link, bool isHot)
{
    const CColorSet& colors = m_pane.GetColorSet();
    if (link.kind == Link::MenuButton) {
        DrawIconPicture(dc, IDI_PANE_MENU, link.rect, Measure::smallIcon,
                        colors.GetColor(isHot ? Color::MouseOverItem : Color::HeadingText));
        return;
    }
    const CTickModeData& settings = m_pane.GetTickSettings();
    const bool isSymbol = link.kind == Link::Symbol;
    const COLORREF color = isSymbol ? GetSymbolNameColor(link.id, &colors) : colors.GetColor(Color::HeadingText);
    const ScopedFont font(dc, (isSymbol ? TitleFont(settings) : GroupFont(settings)).GetFont());
    dc.SetTextColor(color);
    dc.DrawText(link.text, link.rect, DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    // Drawn for the name only, with the symbol's ID, so that the mark belongs to the symbol and
    // not to a group.
    if (isSymbol)
        DrawAlertMark(*this, dc, {link.id, AlertMarkBehind(link.rect)});
    if (isHot)
        dc.FillSolidRect(link.rect.left, link.rect.bottom - LINE_MARGIN / 2 - 1, link.rect.Width(), 1, color);
}

int CTickTitleWnd::HitTest(CPoint point) const
{
    const auto found = std::ranges::find_if(m_links, [&](const Link& link) { return link.rect.PtInRect(point); });
    return found == m_links.end() ? -1 : static_cast<int>(found - m_links.begin());
}

// Repaints only when the hot link changes, as this runs with every move of the mouse.
void CTickTitleWnd::SetHotLink(int index)
{
    if (std::exchange(m_hotLink, index) != index)
        Invalidate();
}

void CTickTitleWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows reports that the mouse has left only after it was asked to, and each report ends the
    // request, so it is made anew here.
    TrackMouseEvent();
    SetHotLink(HitTest(point));
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
    // IsOverSymbol goes by the hot link, which therefore has to be set before this test.
    if (!IsOverSymbol() || m_pane.GetTickSettings().m_lockSymbol)
        return;
    if (!m_symbolBox.GetSafeHwnd()) {
        m_symbolBox.CreateToolBar(WS_CHILD, this);
        m_symbolBox.CreateSymbolCombo(MIN_BOX_WIDTH);
    }
    // OnSymbolBoxDue places the box when its delay is over. Every move over the name starts the
    // watch timer afresh, so its first check comes 600 ms after the last move.
    m_symbolBox.ShowBar(TRUE, FALSE);
    SetTimer(BOX_WATCH_TIMER, BOX_WATCH_MS);
}

void CTickTitleWnd::OnMouseLeave()
{
    SetHotLink(-1);
}

CPoint CTickTitleWnd::ScreenPointBelow(const Link& link) const
{
    CPoint point(link.rect.left, link.rect.bottom);
    ClientToScreen(&point);
    return point;
}

void CTickTitleWnd::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    const int index = HitTest(point);
    // The alert marks get the click first, even where there is no link, because a mark lies beside
    // the name.
    if (PassMouseToAlertMarks(MarkMouse::Click, *this, point) || index < 0)
        return;
    // This is a copy because the calls below can lead to a Reload, which clears the list that a
    // reference would point into.
    const Link link = m_links[index];
    if (link.kind == Link::MenuButton)
        m_pane.ShowPaneMenu(ScreenPointBelow(link));
    else if (link.kind == Link::Group)
        m_pane.OpenLink(PageFunction::GroupQuotes,
                        m_pane.GetTickSettings().m_symbolID + "|" + CListID(ListType::Group, link.id).ToString());
    else if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->SetSymbolBoxText(link.id, FALSE, FALSE, -1);
}

// Only the name has a menu of its own, which opens below it and not at the mouse. Elsewhere the
// base class handles the click.
void CTickTitleWnd::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    CPoint point = screenPoint;
    ScreenToClient(&point);
    if (const int index = HitTest(point); index >= 0 && m_links[index].kind == Link::Symbol)
        m_pane.ShowSymbolMenu(ScreenPointBelow(m_links[index]));
    else
        CWnd::OnContextMenu(clicked, screenPoint);
}

void CTickTitleWnd::OnSymbolBoxDue()
{
    // The mouse may have left the name, or the links may have been rebuilt, during the delay. The
    // test also ensures that the hot link is a valid index for the lines below.
    if (!IsOverSymbol())
        return HideSymbolBox();
    const Link& name = m_links[m_hotLink];
    const CString text = GetSymbolInfoText(name.id).value_or(name.id);
    CRect box = name.rect;
    box.InflateRect(Measure::cellPadding, -1);
    // The box may reach beyond a short name: if the text needs 140 pixels, it still gets the
    // minimum of 160, and a name that is wider than that keeps its own width.
    box.right = std::max(box.right, box.left + std::max(MIN_BOX_WIDTH, m_symbolBox.CalcComboWidth(text)));
    m_symbolBox.SetSymbolText(text);
    m_symbolBox.MoveWindow(box);
    m_symbolBox.ShowBar(FALSE, FALSE);
}

// Closes the symbol box, unless the user points at it or types in it.
void CTickTitleWnd::OnTimer(UINT_PTR /*id*/)
{
    // Once the pointer is on the box, the title no longer counts it as being over the name, so the
    // box's own rectangle is tested as well. The focus keeps the box open while the user types
    // with the mouse elsewhere.
    const bool isInUse =
        m_symbolBox.IsWindowVisible()
        && (m_symbolBox.GetWindowRect().PtInRect(GetCursorPos()) || m_symbolBox.IsSymbolWindow(GetFocus()));
    if (!isInUse && !IsOverSymbol())
        HideSymbolBox();
}

void CTickTitleWnd::OnSymbolTyped()
{
    // Notices that come while the box is hidden change nothing.
    if (!m_symbolBox.IsWindowVisible())
        return;
    // The text and the focus are read before the box is hidden, since hiding a window can take the
    // focus from it. The pane gets the focus only if the box had it.
    const CString typed = m_symbolBox.GetSymbolText();
    const bool hadFocus = m_symbolBox.IsSymbolWindow(GetFocus());
    HideSymbolBox();
    if (hadFocus)
        m_pane.SetFocus();
    m_pane.ShowTypedSymbol(typed);
}

// Can be called before the box exists, as Reload does; stopping a timer that does not run is
// harmless.
void CTickTitleWnd::HideSymbolBox()
{
    KillTimer(BOX_WATCH_TIMER);
    if (m_symbolBox.GetSafeHwnd())
        m_symbolBox.HideBar(TRUE);
}
