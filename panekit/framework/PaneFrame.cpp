/*
 * Runs the window around one pane. The pane's tabs and m_windows are parallel lists that share one
 * index, so a change to one needs the same change to the other; OnCreate fills m_windows and
 * OnDestroy empties it. UpdateLayout gives out the space from top to bottom, and OnPaint draws the
 * border and zoom button around the child windows. ApplySymbolToTabs and SyncTabLists pass symbols
 * and lists between tabs, either to a window that is ready or into the tab's settings. Create must
 * come first, since methods such as UpdateLayout use the active tab without a null check.
 */
#include "panekit/framework/PaneFrame.h"

#include "app/MainFrameInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/WindowUtil.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/ModeToolBar.h"
#include "panekit/framework/MsgWnd.h"
#include "panekit/framework/PaneServices.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"
#include "ui/tabs/MultiDocTabCtrl.h"

namespace {

constexpr UINT IDS_ZOOM_IN = 62660;   // 放大
constexpr UINT IDS_ZOOM_OUT = 62661;  // 縮小
constexpr UINT IDI_ZOOM = 6206;

constexpr UINT ID_TAB_STRIP = 9300;
constexpr UINT_PTR ROTATION_TIMER = 6136;
constexpr int BORDER = 2;
constexpr int LAST_MODE = PaneMode::Count - 1;

}  // namespace

// The mode commands are ranges that run from a base plus 1 to that base plus LAST_MODE, so they
// widen by themselves when PaneMode::Count grows.
const MessageMap CPaneFrame::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CPaneFrame::OnCreate},
        {WM_DESTROY, &CPaneFrame::OnDestroy},
        {WM_SIZE, &CPaneFrame::UpdateLayout},
        {WM_PAINT, &CPaneFrame::OnPaint},
        {WM_SETFOCUS, &CPaneFrame::OnSetFocus},
        {WM_LBUTTONDOWN, &CPaneFrame::OnLButtonDown},
        {WM_COLOR_SET_CHANGED, &CPaneFrame::OnColorSetChanged},
        {WM_TIMER, &CPaneFrame::OnTimer},
        {CMultiDocTabCtrl::WM_TAB_CHOSEN, &CPaneFrame::OnTabChosen},
        {CMultiDocTabCtrl::WM_TAB_MENU, &CPaneFrame::OnTabMenu},

        {Command{PaneCommand::SwitchModeBase + 1, PaneCommand::SwitchModeBase + LAST_MODE}, &CPaneFrame::OnSwitchMode},
        {Command{PaneCommand::WizardForModeBase + 1, PaneCommand::WizardForModeBase + LAST_MODE},
         &CPaneFrame::OnWizard},
        {Command{PaneCommand::Wizard}, &CPaneFrame::OnWizard},
        {Command{PaneCommand::AddTab}, &CPaneFrame::OnAddTab},
        {Command{PaneCommand::DeleteTab}, &CPaneFrame::OnDeleteTab},
        {Command{PaneCommand::RenameTab}, &CPaneFrame::OnRenameTab},
        {Command{PaneCommand::ReorderTabs}, &CPaneFrame::OnReorderTabs},
        {Command{PaneCommand::MultiSync}, &CPaneFrame::OnMultiSync},
        {Command{PaneCommand::ShowTabs}, &CPaneFrame::OnShowTabs},
        {Command{PaneCommand::ShowModeToolBar}, &CPaneFrame::OnShowModeToolBar},
        {Command{PaneCommand::SetRotation}, &CPaneFrame::OnSetRotation},
        {Command{PaneCommand::RestoreSystemPageFromBar}, &CPaneFrame::OnRestoreSystemPage},
        {Command{PaneCommand::RotateNext}, &CPaneFrame::OnRotateNext},

        {UpdateCommand{PaneCommand::SwitchModeBase + 1, PaneCommand::SwitchModeBase + LAST_MODE},
         &CPaneFrame::OnUpdateMode},
        {UpdateCommand{PaneCommand::WizardForModeBase + 1, PaneCommand::WizardForModeBase + LAST_MODE},
         &CPaneFrame::OnUpdateMode},
        {UpdateCommand{FrameCommand::ListCaption, FrameCommand::ShowList}, &CPaneFrame::OnUpdateListChoice},
        {UpdateCommand{PaneCommand::Wizard}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::AddTab, PaneCommand::MultiSync}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::ReorderTabs, PaneCommand::DeleteTab}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::RenameTab}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::ShowTabs}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::ShowModeToolBar}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::SetRotation}, &CPaneFrame::OnUpdateCommand},
        {UpdateCommand{PaneCommand::RestoreSystemPageFromBar}, &CPaneFrame::OnUpdateCommand},
    }};

