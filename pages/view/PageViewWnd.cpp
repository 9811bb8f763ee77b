/*
 * Shows the active page of a set and links its panes with the document, the main window and the
 * order form. Each page gets its own split window when it is first shown, which is then hidden and
 * kept for later. Tabs, options, editing and symbol groups are left to four parts that also take
 * part in command handling. A symbol comes in from a pane or a message, is spread by the sync part
 * and then reaches the tool bar and the order form. OnCreate must fetch the page set before
 * InitialUpdate shows a page; until then, and after OnDestroy, m_shown is null.
 */
#include "pages/view/PageViewWnd.h"

#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/common/Messages.h"
#include "modules/common/WindowUtil.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/PageKeys.h"
#include "pages/view/PageOptions.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/PageTabs.h"
#include "pages/view/PaneEditor.h"
#include "pages/view/SymbolSync.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/SymbolMessages.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/InTimer.h"
#include "platform/windows/Seen.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TOO_MANY_TABS = 35092;  // 無法加入，頁面內至多只能有%d個資訊內容
// The panes leave this strip free, so the border colour from OnPaint shows there.
constexpr int gapBesideTabs = 3;

// Returns who is changing the symbol, a timer or the program. Choices of the user are reported by TakeChoice.
SymbolChange::By WhoTurns()
{
    // Holds only while the timer's call is still running, so it has to be asked before work is
    // posted for later.
    return IsInTimer() ? SymbolChange::By::Itself : SymbolChange::By::Program;
}

}  // namespace

const MessageMap CPageViewWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_CREATE, &CPageViewWnd::OnCreate},
                                              {WM_DESTROY, &CPageViewWnd::OnDestroy},
                                              {WM_PAINT, &CPageViewWnd::OnPaint},
                                              {WM_SIZE, &CPageViewWnd::UpdateLayout},
                                              {WM_SETFOCUS, &CPageViewWnd::OnSetFocus},
                                              {WM_TIMER, &CPageViewWnd::OnTimer},
                                              {WM_COLOR_SET_CHANGED, &CPageViewWnd::OnColorSetChanged},
                                              {CMultiDocTabCtrl::WM_TAB_CHOSEN, &CPageViewWnd::OnTabChosen},
                                              {CMultiDocTabCtrl::WM_TAB_MENU, &CPageViewWnd::OnTabMenu},
                                              {WM_SHOW_SYMBOL, &CPageViewWnd::OnSymbolMessage},
                                              {WM_SHOW_LIST, &CPageViewWnd::OnListMessage},
                                              {WM_SYMBOL_TO_ALL_PANES, &CPageViewWnd::OnSymbolToAllPanes},
                                          }};

// The parts receive the view before it has a window or a page set. Their windows can be created in
// OnCreate at the earliest.
CPageViewWnd::CPageViewWnd()
    : m_tabs(std::make_unique<CPageTabs>(*this))
    , m_options(std::make_unique<CPageOptions>(*this))
    , m_editor(std::make_unique<CPaneEditor>(*this))
    , m_sync(std::make_unique<CSymbolSync>(*this))
{
}

CPageViewWnd::~CPageViewWnd()
{
    // Destroys the window while this is still a CPageViewWnd, so that OnDestroy runs and finds the
    // parts alive. In the base class's destructor they would be gone.
    DestroyWindow();
}

CPageSplitWnd* CPageViewWnd::FindPageSplit(const CPageData* page) const
{
    // Compares addresses, not positions or content, so a page keeps its window when the pages are
    // reordered, and a clone gets its own.
    const auto found = std::ranges::find(m_splits, page, [](const auto& split) { return &split->GetPage(); });
    return found == m_splits.end() ? nullptr : found->get();
}

