/*
 * Spreads the symbols of a list over the tick panes of a page and keeps these panes in step. The
 * settings are read from the page's SplitData; `m_list` is made from them, and FillPanes sends
 * each pane the symbol at the settings' `base` plus the pane's own place. A change by the user
 * first alters `m_settings`, then is stored and shown, or goes through Rebuild when the panes
 * themselves must be replaced. Panes without a place in the list follow the active pane through
 * LeadOthers. Whoever changes the list in the settings must call RefreshList before filling panes.
 */
#include "panes/splitpage/SplitPageView.h"

#include "app/StockMgrUtil.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneMessages.h"
#include "panekit/framework/SymbolMessages.h"
#include "panes/splitpage/SplitSheet.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDM_SPLIT_PAGE = 9751, IDM_SPLIT_PAGE_FOR_TRADERS = 9752;
// The offset from the first id is the index into SYMBOL_COUNTS: 8022 chooses entry 2. So the ids
// and that array must keep the same order and length.
constexpr UINT firstSymbolCount = 8020, lastSymbolCount = 8024;
// Kinds start at 1, so a kind is its command id minus KindBase.
constexpr UINT firstKind = TickCommand::KindBase + 1, lastKind = TickCommand::KindBase + int{TickKind::Last};

const PageContentView<CSplitPageView> pageView{"SplitPage"};

// Null for a missing frame and for a pane of another class, such as the order form, so callers can
// use it as a test, too.
CTickPaneWnd* TickPaneOf(const CPaneFrame* frame)
{
    return frame ? dynamic_cast<CTickPaneWnd*>(frame->GetActivePaneWnd()) : nullptr;
}

}  // namespace

// A Command with two ids covers the whole range between them, and its handler gets the id to tell
// which was chosen. The login event shares OnListsChanged, which finds out by itself whether
// anything has changed.
const MessageMap CSplitPageView::s_messages{
    &CPageViewWnd::s_messages,
    {
        {WM_CREATE, &CSplitPageView::OnCreate},
        {WM_DESTROY, &CSplitPageView::OnDestroy},
        {WM_CONTEXTMENU, &CSplitPageView::OnContextMenu},
        {WM_QUOTE_EVENT, &CSplitPageView::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CSplitPageView::OnListsChanged},
        {WM_SHOW_SYMBOL, &CSplitPageView::OnSymbol},
        {WM_SHOW_LIST, &CSplitPageView::OnList},
        {Command{firstSymbolCount, lastSymbolCount}, &CSplitPageView::OnSymbolCount},
        {UpdateCommand{firstSymbolCount, lastSymbolCount}, &CSplitPageView::OnUpdateSymbolCount},
        {Command{firstKind, lastKind}, &CSplitPageView::OnKind},
        {UpdateCommand{firstKind, lastKind}, &CSplitPageView::OnUpdateKind},
        {Command{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CSplitPageView::OnTurnPage},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CSplitPageView::OnUpdateTurnPage},
        {Command{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CSplitPageView::OnFont},
        {Command{PaneCommand::DefaultFonts}, &CSplitPageView::OnDefaultFonts},
        {Command{PaneCommand::Settings}, &CSplitPageView::OnSettings},
        {UpdateCommand{PaneCommand::Settings}, &CSplitPageView::OnUpdateAlways},
        {UpdateCommand{PageCommand::SetSync}, &CSplitPageView::OnUpdateNever},
    }};

// Builds new panes from the settings, unless the page was saved with the right number of them.
int CSplitPageView::OnCreate()
{
    // Returning -1 from WM_CREATE makes Windows give up the new window.
    if (CPageViewWnd::OnCreate() != 0)
        return -1;
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    const CString stored = GetActivePageData()->SplitData;
    m_settings = CSplitSettings::Parse(stored);
    // Must come before PutPage, which builds the panes from `m_list`.
    RefreshList();
    // The number has to match because the settings tell a pane's row and place from its index
    // alone. When it does, the saved panes stay as they are.
    if (stored.empty() || GetActivePageData()->GetPaneCount() != m_settings.GetPaneCount())
        PutPage();
    return 0;
}

void CSplitPageView::OnDestroy()
{
    GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CPageViewWnd::OnDestroy();
}

void CSplitPageView::InitialUpdate()
{
    // The base class goes first, since the calls below send symbols to the pane windows.
    CPageViewWnd::InitialUpdate();
    FillPanes();
    FillOrderForm();
}

BOOL CSplitPageView::CanTakeSymbol(cstr) const
{
    return TickPaneOf(GetActivePaneFrame()) != nullptr;
}

PageState CSplitPageView::GetPageState() const
{
    PageState state = CPageViewWnd::GetPageState();
    state.isSplitPage = true;
    state.hasOrderForm = m_settings.IsForTraders();
    return state;
}

BOOL CSplitPageView::ActivateWindowFrame(CWnd* window)
{
    const BOOL isOurs = CPageViewWnd::ActivateWindowFrame(window);
    // Only after the base class has activated the window, because LeadOthers takes the symbol from
    // the active pane.
    LeadOthers();
    return isOurs;
}

BOOL CSplitPageView::PreTranslateMessage(MSG* message)
{
    // With Ctrl held (a negative key state) the keys keep their usual meaning. Those handled below
    // return TRUE, so that the active pane doesn't react to them as well.
    if (message->message != WM_KEYDOWN || !IsOwnKeyMessage(*message) || GetKeyState(VK_CONTROL) < 0)
        return CPageViewWnd::PreTranslateMessage(message);
    switch (message->wParam) {
    case VK_NEXT: OnTurnPage(PaneCommand::NextSymbol); return TRUE;
    case VK_PRIOR: OnTurnPage(PaneCommand::PreviousSymbol); return TRUE;
    case VK_SPACE: StepKind(1); return TRUE;
    case VK_BACK: StepKind(-1); return TRUE;
    default: return CPageViewWnd::PreTranslateMessage(message);
    }
}

// The page handles its own commands before the active pane, which would apply some of them only to itself.
BOOL CSplitPageView::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    return CCmdTarget::OnCmdMsg(id, code, extra, handlerInfo) || CPageViewWnd::OnCmdMsg(id, code, extra, handlerInfo);
}