CPaneFrame::CPaneFrame()
    : m_pane(std::make_shared<CMultiPaneDataSet>())
    , m_tabStrip(std::make_unique<CMultiDocTabCtrl>())
    , m_modeToolBar(std::make_unique<CModeToolBar>())
    , m_toolTip(std::make_unique<CToolTipCtrl>())
{
}

// DestroyWindow must run here: the destructor of CWnd no longer reaches the message handlers of CPaneFrame.
CPaneFrame::~CPaneFrame()
{
    DestroyWindow();
}

BOOL CPaneFrame::Create(CWnd* parent, const CRect& rect, UINT id, std::shared_ptr<CMultiPaneDataSet> pane)
{
    m_pane = std::move(pane);
    // CWnd::Create runs OnCreate, which makes a window for each tab, so the tabs must be complete
    // before it. The added tab also keeps the clamp valid: with no tabs its upper bound would be
    // -1, below the lower one. An Active of 5 with 3 tabs becomes 2.
    if (m_pane->tabs.empty())
        m_pane->tabs.push_back(std::make_shared<CPaneData>());
    m_pane->Active = std::clamp(m_pane->Active, 0, m_pane->GetTabCount() - 1);
    return CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, rect, parent, id);
}

void CPaneFrame::InitialUpdate()
{
    ShowActiveTab();
    StartRotation(TRUE);
}

void CPaneFrame::PrepareClose()
{
    // The timer stops first, so that rotation does not change tabs while the windows prepare to
    // close.
    StartRotation(FALSE);
    for (const auto& window : m_windows)
        window->PrepareClose();
}

void CPaneFrame::SetActive(BOOL active)
{
    // The page must already name this frame as its active one, or NotifyActiveList reports
    // nothing.
    if (active)
        NotifyActiveList();
    if (CPaneWnd* window = GetActivePaneWnd())
        window->ActivateDrawTools(active);
    Invalidate();
}

CPaneWnd* CPaneFrame::GetPaneWnd(int index) const
{
    // The limit is the number of windows, not of tabs: while OnCreate or OnDestroy runs, there can
    // be fewer windows than tabs.
    return index >= 0 && index < GetTabCount() ? m_windows[index].get() : nullptr;
}

PageState CPaneFrame::GetPageState() const
{
    const IPageView* page = GetPageViewWnd();
    return page ? page->GetPageState() : PageState();
}

bool CPaneFrame::IsActiveFrame() const
{
    const IPageView* page = GetPageViewWnd();
    return page && page->GetActivePaneFrame() == this;
}

void CPaneFrame::StartRotation(BOOL on)
{
    // TRUE also stops the timer if the pane no longer rotates, so it can be passed after a change
    // of the rotation settings. A RotateTime of 3 gives 3000 ms.
    if (on && m_pane->Rotate)
        SetTimer(ROTATION_TIMER, m_pane->RotateTime * 1000);
    else
        KillTimer(ROTATION_TIMER);
}