void CPageViewWnd::ShowActivePage()
{
    m_tabs->Refresh();
    // The page is the same, but the tabs may have come or gone and changed the room for the panes.
    if (m_shown && &m_shown->GetPage() == GetActivePageData())
        return UpdateLayout();

    // Asked before the old page is hidden, as that can move the focus. The new page gets the focus
    // only if the view had it, so a timer's turn does not disturb typing elsewhere.
    const bool hadFocus = IsChild(GetFocus());
    if (m_shown) {
        m_shown->SetPanesShown(false);
        m_shown->GetActiveFrame()->SetActive(FALSE);
        m_shown->ShowWindow(SW_HIDE);
    }
    m_shown = FindPageSplit(GetActivePageData());
    const bool isNew = !m_shown;
    if (isNew) {
        // The vector holds unique_ptrs, so this plain pointer stays valid when the vector grows.
        m_shown = m_splits.emplace_back(std::make_unique<CPageSplitWnd>(*this, m_pages->pages[m_pages->Active])).get();
        m_shown->Create(GetPanesRect());
    }
    UpdateLayout();
    // Shows the page without activating it, since a timer may be the cause.
    m_shown->ShowWindow(SW_SHOWNA);
    if (isNew)
        m_shown->InitialUpdate();
    else
        m_shown->SetPanesShown(true);
    m_shown->GetActiveFrame()->SetActive(TRUE);
    if (hadFocus)
        OnSetFocus();

    // Comes last, when m_shown already points to another page; earlier it could be left pointing
    // to a destroyed window.
    std::erase_if(m_splits, [&](const auto& split) {
        const bool isDeleted =
            std::ranges::count(m_pages->pages, &split->GetPage(), &std::shared_ptr<CPageData>::get) == 0;
        // The comma destroys the window and then yields true, and the && keeps this from happening
        // to pages that still exist.
        return isDeleted && (split->DestroyWindow(), true);
    });
}

int CPageViewWnd::GetPaneFrameCount() const
{
    return m_shown ? m_shown->GetPaneCount() : 0;
}

CPaneFrame* CPageViewWnd::GetPaneFrameAt(int index) const
{
    // The index is passed on as it is; null here means that no page is shown.
    return m_shown ? m_shown->GetFrame(index) : nullptr;
}

CPaneWnd* CPageViewWnd::GetActivePaneWnd() const
{
    const CPaneFrame* frame = GetActivePaneFrame();
    return frame ? frame->GetActivePaneWnd() : nullptr;
}

bool CPageViewWnd::IsPaneZoomed() const
{
    return m_shown && m_shown->IsPaneZoomed();
}

bool CPageViewWnd::IsPlainFullScreen() const
{
    const IMainFrame* frame = GetMainFrame(GetParent());
    return frame && frame->IsPlainFullScreen();
}

void CPageViewWnd::UpdateLayout()
{
    const CRect panes = GetPanesRect();
    // The left edge is above 0 exactly when GetPanesRect has left room for tabs. Otherwise the
    // empty rectangle hides them.
    m_tabs->Place(panes.left > 0 ? CRect(0, 0, Measure::uprightTabs, panes.bottom) : CRect());
    if (m_shown)
        m_shown->MoveWindow(panes);
}

// Tells the user when there is no room, so callers need only stop. With MAX_TABS - 1 tabs in the
// set, one more fits and two do not.
bool CPageViewWnd::CheckRoomForTabs(int count)
{
    const bool hasRoom = m_pages->GetTabCount() + count <= CMultiPageData::MAX_TABS;
    if (!hasRoom)
        ShowMessageBox(this, Format(LoadString(IDS_TOO_MANY_TABS), CMultiPageData::MAX_TABS));
    return hasRoom;
}

void CPageViewWnd::InitialUpdate()
{
    // Chooses the pointer as the drawing tool of a new page, but leaves the inspector if it was in use.
    IMainFrame* frame = GetMainFrame(this);
    if (frame && frame->GetToolMgr()->GetCurrentToolID() != Tool::Inspector)
        frame->GetToolMgr()->SetCurrentTool(Tool::Pointer);
    ShowActivePage();
    m_tabs->UpdateRotation();
}

void CPageViewWnd::OnViewShown(BOOL shown)
{
    if (m_shown)
        m_shown->SetPanesShown(shown);
}

// Prepares the panes of all pages that have windows, hidden ones too. OnDestroy calls it as well,
// so it may run twice.
void CPageViewWnd::ReleaseDocumentData()
{
    // Set first, so that changes the panes report while closing no longer reach the document.
    m_isReleased = true;
    for (const auto& split : m_splits)
        std::ranges::for_each(split->GetFrames(), &CPaneFrame::PrepareClose);
}

// An empty symbol counts as none, even if the pane reports success.
BOOL CPageViewWnd::GetCurrentSymbol(CString& id) const
{
    return GetActivePaneWnd() && GetActivePaneWnd()->GetSymbol(id) && !id.empty();
}

CString CPageViewWnd::GetShownSymbol() const
{
    return GetActivePaneWnd() ? m_sync->GetShownSymbol() : CString();
}