void CSplitPageView::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    // The clicked pane becomes the active one first, because the menu's commands and radio marks
    // refer to the active pane and its row.
    if (!IsPaneZoomed())
        ActivateWindowFrame(clicked);
    const CMenu menu = CMenu::LoadPopup(m_settings.IsForTraders() ? IDM_SPLIT_PAGE_FOR_TRADERS : IDM_SPLIT_PAGE);
    menu.TrackPopupMenu(TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, GetTopLevelWindow());
}

// Shows the new members of a group or a ranking, which can change without the user.
void CSplitPageView::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // Even when the list reports the event as relevant, OnListsChanged leaves the panes alone as
    // long as the list is still current.
    if (m_list && m_settings.list.GetType() == ListType::Special && m_list->OnDataNotify(event, notice))
        OnListsChanged();
}

void CSplitPageView::OnListsChanged()
{
    if (!m_list || m_list->IsCurrent())
        return;
    RefreshList();
    // Marked as made by the program, so that receivers can tell it from a choice of the user.
    // `base` stays, so the page shows the same positions of the new list.
    FillPanes(SymbolChange::By::Program);
}

// Shows a symbol in the active pane. If there are two rows, the pane above or below gets this symbol, too.
LRESULT CSplitPageView::OnSymbol(WPARAM symbol, LPARAM)
{
    // Anything after a "|" is cut off: "1101.TW|x" gives "1101.TW".
    const CString id = GetSubstringBefore(FromParam<const char>(symbol), "|");
    const int active = GetActivePageData()->Active, rows = m_settings.HasTwoRows() ? 2 : 1;
    bool isTaken = false;
    for (int row = 0; row < rows; ++row) {
        // The remainder wraps from the lower row to the upper one. With 3 symbols in two rows
        // there are 6 panes: active pane 1 leads to 4, and pane 4 to (4 + 3) % 6 = 1. The settings
        // don't change, so the next FillPanes puts the list's symbols back.
        if (const CTickPaneWnd* pane =
                TickPaneOf(GetPaneFrameAt((active + row * m_settings.symbolCount) % m_settings.GetPaneCount())))
            isTaken |= SendSymbol(*pane, id);
    }
    // After the loop, because it reads the symbol that the active pane has just received.
    LeadOthers();
    return isTaken;
}

LRESULT CSplitPageView::OnList(WPARAM list, LPARAM)
{
    m_settings.list = *FromParam<const CListID>(list);
    // A position in the old list means nothing in the new one. The number of panes stays, so
    // filling them is enough and no Rebuild is needed.
    m_settings.base = 0;
    RefreshList();
    StoreSettings();
    FillPanes();
    return TRUE;
}