void CPaneFrame::ApplySymbolToTabs(cstr symbol, const CWnd* sender, std::optional<int> syncID)
{
    for (int index = 0; index < GetTabCount(); ++index) {
        const bool isInGroup = !syncID || GetTabData(index)->GetSyncID() == *syncID;
        if (isInGroup && IsMultiSync())
            m_pane->syncSymbol = GetSubstringBefore(symbol, "|");
        // The sender already has the symbol and is skipped. With MultiSync and three tabs, a
        // symbol from the first window goes to the other two. Without MultiSync only the active
        // tab can get it, so nothing is sent if that is the sender.
        if (isInGroup && GetPaneWnd(index) != sender && (IsMultiSync() || index == GetActiveTabIndex()))
            GiveSymbolTo(index, symbol);
    }
    UpdateCaption();
}

void CPaneFrame::SyncTabs()
{
    const CModeData* settings = GetActiveTabData()->GetActiveModeData();
    if (CString symbol; settings && settings->GetSyncSymbol(symbol))
        ApplySymbolToTabs(symbol, GetActivePaneWnd(), std::nullopt);
}

void CPaneFrame::SyncTabLists()
{
    CModeData* source = GetActiveTabData()->GetActiveModeData();
    if (!source || !source->HasListID())
        return;
    const CListID list = *source->GetListID(TRUE);
    for (const auto& window : m_windows) {
        CModeData* settings = window->GetActiveModeData();
        if (!settings || settings == source)
            continue;
        // A window that is ready is sent the list; otherwise the list is stored, provided the
        // settings follow it. Unlike ApplySymbolToTabs, this does not ask for MultiSync, so the
        // caller must decide that.
        if (window->IsReady())
            SendList(*window, list);
        else if (settings->FollowsList(list))
            settings->SetListID(list);
    }
    UpdateCaption();
}

void CPaneFrame::NotifyActiveList()
{
    CModeData* settings = GetActiveTabData()->GetActiveModeData();
    if (IsActiveFrame())
        GetPageViewWnd()->NotifyFrameOfList(GetActiveTabData()->GetMode(),
                                            settings ? settings->GetListID(TRUE) : nullptr);
}

void CPaneFrame::UpdateCaption()
{
    const CPaneWnd* window = GetActivePaneWnd();
    CString symbol;
    // Only in a MultiSync pane do the tabs share a symbol that the strip can name once. In other
    // cases the empty caption replaces an earlier one.
    const bool namesSymbol =
        IsMultiSync() && window && GetModeTraits(window->GetMode()).namesSymbolInCaption && window->GetSymbol(symbol);
    m_tabStrip->SetCaption(namesSymbol ? GetSymbolDisplayText(symbol) : CString());
    m_tabStrip->SetTabs(GetTabTitles(), GetActiveTabIndex());
}

void CPaneFrame::UpdateLayout()
{
    const IMainFrame* mainFrame = GetMainFrame(this);
    const bool isPlain = mainFrame && mainFrame->IsPlainFullScreen();
    const bool hasStrip = ShowsTabs() && !isPlain;
    CRect area = GetClientRect();
    if (!isPlain)
        area.DeflateRect(BORDER, BORDER);

    // In a client area of 400 by 300 with borders, `area` is now 2 to 398 across and 2 to 298
    // down. If Measure::paneTabs were 20, the strip would take 2 to 22 and the rest would start at
    // 23.
    CRect strip(area.left, area.top, area.right, area.top + Measure::paneTabs);
    const PageState page = GetPageState();
    const bool canZoom = hasStrip && page.paneCount > 1 && !page.isWarrantPage;
    // The button is cut from the right end of the strip before the strip is placed, so they do not
    // overlap. An empty rectangle turns off its painting, tool tip and click.
    m_zoomButton = canZoom ? TakeRight(strip, Measure::paneTabs) : CRect();
    m_tabStrip->MoveWindow(strip);
    m_tabStrip->ShowWindow(hasStrip ? SW_SHOWNA : SW_HIDE);
    if (hasStrip)
        area.top = strip.bottom + 1;
    PlaceModeToolBar(area, !isPlain);

    // Places the active tab's window in the rest of the area. Any other window is placed when its tab is selected.
    area.right = std::max(area.left, area.right);
    // A very small frame would otherwise give a negative size: a height of 3 less two borders runs
    // from 2 to 1, and becomes 2 to 2.
    area.bottom = std::max(area.top, area.bottom);
    if (CPaneWnd* window = GetActivePaneWnd())
        window->MoveWindow(area);
    if (CWnd* message = GetDlgItem(CMsgWnd::ID))
        message->SetWindowPos(&wndTop, area.left, area.top, area.Width(), area.Height(), SWP_NOACTIVATE);
    Invalidate();
}