BOOL CPageViewWnd::GetCurrentListText(CString& list) const
{
    return GetActivePaneWnd() && GetActivePaneWnd()->GetListName(list) && !list.empty();
}

BOOL CPageViewWnd::CanTakeSymbol(cstr id) const
{
    // The text may carry a list after the bar: for "2330.TW|list" only "2330.TW" is looked up. A
    // symbol missing from the table is not refused here but left to the pane.
    const SharedAttr symbol = GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(GetSubstringBefore(id, "|"));
    if (symbol && symbol->type == SymbolType::TextPage)  // no pane can show a text page
        return FALSE;
    return GetActivePaneWnd() && GetActivePaneWnd()->AcceptsSymbol(id) && m_sync->ReachesSymbolPane();
}

BOOL CPageViewWnd::CanGoBack() const
{
    return GetActivePaneWnd() && GetActivePaneWnd()->CanGoBack();
}

// Call only after CanGoBack has returned TRUE, because the active pane is not checked again.
void CPageViewWnd::GoBack()
{
    GetActivePaneWnd()->GoBack();
}

// Returns the indexes of the active page and pane as "page;pane".
CString CPageViewWnd::GetPlace() const
{
    return fmt::format("{};{}", m_pages->Active, GetActivePageData()->Active);
}

void CPageViewWnd::ReturnToPlace(cstr place)
{
    // "1;2" means the second page and its third pane. Text with fewer than two parts, the present
    // place and a page that does not exist are ignored.
    const std::vector<CString> parts = Split(place, ';');
    if (parts.size() < 2 || place == GetPlace() || !m_pages->GetPage(ToInt(parts[0])))
        return;
    // The page has to be switched first, since the pane's index counts within the new page.
    m_tabs->SwitchPage(ToInt(parts[0]));
    ActivateWindowFrame(GetPaneFrameAt(ToInt(parts[1])));
    SetPageModified(0);
}

BOOL CPageViewWnd::PreviewKey(UINT key)
{
    return GetActivePaneWnd() && GetActivePaneWnd()->OnSyncCommand(static_cast<int>(key));
}

BOOL CPageViewWnd::HandleTypedCode(CString& code)
{
    return RunPageCode(*this, code);
}

BOOL CPageViewWnd::HandleKey(UINT key)
{
    BOOL passOn = TRUE;
    // The pane goes first. If it does not use the key, it can still clear passOn to keep the key
    // from being tried as a function key.
    if (CPaneWnd* pane = GetActivePaneWnd(); pane && pane->RunKeyCode(key, passOn))
        return TRUE;
    return passOn && TranslateFunctionKey(key);
}

PageState CPageViewWnd::GetPageState() const
{
    // Describes the page on display, which can differ from the active one while pages are being
    // switched. Before the first is shown, the active one is used.
    const CPageData& page = m_shown ? m_shown->GetPage() : *GetActivePageData();
    const CvelDoc* document = GetViewDocument();
    return {.isSystem = m_pages->System,
            .isLocked = m_pages->Lock,
            .isRotating = m_pages->Rotate && m_pages->GetPageCount() > 1,
            .openedBy = document ? document->WhoOpens() : SymbolChange::By::User,
            .isWarrantPage = page.IsWarrantPage(),
            .isZoomed = IsPaneZoomed(),
            .syncsSymbol = m_pages->SyncSymbol,
            .showsSyncState = m_sync->ShowsState(),
            .showsCrossLine = page.ShowCrossLine,
            .paneCount = page.GetPaneCount()};
}

void CPageViewWnd::SetPageModified(int level, BOOL updateTitles, BOOL force)
{
    // Once the data has been released the document hears of no more changes, but the bars are
    // still told.
    if (CvelDoc* document = GetViewDocument(); document && !m_isReleased)
        document->SetModifiedLevel(level, updateTitles, force);
    TellBarsSoon();  // shows the pane's symbol in the tool bar and the order bar, since it may have changed
}

void CPageViewWnd::TellBarsSoon()
{
    // The cause is captured now, while WhoTurns can still tell, but the symbol is read when the
    // call runs, so that it is the latest one. A view hidden by then changes nothing.
    PostCall(m_hWnd, [this, by = WhoTurns()] {
        const CString symbol = IsWindowVisible() ? GetShownSymbol() : CString();
        if (IMainFrame* frame = GetMainFrame(this); frame && !symbol.empty())
            frame->SetSymbolBoxText(symbol, FALSE, FALSE, 0);
        LetOrdersFollow(by);
    });
}

