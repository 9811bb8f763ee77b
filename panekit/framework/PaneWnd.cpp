/*
 * Gives the window of a tab what the window types have in common: settings, titles, symbols, menus
 * and the frame of painting. Create binds the window to the tab's data, InitialUpdate makes it
 * ready, and PrepareClose marks it as closing before it is destroyed. Symbols and lists arrive as
 * messages and go on to OnSymbolSync and OnListSync; the Broadcast methods pass them to other tabs
 * and to the page. Pane frame, page and main frame are looked up when they are needed, and the
 * code allows for their absence.
 */
#include "panekit/framework/PaneWnd.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/settings/AppIni.h"
#include "market/StockList.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/PageSetDlg.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "platform/menus/Menu.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SET_ALERT = 6626;              // 警示設定
constexpr UINT IDS_UNASSIGNED = 58450;            // 未設定
constexpr UINT IDS_SYSTEM_PAGE_SETTINGS = 59327;  // 設定系統頁面參數
constexpr UINT IDM_PANE = 9651;

constexpr UINT WINDOW_ID_BASE = 100;  // a pane window's ID is this + its mode

bool OpensMenuOrDialog(UINT message)
{
    return message == WM_CONTEXTMENU || message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDOWN
           || message == WM_RBUTTONUP;
}

void RequestAlertSetup(const CStockKey& symbol)
{
    AlertSetupRequest request{symbol.GetID(), std::nullopt};
    // The request goes out without a price if the symbol has neither a last nor a reference price.
    if (const int price = symbol.GetQuote().LastOrReference(); price != NO_VALUE)
        request.price = symbol.PriceToDouble(price);
    if (IFrameMgr* manager = GetFrameMgr())
        PostOwned(manager->GetManagerWindow().m_hWnd, WM_SETUP_ALERT, request);
}

}  // namespace

const MessageMap CPaneWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CPaneWnd::OnCreate},
        {WM_DESTROY, &CPaneWnd::OnDestroy},
        {WM_PAINT, &CPaneWnd::OnPaint},
        {WM_CANCELMODE, &CPaneWnd::OnCancelMode},
        {WM_SETCURSOR, &CPaneWnd::OnSetCursor},
        {WM_CONTEXTMENU, &CPaneWnd::OnContextMenu},
        {WM_SHOW_SYMBOL, &CPaneWnd::OnShowSymbol},
        {WM_SHOW_LIST, &CPaneWnd::OnShowList},
        {WM_COLOR_SET_CHANGED, &CPaneWnd::OnColorSetChanged},
        {WM_FONTS_CHANGED, &CPaneWnd::OnFontsChanged},
        {Command{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CPaneWnd::OnFontSize},
        {UpdateCommand{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CPaneWnd::OnUpdateFontSize},
        {Command{PaneCommand::Settings}, &CPaneWnd::OnSettings},
        {UpdateCommand{PaneCommand::Settings}, &CPaneWnd::OnUpdateSettings},
        {Command{PaneCommand::SystemPageSettings}, &CPaneWnd::OnSystemPageSettings},
        {Command{PaneCommand::DefaultFontsFromPane}, &CPaneWnd::OnDefaultFonts},
        {Command{PaneCommand::OpenTrendPage, PaneCommand::OpenTechnicalPage}, &CPaneWnd::OnOpenSymbolPage},
        {UpdateCommand{PaneCommand::OpenTrendPage, PaneCommand::OpenTechnicalPage}, &CPaneWnd::OnUpdateOpenSymbolPage},
    }};

// The tab and its mode are set before the window is made, because messages such as WM_CREATE
// arrive during CWnd::Create. The mode is fixed from here on; CPaneFrame::SwitchMode makes a new
// window for another one. Without WS_VISIBLE, the window stays hidden until ShowActiveTab shows
// it.
BOOL CPaneWnd::Create(CWnd* parent, const CRect& rect, std::shared_ptr<CPaneData> tab)
{
    m_tab = std::move(tab);
    m_mode = m_tab->GetMode();
    m_tab->EnsureModeData(m_mode);
    return CWnd::Create(nullptr, "", WS_CHILD, rect, parent, WINDOW_ID_BASE + m_mode);
}

// CPaneFrame::ShowActiveTab calls this when the tab is first shown. Until then, OnFontsChanged
// does nothing.
void CPaneWnd::InitialUpdate()
{
    m_isReady = true;
    Invalidate();
}

BOOL CPaneWnd::PrepareClose()
{
    m_isClosing = true;
    return TRUE;
}