void CSplitPageView::OnSymbolCount(UINT command)
{
    // Choosing the present count again does nothing, which spares the panes a rebuild.
    if (const int count = CSplitSettings::SYMBOL_COUNTS[command - firstSymbolCount]; count != m_settings.symbolCount) {
        m_settings.symbolCount = count;
        m_settings.base = 0;
        Rebuild();
    }
}

void CSplitPageView::OnUpdateSymbolCount(CCmdUI* item)
{
    item->Enable(!m_settings.IsForTraders());
    item->SetRadio(CSplitSettings::SYMBOL_COUNTS[item->m_nID - firstSymbolCount] == m_settings.symbolCount);
}

void CSplitPageView::OnKind(UINT command)
{
    ShowKind(static_cast<int>(command - TickCommand::KindBase));
}

void CSplitPageView::OnUpdateKind(CCmdUI* item)
{
    const CTickPaneWnd* pane = TickPaneOf(GetActivePaneFrame());
    item->Enable(pane && !m_settings.IsForTraders());
    // The mark shows what the active pane really displays, not what the settings hold for its row.
    item->SetRadio(pane && pane->GetShownKind() == static_cast<int>(item->m_nID - TickCommand::KindBase));
}

void CSplitPageView::OnTurnPage(UINT command)
{
    // The list is read anew first, so that TurnPage works with its present length; without a list
    // the length is 0.
    RefreshList();
    m_settings.TurnPage(command == PaneCommand::NextSymbol ? 1 : -1, m_list ? m_list->GetCount() : 0);
    StoreSettings();
    FillPanes();
}

void CSplitPageView::OnUpdateTurnPage(CCmdUI* item)
{
    item->Enable(m_list && m_list->GetCount() > 0);
}

// Replaces the page's own fonts by those that the user has chosen for all windows.
void CSplitPageView::OnDefaultFonts()
{
    m_settings.font = CFontSize();
    ShowFont();
}

void CSplitPageView::OnFont(UINT command)
{
    m_settings.font.OnFontSizeCmd(command);
    ShowFont();
}

void CSplitPageView::ShowFont()
{
    for (int index = 0; index < GetPaneFrameCount(); ++index) {
        CPaneWnd& pane = *GetPaneFrameAt(index)->GetActivePaneWnd();
        // The font must be in the pane's data before OnFontChanged is called, and StoreSettings
        // keeps it for the page as a whole.
        GetPaneFrameAt(index)->GetActiveTabData()->GetActiveModeData()->m_font = m_settings.font;
        pane.OnFontChanged();
    }
    StoreSettings();
}

void CSplitPageView::OnSettings()
{
    // The dialog edits `m_settings` in place. When it reports false, nothing is rebuilt or stored.
    if (!AskAlone(*this, [this] { return EditSplitSettings(this, m_settings); }))
        return;
    // The user may have chosen another list, and Rebuild uses `m_list` both to build the page and
    // to fill it.
    RefreshList();
    Rebuild();
}

void CSplitPageView::RefreshList()
{
    // The result can be null, so the other methods test `m_list` before they use it.
    m_list = GetStockMgr()->CreateStockList(m_settings.list);
}

void CSplitPageView::PutPage()
{
    CMultiPageData& pages = GetPages();
    const auto page = m_settings.BuildPage(m_list.get());
    // The new page takes over name and content from the old one, so these must be read before the
    // last line replaces it.
    page->Name = GetActivePageData()->Name;
    page->Content = GetActivePageData()->Content;
    page->SplitData = m_settings.Format();
    pages.pages[pages.Active] = page;
}

void CSplitPageView::Rebuild()
{
    // The order is fixed: PutPage replaces the data, ShowActivePage shows the page made from it,
    // and only then are there new panes to fill.
    PutPage();
    SetPageModified(Modified::Settings);
    ShowActivePage();
    FillPanes();
    SetFocus();
}

