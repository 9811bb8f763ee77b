/*
 * Stands between a chart window and the drawing tools. OnWndMsg offers messages to OfferToTool
 * first, which passes mouse, keys and cursor to the current tool of the CToolMgr; what is not used
 * goes on to the chart's own message map. The Route that a tool returns starts or stops tracking,
 * during which m_isTracking is true, and each way out of it leads through StopTracking. Drawings
 * live as text in the pane's CPaneData: GetDrawings reads them from there, and SaveDrawings writes
 * them back and tells the other charts.
 */
#include "panekit/tools/ToolPaneBase.h"

#include "app/MainFrameInterface.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/Aim.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/ShownDrawing.h"
#include "panekit/tools/inspector/InspectorTool.h"
#include "platform/windows/MessageLoop.h"
#include "ui/style/ColorSet.h"

const MessageMap CToolPaneBase::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_DRAWINGS_CHANGED, &CToolPaneBase::OnDrawingsChangedElsewhere},
                                           }};

CToolPaneBase::CToolPaneBase()
    : m_drawings(std::make_unique<CDrawingList>())
{
}

CToolPaneBase::~CToolPaneBase()
{
    // After WM_DESTROY the link is cut already. This covers a chart that is deleted while still
    // active.
    if (m_activeIn)
        m_activeIn->ForgetPane();
}

bool CToolPaneBase::AcceptsTool(int tool) const
{
    switch (GetPaneKind()) {
    case PaneKind::Plain: return false;
    case PaneKind::SmallCharts: return tool == Tool::Pointer;
    case PaneKind::Ticks: return tool == Tool::Pointer || tool == Tool::Inspector;
    case PaneKind::Bars: return tool != Tool::TimeSection;
    }
    return false;
}

void CToolPaneBase::SetToolSymbol(cstr id)
{
    CPaneData* owner = GetToolDataOwner();
    if (!owner || owner->GetToolSymbol() == id)
        return;
    // Comes before the change, so that the tool gives up its unfinished work while the old symbol
    // is still set.
    CancelTracking();
    owner->SetToolSymbol(id);
    if (m_activeIn && GetCurrentToolID() == Tool::Inspector)
        m_activeIn->GetInspectorTool().FollowLastBar();
    Invalidate();
}

void CToolPaneBase::OnBarsChanged()
{
    // The pointer serves every chart, so any manager will do. For another tool, m_activeIn is null
    // in all charts but the active one, and the function ends here.
    CToolMgr* manager = GetCurrentToolID() == Tool::Pointer ? GetToolMgr() : m_activeIn;
    if (!manager)
        return;
    // Returns to the pointer if TimeSection, with which the user selects days, does not work for the new symbol or
    // frequency.
    if (GetCurrentToolID() == Tool::TimeSection && !AcceptsTool(Tool::TimeSection))
        manager->SetCurrentTool(Tool::Pointer);
    else
        manager->GetCurrentTool().OnBarsChanged(*this);
}

void CToolPaneBase::InspectBar(int area, int bar)
{
    if (GetCurrentToolID() != Tool::Inspector || !IsToolAllowed())
        return;
    // IsToolAllowed has made sure that there is a manager. ActivatePane sets m_activeIn, which the
    // next line needs.
    GetToolMgr()->ActivatePane(*this);
    m_activeIn->GetInspectorTool().InspectBar(*this, area, bar);
}

void CToolPaneBase::InspectLastBar()
{
    // The lower right corner of the plot lies nearest to the newest bar in view. If there are no
    // bars, bar 0 is passed on.
    const auto last = PointToLogical(MAIN_AREA, GetPlotRect().BottomRight());
    InspectBar(MAIN_AREA, last ? last->point.bar : 0);
}

std::optional<ChartPlace> CToolPaneBase::GetInspectedPlace() const
{
    return m_activeIn ? m_activeIn->GetInspectorTool().FindMarker(*this) : std::nullopt;
}

void CToolPaneBase::ReleaseTool()
{
    if (m_activeIn)
        m_activeIn->DeactivatePane(this);
}

bool CToolPaneBase::IsToolAllowed(int tool) const
{
    const CToolMgr* manager = GetToolMgr();
    if (!manager || !IsInActivePage())
        return false;
    // Tool::Current stands for no tool of its own, so it must be replaced before the checks below.
    if (tool == Tool::Current)
        tool = manager->GetCurrentToolID();
    return tool < Tool::Count && AcceptsTool(tool) && (tool != Tool::TimeSection || manager->GetSectionViewer());
}

int CToolPaneBase::GetCurrentToolID() const
{
    const CToolMgr* manager = GetToolMgr();
    return manager ? manager->GetCurrentToolID() : Tool::Pointer;
}

void CToolPaneBase::DrawShapeDrawings(CDC& dc)
{
    DrawDrawings(dc, true);
}

void CToolPaneBase::DrawLineDrawings(CDC& dc)
{
    DrawDrawings(dc, false);
}

void CToolPaneBase::DrawToolFeedback(CDC& dc)
{
    if (m_activeIn)
        m_activeIn->GetCurrentTool().DrawFeedback(*this, dc);
}