void CPaneWnd::EditSettings(int firstPage, DefaultButtons buttons)
{
    if (!HasSettingsPages(m_mode) || IsPageLocked())
        return;
    CModePropertySheet sheet(*GetActiveModeData(), this, firstPage);
    sheet.SetShowDefaultButtons(buttons == DefaultButtons::Shown);
    // If the window was marked as closing while the sheet was open, the changes are dropped.
    if (!AskAlone(*this, [&] { return sheet.DoModal() == IDOK; }) || m_isClosing)
        return;
    ApplyModeData(&sheet.GetModeData());
    RefreshFrameTabs();
    SetPageModified(Modified::Settings);
}

// Copies into the existing settings object instead of replacing it, so pointers to that object
// stay valid.
void CPaneWnd::ApplyModeData(CModeData* edited)
{
    GetActiveModeData()->CopyFrom(edited);
    Invalidate();
}

CColorSet& CPaneWnd::GetColorSet() const
{
    return *GetFrameColorSet(GetParent());
}

BOOL CPaneWnd::GetSymbol(CString& id) const
{
    return GetActiveModeData() && GetActiveModeData()->GetSymbol(id);
}

BOOL CPaneWnd::GetListName(CString& text) const
{
    text = GetStockList() ? GetStockList()->GetListID().ToString() : CString();
    return !text.empty();
}

// Of an `id` such as "2330.TW|list", only the part before the bar counts. The pane's own symbol is
// accepted even if the settings do not follow others. Settings with neither a symbol nor a list
// accept none.
BOOL CPaneWnd::AcceptsSymbol(cstr id) const
{
    CModeData* settings = GetActiveModeData();
    const CString symbol = GetSubstringBefore(id, "|");
    CString own;
    if (!settings || !(settings->GetSymbol(own) || settings->HasListID()))
        return FALSE;
    return own == symbol || (settings->FollowsSymbol() && settings->SetSymbol(symbol, FALSE, TRUE));
}

// Adds the name of the list after a bar, as in "2330.TW|name", the form that AcceptsSymbol takes
// apart. A pane without a symbol has no such title, even if it has a list.
BOOL CPaneWnd::GetSymbolTitle(CString& title) const
{
    if (!GetSymbol(title))
        return FALSE;
    if (CString list; GetListName(list))
        title += "|" + list;
    return TRUE;
}

void CPaneWnd::GetDefaultTitle(CString& title, BOOL /*longForm*/) const
{
    title = m_mode == PaneMode::Unassigned ? LoadString(IDS_UNASSIGNED) : GetModeName(m_mode);
}

// A tab without a name falls back to the default title, which depends on its type.
CString CPaneWnd::GetTabTitle(BOOL longForm) const
{
    CString title = m_tab ? m_tab->GetPaneName() : CString();
    if (title.empty())
        GetDefaultTitle(title, longForm);
    return title;
}

// The base window uses no keys, so it returns FALSE and tells the caller to pass the key on.
BOOL CPaneWnd::RunKeyCode(UINT /*key*/, BOOL& passOn)
{
    passOn = TRUE;
    return FALSE;
}

std::unique_ptr<PrintedTable> CPaneWnd::PreparePrint()
{
    return nullptr;
}

void CPaneWnd::ActivateDrawTools(BOOL active)
{
    if (IPaneTools* tools = GetPaneServices().tools)
        tools->ActivateDrawTools(*this, active);
}

CToolMgr* CPaneWnd::GetToolMgr()
{
    IMainFrame* mainFrame = GetMainFrame(this);
    return mainFrame ? mainFrame->GetToolMgr() : nullptr;
}

CPaneFrame* CPaneWnd::GetPaneFrame() const
{
    return FindAncestor<CPaneFrame>();
}

IPageView* CPaneWnd::GetPageViewWnd() const
{
    return FindAncestor<IPageView>();
}

PageState CPaneWnd::GetPageState() const
{
    const IPageView* page = GetPageViewWnd();
    return page ? page->GetPageState() : PageState();
}

// The result is the active tab of the page's active frame, which need not be this window.
CPaneWnd* CPaneWnd::GetActivePaneWnd() const
{
    const IPageView* page = GetPageViewWnd();
    const CPaneFrame* frame = page ? page->GetActivePaneFrame() : nullptr;
    return frame ? frame->GetActivePaneWnd() : nullptr;
}

void CPaneWnd::ActivateFrame()
{
    if (IPageView* page = GetPageViewWnd())
        page->ActivateWindowFrame(this);
}

// Does nothing for a hidden tab, because the caption and the active list of the frame belong to
// the active one.
void CPaneWnd::RefreshActiveFrame()
{
    CPaneFrame* frame = GetPaneFrame();
    if (!frame || frame->GetActivePaneWnd() != this)
        return;
    if (frame->IsMultiSync()) {
        frame->SyncTabLists();
        frame->SyncTabs();
    }
    frame->UpdateCaption();
    frame->NotifyActiveList();
}

void CPaneWnd::RefreshFrameTabs()
{
    if (CPaneFrame* frame = GetPaneFrame())
        frame->UpdateCaption();
}