// Shows or hides the tool bar, and takes its height off `area`. An unassigned tab has no tool bar.
void CPaneFrame::PlaceModeToolBar(CRect& area, bool isWanted)
{
    const int mode = GetActiveTabData()->GetMode();
    const bool isShown = isWanted && m_pane->ShowModeTB && mode != PaneMode::Unassigned;
    if (isShown) {
        m_modeToolBar->ShowToolsOf(mode);
        // The bar must not reach below the area. With a top of 23, a bar height of 30 and a bottom
        // of 40, it ends at 40 and leaves no height for the tab's window.
        const int bottom = std::min(area.top + m_modeToolBar->CalcBarSize().cy, area.bottom);
        m_modeToolBar->MoveWindow({area.left, area.top, area.right, bottom});
        area.top = bottom;
    }
    m_modeToolBar->SetVisible(isShown);  // the buttons of a hidden tool bar need no updates
}

INT_PTR CPaneFrame::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    if (!m_zoomButton.PtInRect(point))
        return -1;
    *info = {m_hWnd, PaneCommand::Zoom, m_zoomButton, LoadString(GetPageState().isZoomed ? IDS_ZOOM_OUT : IDS_ZOOM_IN)};
    return PaneCommand::Zoom;
}

BOOL CPaneFrame::PreTranslateMessage(MSG* message)
{
    const UINT kind = message->message;
    const bool isPress =
        kind == WM_LBUTTONDOWN || kind == WM_RBUTTONDOWN || kind == WM_LBUTTONDBLCLK || kind == WM_RBUTTONDBLCLK;
    // Presses meant for child windows pass here before they are dispatched, so a click inside the
    // pane activates the frame before the child handles it.
    if (IPageView* page = GetPageViewWnd(); page && isPress)
        page->ActivateWindowFrame(this);
    return CWnd::PreTranslateMessage(message);
}

BOOL CPaneFrame::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // The frame's own handlers come first, then the drawing tools, then the tab's window. The last
    // two get a command only when that window is ready.
    if (CWnd::OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    CPaneWnd* window = GetActivePaneWnd();
    IPaneTools* tools = GetPaneServices().tools;
    return window && window->IsReady()
           && ((tools && tools->OnToolCommand(*window, id, code, extra, handlerInfo))
               || window->OnCmdMsg(id, code, extra, handlerInfo));
}

int CPaneFrame::OnCreate(CREATESTRUCT* cs)
{
    // Returning -1 makes Create fail. The strip has to exist before UpdateCaption fills it below.
    if (!m_tabStrip->Create(CMultiDocTabCtrl::Orientation::Horizontal, {}, this, ID_TAB_STRIP)
        || !m_modeToolBar->Create(this))
        return -1;
    for (const auto& tab : m_pane->tabs) {
        std::unique_ptr<CPaneWnd> window = CreatePaneWnd(tab);
        if (!window)
            return -1;
        m_windows.push_back(std::move(window));
    }
    m_toolTip->Create(this);
    m_toolTip->AddHitTestTool(this);
    m_pane->frame = this;
    UpdateCaption();
    return CWnd::OnCreate(cs);
}

void CPaneFrame::OnDestroy()
{
    if (IPageView* page = GetPageViewWnd())
        page->OnPaneFrameDestroyed(this);
    // Another frame may show the pane by now, and its pointer must stay.
    if (m_pane->frame == this)
        m_pane->frame = nullptr;
    // The list is emptied before the windows are destroyed, so GetPaneWnd returns null to calls
    // that arrive meanwhile.
    for (auto& window : std::exchange(m_windows, {}))
        DestroyPaneWnd(std::move(window));
    CWnd::OnDestroy();
}