CPaneWnd* CToolPaneBase::GetHostPane() const
{
    return FindAncestor<CPaneWnd>();
}

CPaneData* CToolPaneBase::GetToolDataOwner() const
{
    const CPaneWnd* pane = GetHostPane();
    return pane ? pane->GetPaneData() : nullptr;
}

CToolMgr* CToolPaneBase::GetToolMgr() const
{
    // Without a window there is no parent to ask. The result is then null, and GetCurrentToolID
    // reports the pointer.
    IMainFrame* frame = m_hWnd ? GetMainFrame(GetParent()) : nullptr;
    return frame ? frame->GetToolMgr() : nullptr;
}

const CColorSet& CToolPaneBase::GetColors() const
{
    return *GetFrameColorSet(GetParent());
}

CDrawingList& CToolPaneBase::GetDrawings()
{
    // The list is matched with the owner's symbol and stored text on every call, so nobody has to
    // tell it that either has changed. Without an owner it stays as it is.
    if (const CPaneData* owner = GetToolDataOwner())
        m_drawings->Follow(owner->GetToolSymbol(), owner->GetToolDataCommand());
    return *m_drawings;
}

void CToolPaneBase::SaveDrawings()
{
    Invalidate();
    CPaneData* owner = GetToolDataOwner();
    if (!owner)
        return;
    // The owner still has the text from before the edit, and GetDrawings hands it to Follow.
    // Follow must therefore keep changes that are not yet stored.
    CDrawingList& drawings = GetDrawings();
    // If the text is the same, the other charts are not told and the page does not count as
    // modified.
    if (drawings.WriteStore() == owner->GetToolDataCommand())
        return;
    owner->SetToolDataCommand(drawings.WriteStore());
    // Sent, not posted, so the pointer to the symbol's text need only last for this call. The
    // sender goes along because it has repainted itself already.
    GetTopLevelWindow()->SendMessageToDescendants(WM_DRAWINGS_CHANGED, ToParam(owner->GetToolSymbol().c_str()),
                                                  ToParam(this));
    if (CPaneWnd* pane = GetHostPane())
        pane->SetPageModified(Modified::Settings);
}

BOOL CToolPaneBase::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    if (!OfferToTool(message, wParam, lParam))
        return CWnd::OnWndMsg(message, wParam, lParam, result);
    *result = TRUE;
    return TRUE;
}

bool CToolPaneBase::OfferToTool(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_MOUSEMOVE:
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP: return RouteMouse(message, UnpackPoint(lParam));
    case WM_KEYDOWN:
    case WM_CHAR: return RouteKey(message, static_cast<UINT>(wParam));
    // Only for this window's own client area; child windows and the frame keep their cursors.
    case WM_SETCURSOR: return HWND(wParam) == m_hWnd && LOWORD(lParam) == HTCLIENT && RouteCursor();
    // While a tool is tracking, the right button belongs to it, and the chart must not open a
    // menu.
    case WM_CONTEXTMENU: return m_isTracking;
    case WM_MOUSELEAVE:
        if (IsToolAllowed())
            GetToolMgr()->ShowStatus({});
        break;
    // The chart gets these messages too, as the result stays false.
    case WM_CAPTURECHANGED:
    case WM_CANCELMODE: CancelTracking(); break;
    case WM_DESTROY:
        // Not CancelTracking: the tool must not be asked to work on a window that is being
        // destroyed. ForgetPane resets it instead.
        StopTracking();
        if (m_activeIn)
            m_activeIn->ForgetPane();
        break;
    }
    return false;
}

bool CToolPaneBase::RouteMouse(UINT message, CPoint point)
{
    // A capture without tracking means that the chart itself is using the mouse, for example for a
    // drag of its own. During tracking none of this is asked, so the tool also gets the release
    // that ends its work.
    if (!m_isTracking && (HasCapture() || !IsToolAllowed() || KeepsMouseAt(point)))
        return false;
    const bool isPress = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDOWN;
    // With the mouse captured, presses outside arrive here as well. In a client area 400 pixels
    // wide, x = 399 is inside and x = 400 is not.
    if (m_isTracking && isPress && !GetClientRect().PtInRect(point)) {
        HandOnPress(message, point);
        return true;
    }
    CToolMgr& manager = m_isTracking ? *m_activeIn : *GetToolMgr();
    // A mere move must not take the tool away from another chart, so only buttons activate this
    // one. WM_MOUSELEAVE comes once for each request, hence a new request at every move.
    if (message != WM_MOUSEMOVE)
        manager.ActivatePane(*this);
    else
        TrackMouseEvent();

    // The tool's handler may destroy this chart. The handle, kept in a local variable, shows
    // whether it still exists; if not, the message counts as handled and no member is touched.
    const HWND self = m_hWnd;
    const Route route = manager.GetCurrentTool().OnMouseMessage(*this, message, point);
    return !FromHandle(self) || ApplyRouteCode(route);
}