void CSplitPageView::FillPanes(SymbolChange::By by)
{
    // Without a list the loop is skipped, but LeadOthers still runs.
    for (int index = 0; m_list && index < GetPaneFrameCount(); ++index) {
        CTickPaneWnd* pane = TickPaneOf(GetPaneFrameAt(index));
        // Empty for panes that follow no list; these are left to LeadOthers.
        const std::optional<int> place = m_settings.PlaceOf(index);
        if (!pane || !place)
            continue;
        // With a base of 6, the pane at place 1 shows position 7, the eighth symbol. On the last
        // page the position can lie behind the end of the list; such a pane gets no title.
        const int position = m_settings.base + *place;
        pane->GetTickSettings().SetListID(m_settings.list);
        pane->GetTickSettings().m_showTitle =
            m_settings.RowOf(index) == SplitRow::First && position < m_list->GetCount();
        SendSymbol(*pane, SymbolAt(m_list.get(), position), WM_FORCE_SYMBOL);
        // The title may just have been switched on or off, which changes the room for the rest.
        pane->LayoutRegions();
    }
    LeadOthers(by);
}

void CSplitPageView::LeadOthers(SymbolChange::By by)
{
    SymbolChange change{.by = by};
    // Applies only on the traders' page, and only while a pane of the list is active: otherwise a
    // following pane would lead itself. GetCurrentSymbol comes last because it also fills in the
    // symbol that is sent below.
    if (!m_settings.IsForTraders() || !m_settings.PlaceOf(GetActivePageData()->Active)
        || !GetCurrentSymbol(change.symbol))
        return;
    for (int index = 0; index < GetPaneFrameCount(); ++index) {
        const CPaneWnd* pane = GetPaneFrameAt(index)->GetActivePaneWnd();
        if (m_settings.PlaceOf(index))
            continue;
        // Tick panes are sent the symbol itself; others, such as the order form, get a change that
        // also says who made it.
        TickPaneOf(GetPaneFrameAt(index)) ? SendSymbol(*pane, change.symbol, WM_FORCE_SYMBOL)
                                          : SendSymbolChange(*pane, change);
    }
}

// Gives the order form the symbol of the integrated view. LeadOthers can't do this when the page was left with the
// focus in the order form, because it takes the symbol from the active pane.
void CSplitPageView::FillOrderForm()
{
    SymbolChange shown{.by = SymbolChange::By::Program};
    for (int index = 0; index < GetPaneFrameCount(); ++index) {
        const CPaneWnd* pane = GetPaneFrameAt(index)->GetActivePaneWnd();
        // GetSymbol has a side effect that this loop relies on: a pane that has a symbol leaves it
        // in `shown`, and a later pane without one receives it. So the integrated view must come
        // before the order form.
        if (!m_settings.PlaceOf(index) && !pane->GetSymbol(shown.symbol))
            SendSymbolChange(*pane, shown);
    }
}

// For changes that leave the panes in place; PutPage writes the same text into a new page instead.
void CSplitPageView::StoreSettings()
{
    GetActivePageData()->SplitData = m_settings.Format();
    SetPageModified(Modified::Settings);
}

void CSplitPageView::ShowKind(int kind)
{
    const SplitRow row = GetActiveRow();
    // The kind belongs to the whole row, so all its tick panes change together and the settings
    // keep one value for each row.
    for (const CPaneFrame* frame : GetFramesOf(row)) {
        if (CTickPaneWnd* pane = TickPaneOf(frame))
            pane->ShowContentKind(kind);
    }
    m_settings.KindOf(row) = kind;
    StoreSettings();
}

void CSplitPageView::StepKind(int step)
{
    constexpr auto& kinds = CSplitSettings::KINDS;
    const auto now = std::ranges::find(kinds, m_settings.KindOf(GetActiveRow()));
    // Adding the size keeps the index from going below zero: with 4 kinds, a step of -1 from the
    // first gives (0 - 1 + 4) % 4 = 3, the last. A kind that is not in KINDS has no neighbours, so
    // the step is ignored.
    if (!m_settings.IsForTraders() && now != std::end(kinds))
        ShowKind(kinds[(now - std::begin(kinds) + step + std::size(kinds)) % std::size(kinds)]);
}

SplitRow CSplitPageView::GetActiveRow() const
{
    return m_settings.RowOf(GetActivePageData()->Active);
}

std::vector<CPaneFrame*> CSplitPageView::GetFramesOf(SplitRow row) const
{
    std::vector<CPaneFrame*> frames;
    for (int index = 0; index < GetPaneFrameCount(); ++index) {
        if (m_settings.RowOf(index) == row)
            frames.push_back(GetPaneFrameAt(index));
    }
    return frames;
}