void CPaneFrame::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    DrawBorder(dc);
    if (!m_zoomButton.IsRectEmpty()) {
        const int color = GetPageState().isZoomed ? Color::ActiveBorder : Color::NotActiveTabText;
        DrawIconPicture(dc, IDI_ZOOM, m_zoomButton, Measure::smallIcon, colors.GetColor(color));
    }
}

void CPaneFrame::OnSetFocus()
{
    if (CPaneWnd* window = GetActivePaneWnd())
        window->SetFocus();
}

void CPaneFrame::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    // The command is posted, not sent, so this handler ends before the page carries it out.
    if (IPageView* page = GetPageViewWnd(); page && m_zoomButton.PtInRect(point))
        page->GetViewWindow().PostMessage(WM_COMMAND, PaneCommand::Zoom);
}

void CPaneFrame::OnTimer(UINT_PTR id)
{
    // A skipped tick is not made up for: the timer runs on and tries again after the next
    // interval.
    if (id == ROTATION_TIMER && !IsUserBusy() && !IsUserTypingIn(*this))
        RotateNext();
}

LRESULT CPaneFrame::OnTabChosen(WPARAM index, LPARAM)
{
    // SelectTab returns nothing, so the index tells whether the tab changed. Choosing the tab in
    // front again must not mark the page as modified.
    const int before = GetActiveTabIndex();
    SelectTab(static_cast<int>(index));
    if (GetActiveTabIndex() == before)
        return 0;
    if (IPageView* page = GetPageViewWnd()) {
        page->SetPageModified(Modified::View, TRUE, FALSE);
        page->TakeChoice();
    }
    return 0;
}

void CPaneFrame::DrawBorder(CDC& dc)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const PageState page = GetPageState();
    const int syncID = GetActiveTabData()->GetSyncID();
    const bool showsGroup =
        syncID != CPaneData::NO_SYNC && page.showsSyncState && !page.isZoomed && !page.isWarrantPage;
    // The sync ID is an offset: ID 2 gives SyncBorder1 + 2, so the colours of the groups must be
    // consecutive.
    const int inner = showsGroup ? Color::SyncBorder1 + syncID : Color::Background;
    const int atRest = showsGroup ? inner : Color::InactiveBorder;

    CRect rect = GetClientRect();
    dc.FrameSolidRect(rect, colors.GetColor(IsActiveFrame() && !page.isWarrantPage ? Color::ActiveBorder : atRest));
    rect.DeflateRect(1, 1);
    dc.FrameSolidRect(rect, colors.GetColor(inner));
}

void CPaneFrame::GiveSymbolTo(int index, cstr symbol)
{
    const CPaneWnd& window = *m_windows[index];
    CModeData* settings = window.GetActiveModeData();
    // Only the shown window gets the full text. A tab behind it, or one that is not ready, has
    // just the part before "|" stored, and only if its settings follow symbols.
    if (window.IsReady() && index == GetActiveTabIndex())
        SendSymbol(window, symbol);
    else if (settings && settings->FollowsSymbol())
        settings->SetSymbol(GetSubstringBefore(symbol, "|"), TRUE);
}

std::vector<CString> CPaneFrame::GetTabTitles() const
{
    std::vector<CString> titles;
    // In a MultiSync pane only the active tab passes true, so the titles depend on which tab is in
    // front and need a refresh when that changes.
    for (const auto& window : m_windows)
        titles.push_back(window->GetTabTitle(!IsMultiSync() || window.get() == GetActivePaneWnd()));
    return titles;
}

void CPaneFrame::SetModified()
{
    // This marks the settings as changed, while OnTabChosen marks only the view. Without a page it
    // does nothing.
    if (IPageView* page = GetPageViewWnd())
        page->SetPageModified(Modified::Settings, TRUE, FALSE);
}