// Called for a mouse press outside the chart, which has captured the mouse. Cancels the unfinished drawing, and passes
// the press on to the window there.
void CToolPaneBase::HandOnPress(UINT message, CPoint point)
{
    CancelTracking();
    // Goes by way of screen coordinates. If the chart starts at screen x = 100 and the other
    // window at 500, x = 450 becomes 550 and then 50.
    ClientToScreen(&point);
    CWnd* const under = WindowFromPoint(point);
    if (!under)
        return;
    under->ScreenToClient(&point);
    // Posted, so that the other window acts only after this message is finished.
    under->PostMessage(message, 0, PackPoint(point));
}

// Offers a key to the current tool. True: the chart must not use the key itself.
bool CToolPaneBase::RouteKey(UINT message, UINT key)
{
    if (m_isTracking && message == WM_KEYDOWN && key == VK_ESCAPE) {
        CancelTracking();
        return true;
    }
    if (!m_isTracking && !IsToolAllowed())
        return false;
    CToolMgr& manager = m_isTracking ? *m_activeIn : *GetToolMgr();
    manager.ActivatePane(*this);

    const HWND self = m_hWnd;
    const Route route = manager.GetCurrentTool().OnKeyMessage(*this, message, key);
    if (!FromHandle(self) || ApplyRouteCode(route))
        return true;
    // With any tool but the pointer, typed characters, Backspace and click keys are kept from the
    // chart even if the tool has declined them. Other keys go on to it.
    return manager.GetCurrentToolID() != Tool::Pointer
           && (message == WM_CHAR || key == VK_BACK || IsClickKey(message, key));
}

bool CToolPaneBase::RouteCursor()
{
    // Asks for the position itself, because ChooseTool calls this without a mouse message.
    const CPoint point = GetCursorIn(*this);
    if (!IsToolAllowed() || KeepsMouseAt(point))
        return false;
    const UINT cursor = GetToolMgr()->GetCurrentTool().GetCursorID(*this, point);
    if (cursor != 0)
        SetCursor(LoadCursor(cursor));
    return cursor != 0;
}

bool CToolPaneBase::ApplyRouteCode(Route route)
{
    // The handler may have taken the tool out of this chart, and then m_activeIn is null and
    // tracking must not start.
    if (route == Route::StartTracking && !m_isTracking && m_activeIn)
        StartTracking();
    else if (route == Route::StopTracking)
        StopTracking();
    // During tracking even a declined message counts as used, so the chart does not act on it.
    return route != Route::Declined || m_isTracking;
}

void CToolPaneBase::OnDrawingsChangedElsewhere(const char* symbol, const CWnd* sender)
{
    const CPaneData* owner = GetToolDataOwner();
    // A repaint is enough: the next GetDrawings fetches the new text from the owner.
    if (sender != this && owner && EqualsNoCase(owner->GetToolSymbol(), symbol))
        Invalidate();
}

// Captures the mouse, and gives keys to the tool before the accelerators get them. Otherwise Esc would not cancel the
// drawing, and other keys could turn the page. The pointer needs no keys: they cancel its drag.
void CToolPaneBase::StartTracking()
{
    SetCapture();
    m_isTracking = true;
    if (GetCurrentToolID() == Tool::Pointer)
        return;
    m_keysWhileTracking = std::make_unique<CMessageHook>([this](const MSG& message) {
        return message.message == WM_KEYDOWN && RouteKey(WM_KEYDOWN, static_cast<UINT>(message.wParam));
    });
}

void CToolPaneBase::StopTracking()
{
    m_keysWhileTracking.reset();
    // The flag is cleared before the capture is released. ReleaseCapture sends WM_CAPTURECHANGED
    // to this window, and CancelTracking would otherwise take a finished drawing for a cancelled
    // one.
    if (std::exchange(m_isTracking, false) && HasCapture())
        ReleaseCapture();
}

void CToolPaneBase::CancelTracking()
{
    if (!m_isTracking)
        return;
    // Comes first, so that the tool already finds tracking ended in OnCancelMode.
    StopTracking();
    if (m_activeIn)
        m_activeIn->GetCurrentTool().OnCancelMode(*this);
}

// True if the chart lies in the page's active pane. A chart that is on no page counts as active, too.
bool CToolPaneBase::IsInActivePage() const
{
    const CPaneWnd* pane = GetHostPane();
    if (!pane || !pane->GetPageViewWnd())
        return true;
    const CPaneWnd* active = pane->GetActivePaneWnd();
    return active && active->IsChild(this);
}

// Draws the drawings whose kind has a fill colour, or those whose kind has none, so the two passes
// together draw each known kind once. A ToolID without a kind is skipped.
void CToolPaneBase::DrawDrawings(CDC& dc, bool filledShapes)
{
    const CDrawingList& drawings = GetDrawings();
    for (int i = 0; i < drawings.GetShownCount(); ++i) {
        const ToolData& drawing = drawings.GetShown(i);
        const DrawingKind* kind = FindDrawingKind(drawing.ToolID);
        if (kind && kind->fillColor.has_value() == filledShapes)
            for (const CShownDrawing& shown : CShownDrawing::FindAll(*this, drawing))
                shown.Draw(dc);
    }
}