void CPaneWnd::SetPageModified(int level, BOOL updateTitles, BOOL force)
{
    if (IPageView* page = GetPageViewWnd())
        page->SetPageModified(level, updateTitles, force);
}

// An empty `id` stands for the symbol of the pane's own settings. A tab that is not the active one
// of its frame sends nothing, so a hidden tab that gets a symbol cannot start another round.
void CPaneWnd::BroadcastSymbol(cstr id)
{
    CPaneFrame* frame = GetPaneFrame();
    CString symbol = id;
    if (symbol.empty() && GetActiveModeData())
        GetActiveModeData()->GetSyncSymbol(symbol);
    if (!frame || frame->GetActivePaneWnd() != this || symbol.empty())
        return;
    // Shows the symbol in the other tabs of this pane. If the tab belongs to a symbol group, SyncSymbolToGroup does
    // this.
    if (m_tab->GetSyncID() == CPaneData::NO_SYNC)
        frame->ApplySymbolToTabs(symbol, this, std::nullopt);
    if (IPageView* page = GetPageViewWnd())
        page->SyncSymbolToGroup(this, m_tab->GetSyncID(), symbol);
}

void CPaneWnd::BroadcastSymbolList()
{
    IPageView* page = GetPageViewWnd();
    const CListID* list = GetActiveModeData() ? GetActiveModeData()->GetListID(TRUE) : nullptr;
    // Passes a copy, because synchronizing may change the settings to which `list` points.
    if (page && list)
        page->SyncListToGroup(this, m_tab->GetSyncID(), CListID(*list));
}

void CPaneWnd::SetPageSymbol(cstr id, BOOL openLinked, BOOL broadcast, cstr sendText, int editFlag)
{
    if (IPageView* page = GetPageViewWnd())
        page->SetSymbolFromPane(CString(id), this, openLinked, broadcast, sendText, editFlag);
}

void CPaneWnd::OpenLink(int function, cstr symbol)
{
    if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->ExecuteFunction(function, CString(symbol));
}

// Adapts the menu to the page and lets AdjustContextMenu change it before it is shown. The main
// frame is the preferred owner, because the owner gets the chosen command; without it, the pane
// frame or this window does.
void CPaneWnd::ShowContextMenu(CMenu& menu, CPoint screenPoint)
{
    if (IsRotating())
        return;
    if (!GetPageState().isSystem)
        menu.DeleteMenu(PaneCommand::RestoreSystemPage);
    if (GetAppIni().editSystemPage && GetActiveModeData())
        menu.AppendMenu(MF_STRING, PaneCommand::SystemPageSettings, LoadString(IDS_SYSTEM_PAGE_SETTINGS));
    AdjustContextMenu(&menu);

    // Windows sends (-1, -1) if the menu was opened by keyboard. It then appears at the upper left
    // corner of the window.
    if (screenPoint == CPoint(-1, -1))
        screenPoint = GetWindowRect().TopLeft();
    // Comes before the menu opens, so that a command for the active pane reaches the one that was
    // clicked.
    ActivateFrame();
    IMainFrame* mainFrame = GetMainFrame(this);
    CWnd* owner = mainFrame ? &mainFrame->GetFrameWindow() : GetPaneFrame();
    menu.TrackPopupMenu(TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, owner ? owner : this);
}

void CPaneWnd::AppendAlertMenuItem(CMenu& menu)
{
    menu.AppendMenu(MF_STRING, PaneCommand::SetAlert, LoadString(IDS_SET_ALERT));
}

// SetAlert is handled here and does nothing without a symbol. Other commands are posted to the
// main frame, so they run after the caller has returned.
void CPaneWnd::HandleMenuCommand(UINT command, CStockKey* symbol)
{
    if (command == PaneCommand::SetAlert) {
        if (symbol)
            RequestAlertSetup(*symbol);
    } else if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->GetFrameWindow().PostMessage(WM_COMMAND, command);
}

// Ignores clicks that would open a menu or dialog while the pane or its page rotates: the pane could disappear before
// the user has chosen anything.
BOOL CPaneWnd::PreTranslateMessage(MSG* message)
{
    if (!OpensMenuOrDialog(message->message))
        return CWnd::PreTranslateMessage(message);
    // TRUE means that the message is used up and is not dispatched to the window.
    return IsRotating() || CWnd::PreTranslateMessage(message);
}

// On a split page, a right click opens the menu of the whole page, unless a child window has opened one of its own.
LRESULT CPaneWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_CONTEXTMENU && GetPageState().isSplitPage)
        return GetPageViewWnd()->GetViewWindow().SendMessage(message, wParam, lParam);
    return CWnd::WindowProc(message, wParam, lParam);
}