CPaneFrame* CPageViewWnd::GetActivePaneFrame() const
{
    return m_shown ? m_shown->GetActiveFrame() : nullptr;
}

BOOL CPageViewWnd::ActivateWindowFrame(CWnd* window)
{
    // Climbs from any control inside a pane to the direct child of the split window. Null or a
    // window outside the page ends in FALSE.
    while (window && window->GetParent() != m_shown)
        window = window->GetParent();
    auto* frame = dynamic_cast<CPaneFrame*>(window);
    if (!frame)
        return FALSE;
    if (frame != GetActivePaneFrame()) {
        // Has to come before the switch, while the pane being left is still the active one.
        m_sync->OnLeavePane();
        m_shown->SetActiveFrame(frame);
        SetPageModified(Modified::View);
        PostCall(m_hWnd, [this] { TakeChoice(); });  // called after the click, which may still change the pane's symbol
    }
    // Leaves the focus alone if it is already inside the pane; otherwise a field the user has just
    // clicked would lose it.
    if (!frame->IsChild(GetFocus()))
        frame->SetFocus();
    return TRUE;
}

void CPageViewWnd::TakeChoice()
{
    // The call may have been posted, so the page can be gone or hidden by now.
    if (!m_shown || !IsWindowVisible())
        return;
    RestartIntervals();
    IOrderEntry* orders = GetOrderEntry(this);
    if (const CString symbol = GetShownSymbol(); orders && !symbol.empty())
        orders->PriceToOrder(symbol);
}

// Needs a shown page; both callers check for one.
void CPageViewWnd::RestartIntervals()
{
    m_tabs->UpdateRotation();
    // Passing the present state starts the interval again for frames that rotate and leaves the
    // others at rest.
    for (CPaneFrame* frame : m_shown->GetFrames())
        frame->StartRotation(frame->IsRotating());
}

void CPageViewWnd::KeepPicked()
{
    // A symbol brought by a timer must not restart the intervals, or one rotation would keep
    // putting off the others.
    if (m_shown && s_isSetOffByUser)
        RestartIntervals();
}

void CPageViewWnd::LetOrdersFollow(SymbolChange::By by)
{
    IOrderEntry* orders = IsWindowVisible() ? GetOrderEntry(this) : nullptr;
    if (const CString symbol = GetShownSymbol(); orders && !symbol.empty())
        orders->FollowPage(*this, {symbol, by});
}

UINT CPageViewWnd::GetSyncPickCursor() const
{
    return m_sync->GetPickCursor();
}

void CPageViewWnd::SetSymbolFromPane(cstr id, CWnd* source, BOOL openLinked, BOOL broadcast, cstr sendText,
                                     int editFlag)
{
    // Stops as well if the rules of the sync part have already dealt with the symbol, as on a
    // warrant page.
    if (id.empty() || !GetActivePaneWnd() || m_sync->ApplyRulesToSymbol(id))
        return;
    const CString text = sendText.empty() ? id : sendText;
    IMainFrame* frame = GetMainFrame(this);
    if (frame)
        frame->SetSymbolBoxText(text, FALSE, FALSE, editFlag);
    // Opening the linked view goes before spreading. Without a main window the symbol is spread
    // instead, if broadcast is set; with neither, only the symbol box changes.
    if (openLinked && frame) {
        frame->OpenSymbolInActiveView(text, TRUE);
    } else if (broadcast) {
        KeepPicked();
        m_sync->SpreadPickedSymbol(source, text);
        // Tells the order form at once who has changed the symbol: later WhoTurns could no longer find out that it was
        // a timer.
        LetOrdersFollow(WhoTurns());
    }
}

BOOL CPageViewWnd::OpenSymbolPage(cstr id, cstr listText)
{
    // Joins symbol and list with a bar, the form that CanTakeSymbol takes apart: "2330.TW" and
    // "list" become "2330.TW|list".
    return !id.empty() && m_sync->OpenSymbolPage(listText.empty() ? id : CString(id + "|" + listText));
}

void CPageViewWnd::SyncSymbolToGroup(CWnd* source, int syncId, cstr id)
{
    KeepPicked();
    TellBarsSoon();  // shows the new symbol in the tool bar and the order bar, even if no other pane follows
    m_sync->SpreadSymbol(source, syncId, id);
}

void CPageViewWnd::SyncListToGroup(CWnd* source, int syncId, const CListID& list)
{
    m_sync->SpreadList(source, syncId, list);
}

