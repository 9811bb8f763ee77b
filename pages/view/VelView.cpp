#include "pages/view/VelView.h"

#include "app/MainFrameInterface.h"
#include "app/commands/PageCommands.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneMessages.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/printing/PrintedTable.h"
#include "platform/printing/SheetFrame.h"
#include "platform/web/WebViewHost.h"
#include "platform/windows/UserElsewhere.h"

namespace {

constexpr UINT rootWindowId = 1;
constexpr UINT_PTR AUTO_SAVE_TIMER = 1, TRUST_TIMER = 2;
constexpr UINT AUTO_SAVE_DELAY_MS = 3000;
constexpr UINT AUTO_SAVE_RETRY_MS = 30'000;  // wait after a failed attempt, for instance on a full disk
// TRUST_DELAY_MS: how long a new page counts as the possible cause if the program dies, and then waits for a click at
// the next start. After that it has had its first quotes and history, and the user has had the time to leave it.
constexpr UINT TRUST_DELAY_MS = 10'000;

}  // namespace

const MessageMap CvelView::s_messages{
    &CView::s_messages,
    {
        {WM_SIZE, &CvelView::OnSize},
        {WM_SETFOCUS, &CvelView::OnSetFocus},
        {WM_DESTROY, &CvelView::OnDestroy},
        {WM_TIMER, &CvelView::OnTimer},
        {WM_SHOW_SYMBOL, &CvelView::PassToRoot},
        {WM_SHOW_LIST, &CvelView::PassToRoot},
        {WM_SYMBOL_TO_ALL_PANES, &CvelView::PassToRoot},
        {Command{PageCommand::Refresh}, &CvelView::OnRefresh},
        {Command{PageCommand::PrintPreview, PageCommand::PrintToPicture}, &CvelView::OnPrintCommand},
        {UpdateCommand{PageCommand::PrintPreview, PageCommand::PrintToPicture}, &CvelView::OnUpdatePrintCommand},
    }};

CvelView::CvelView() = default;
CvelView::~CvelView() = default;

CvelDoc* CvelView::GetDocument() const
{
    return static_cast<CvelDoc*>(CView::GetDocument());
}

std::shared_ptr<CChildViewWnd> CvelView::TakeUsedRoot()
{
    if (!m_root || !m_root->IsAtWork())
        return nullptr;
    const auto root = std::exchange(m_root, nullptr);
    root->GoOutOfSight();
    return root;
}

void CvelView::ActivateRootWindow(BOOL active)
{
    if (!m_root)
        return;
    if (active)
        ForgetPaneList();
    m_root->OnViewShown(active);
}

// Clears the list in the tool bars, which belonged to another pane. Panes that have a list then report it themselves.
void CvelView::ForgetPaneList()
{
    if (IMainFrame* frame = GetMainFrame(this))
        frame->SetDockGridsList(PaneMode::Unassigned, nullptr);
}

void CvelView::AutoSaveSoon()
{
    if (!std::exchange(m_isAutoSaveDue, true))
        SetTimer(AUTO_SAVE_TIMER, AUTO_SAVE_DELAY_MS);
}

void CvelView::OnTimer(UINT_PTR id)
{
    KillTimer(id);
    if (id == TRUST_TIMER)
        return GetDocument()->TrustPage();
    m_isAutoSaveDue = !GetDocument()->AutoSaveSilently();
    if (m_isAutoSaveDue)
        SetTimer(id, AUTO_SAVE_RETRY_MS);
}

void CvelView::OnInitialUpdate()
{
    SetTimer(TRUST_TIMER, TRUST_DELAY_MS);
    const CPageUrl url = GetDocument()->GetPageUrl();
    const CPageData* page = GetDocument()->GetActivePageData();
    const RootWindowKind* kind = FindRootWindowKind(url, page ? page->Content : CString());
    CNavRecord* const visit = GetDocument()->IsStartPage() ? nullptr : GetDocument()->GetHistory().GetRecord();
    const auto left = visit ? std::exchange(visit->leftRoot, nullptr) : nullptr;
    if (std::exchange(m_rootKind, kind) != kind || left || !m_root || !m_root->ShowNextAddress())
        ReplaceRoot(left);
    if (!m_root)
        return;
    if (!url.GetState().empty())
        m_root->ReturnToPlace(url.GetState());
    if ((GetDocument()->WhoOpens() == SymbolChange::By::User || !IsUserElsewhere(*this)) && IsWindowVisible()
        && GetTopLevelWindow() == GetActiveWindow())
        m_root->SetFocus();
}

BOOL CvelView::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // The root window may handle Back and Forward itself. Otherwise the document says whether they are enabled.
    if (m_root && code == CN_UPDATE_COMMAND_UI && (id == PageCommand::Back || id == PageCommand::Forward))
        m_root->OnCmdMsg(id, code, extra, handlerInfo);
    // While the user types into a field of a web page, Paste belongs to it. A pane pasted into the same box would take
    // the page's place, and what he has typed would be lost.
    auto* const page = id == PageCommand::Paste ? dynamic_cast<CWebViewHost*>(GetFocus()) : nullptr;
    if (page && page->IsEditing() && !handlerInfo) {
        if (code == CN_UPDATE_COMMAND_UI)
            static_cast<CCmdUI*>(extra)->Enable(TRUE);
        else
            page->Paste();
        return TRUE;
    }
    return CView::OnCmdMsg(id, code, extra, handlerInfo) || (m_root && m_root->OnCmdMsg(id, code, extra, handlerInfo));
}

void CvelView::OnSize()
{
    if (m_root && !GetClientRect().IsRectEmpty())
        m_root->MoveWindow(GetClientRect());
}

void CvelView::OnSetFocus()
{
    if (m_root)
        m_root->SetFocus();
}

void CvelView::OnDestroy()
{
    if (m_root) {
        m_root->ReleaseDocumentData();
        m_root->DestroyWindow();
    }
}

LRESULT CvelView::PassToRoot(WPARAM wParam, LPARAM lParam)
{
    return m_root ? m_root->SendMessage(GetCurrentMessage()->message, wParam, lParam) : 0;
}

// Refreshes the panes of this page, and the bars around the page.
void CvelView::OnRefresh()
{
    SendMessageToDescendants(WM_REFRESH_PANE);
    if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->GetFrameWindow().SendMessageToDescendants(WM_REFRESH_PANE, 0, 0, FALSE);
    RedrawWindow();
}

void CvelView::ReplaceRoot(std::shared_ptr<CChildViewWnd> left)
{
    if (m_root) {
        m_root->DestroyWindow();
        m_retiredRoot = std::move(m_root);
    }
    if (!m_rootKind)
        return;
    m_root = left ? left : m_rootKind->make();
    if (!left && !m_root->Create(nullptr, "", WS_CHILD | WS_VISIBLE, GetClientRect(), this, rootWindowId))
        return m_root.reset();
    if (IsWindowVisible())  // a hidden view leaves the bars alone, which belong to the work-space that is shown
        ForgetPaneList();
    if (left)
        left->ReturnTo(*this);
    else
        m_root->InitialUpdate();
}