BOOL CPaneWnd::PreCreateWindow(CREATESTRUCT& cs)
{
    // Keeps the pane from painting over its child windows.
    cs.style |= WS_CLIPCHILDREN;
    return CWnd::PreCreateWindow(cs);
}

int CPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // OnDestroy takes this registration back while the handle is still valid.
    if (GetStockMgr())
        GetStockMgr()->AddNotifyWnd(m_hWnd);
    return CWnd::OnCreate(cs);
}

void CPaneWnd::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CWnd::OnDestroy();
}

// Paints from back to front, so that the overlay lies above the content. The font is set first, so
// the three steps start out with the text font of the settings.
void CPaneWnd::OnPaint()
{
    CPaintDC dc(this);
    if (const CModeData* settings = GetActiveModeData())
        dc.SetFont(settings->GetFont(FontKind::Text).GetFont());
    PaintBackground(&dc);
    PaintContent(&dc);
    PaintOverlay(&dc);
}

void CPaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
}

void CPaneWnd::OnCancelMode()
{
    if (IPaneTools* tools = GetPaneServices().tools)
        tools->CancelTool(*this);
    CWnd::OnCancelMode();
}

BOOL CPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    const IPageView* page = GetPageViewWnd();
    // While the page has a pick cursor, it replaces the pane's own. TRUE stops Windows from
    // setting another one.
    if (!page || page->GetSyncPickCursor() == 0)
        return CWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(page->GetSyncPickCursor()));
    return TRUE;
}

void CPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    CMenu menu = CMenu::LoadPopup(IDM_PANE);
    ShowContextMenu(menu, screenPoint);
}

LRESULT CPaneWnd::OnShowSymbol(WPARAM symbol, LPARAM)
{
    // A null pointer counts as refused. The sender gets this answer as the result of SendSymbol.
    return symbol && OnSymbolSync(FromParam<const char>(symbol));
}

LRESULT CPaneWnd::OnShowList(WPARAM list, LPARAM extra)
{
    return list && OnListSync(*FromParam<const CListID>(list), extra ? FromParam<const char>(extra) : "");
}

void CPaneWnd::OnFontsChanged()
{
    if (IsReady())
        OnFontChanged();
}

void CPaneWnd::OnFontSize(UINT command)
{
    CModeData* settings = GetActiveModeData();
    // Stops if the type has no font or OnFontSizeCmd returns false, so that the page is not marked
    // as modified for nothing.
    if (!settings || !GetModeTraits(m_mode).hasFont || !settings->m_font.OnFontSizeCmd(command))
        return;
    OnFontsChanged();
    SetPageModified(Modified::Settings);
}

void CPaneWnd::OnUpdateFontSize(CCmdUI* item)
{
    const bool hasFont = GetModeTraits(m_mode).hasFont;
    item->Enable(hasFont);
    if (hasFont)
        GetActiveModeData()->m_font.OnUpdateFontSizeCmd(item);
}

void CPaneWnd::OnUpdateSettings(CCmdUI* item)
{
    // CanOpenSettings is asked last and cannot enable the command on a locked page or during
    // rotation.
    item->Enable(!IsPageLocked() && !IsRotating() && CanOpenSettings(HasSettingsPages(m_mode)));
}

void CPaneWnd::OnSystemPageSettings()
{
    // Keeps the settings alive while the dialog refers to them, even if this window is destroyed
    // in the meantime.
    const std::shared_ptr<CPaneData> outlivesDialog = m_tab;
    if (GetActiveModeData()
        && AskAlone(*this, [this] { return CPageSetDlg(*GetActiveModeData(), this).DoModal() == IDOK; }))
        SetPageModified(Modified::Settings);
}

void CPaneWnd::OnDefaultFonts()
{
    if (IPageView* page = GetPageViewWnd())
        page->GetViewWindow().PostMessage(WM_COMMAND, PaneCommand::DefaultFonts);
}

void CPaneWnd::OnOpenSymbolPage(UINT command)
{
    IMainFrame* mainFrame = GetMainFrame(this);
    // A pane without a symbol opens nothing.
    if (CString title; mainFrame && GetSymbolTitle(title))
        mainFrame->OpenSymbolPage(title,
                                  command == PaneCommand::OpenTrendPage ? SymbolPage::Trend : SymbolPage::Technical);
}

void CPaneWnd::OnUpdateOpenSymbolPage(CCmdUI* item)
{
    CString symbol;
    item->Enable(GetSymbol(symbol) && !symbol.empty());
}

// Either the pane or the whole page can rotate. Menus, clicks and the settings command depend on
// this, because a rotating window can be hidden while the user is still choosing.
bool CPaneWnd::IsRotating() const
{
    const CPaneFrame* frame = GetPaneFrame();
    return (frame && frame->IsRotating()) || GetPageState().isRotating;
}