void CPageViewWnd::NotifyFrameOfList(int mode, const CListID* list)
{
    if (IMainFrame* frame = GetMainFrame(this))
        frame->SetDockGridsList(mode, list);
}

BOOL CPageViewWnd::PreTranslateMessage(MSG* message)
{
    CPaneWnd* pane = GetActivePaneWnd();
    if (pane && IsOwnKeyMessage(*message)) {
        // FALSE lets the character go on to the pane as usual, skipping the base class, which
        // might take it as a shortcut.
        if (message->message == WM_CHAR && pane->WantsToolKeys(message))
            return FALSE;
        if (message->message == WM_KEYDOWN && RunPageKey(*this, static_cast<UINT>(message->wParam)))
            return TRUE;
    }
    return CChildViewWnd::PreTranslateMessage(message);
}

BOOL CPageViewWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if (!m_shown)
        return FALSE;
    // The active pane is asked first, so its handler wins over one of the page for the same
    // command. Then come the view and the parts in turn, up to the first that handles it.
    if (CPaneFrame* frame = GetActivePaneFrame(); frame && frame->OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    if (CChildViewWnd::OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    CCmdTarget* const parts[] = {m_options.get(), m_editor.get(), m_tabs.get(), m_sync.get()};
    return std::ranges::any_of(parts, [&](CCmdTarget* part) { return part->OnCmdMsg(id, code, extra, handlerInfo); });
}

int CPageViewWnd::OnCreate()
{
    const CvelDoc* document = GetViewDocument();
    // Returning -1 makes the creation of the window fail, so no view exists without a page set.
    if (!document || !document->IsPageDocument())
        return -1;
    m_pages = document->GetMultiPageData();
    return m_tabs->Create() ? 0 : -1;
}

void CPageViewWnd::OnDestroy()
{
    // Picking ends first, while the panes it deals with are still there.
    m_sync->EndPicking();
    ReleaseDocumentData();
    // The child windows go after this one, and their last calls must find no page here.
    m_shown = nullptr;
}

void CPageViewWnd::OnPaint()
{
    CPaintDC(this).FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::PageBorder));
}

void CPageViewWnd::OnSetFocus()
{
    if (CPaneFrame* frame = GetActivePaneFrame())
        frame->SetFocus();
}

void CPageViewWnd::OnTimer(UINT_PTR)
{
    // A page does not turn while a question is open, or while the user works with it.
    if (IsWindowVisible() && !IsUserBusy() && !IsUserTypingIn(*this) && !GetSyncPickCursor())
        m_tabs->RotateToNextPage();
}

LRESULT CPageViewWnd::OnTabChosen(WPARAM index, LPARAM)
{
    m_tabs->SwitchPage(static_cast<int>(index));
    // A clicked tab is the user's choice, so it restarts the intervals and fills the order form. A
    // turn by the timer goes without this.
    TakeChoice();
    return 0;
}

LRESULT CPageViewWnd::OnTabMenu(WPARAM screenPoint, LPARAM)
{
    // The parameter is the address of the sender's point, so the message has to be sent, not
    // posted.
    m_tabs->ShowMenu(*FromParam<const CPoint>(screenPoint));
    return 0;
}

LRESULT CPageViewWnd::OnSymbolMessage(WPARAM symbol, LPARAM)
{
    return m_sync->ShowSymbol(FromParam<const char>(symbol));
}

LRESULT CPageViewWnd::OnListMessage(WPARAM list, LPARAM extra)
{
    return m_sync->ShowList(*FromParam<const CListID>(list), FromParam<const char>(extra));
}

LRESULT CPageViewWnd::OnSymbolToAllPanes(WPARAM symbol, LPARAM by)
{
    // Goes round the groups: the active pane of every frame on the shown page gets the symbol,
    // whatever its group.
    const SymbolChange change = ReadSymbolChange(symbol, by);
    for (int index = 0; index < GetPaneFrameCount(); ++index)
        SendSymbolChange(*GetPaneFrameAt(index)->GetActivePaneWnd(), change);
    return TRUE;
}

CRect CPageViewWnd::GetPanesRect() const
{
    CRect rect = GetClientRect();
    // With tabs the panes start 3 pixels to the right of them; without tabs the left edge stays at
    // 0, which UpdateLayout relies on.
    if (m_pages->ShowTab && !IsPlainFullScreen())
        rect.left = Measure::uprightTabs + gapBesideTabs;
    return rect;
}
