/*
 * Carries a symbol or list chosen in one pane to the panes with the same sync ID and, if the set
 * syncs its pages, carries the symbol to the other pages too. ShowSymbol and ShowList change the
 * active pane first and then spread, while SpreadSymbol and SpreadList start from a pane that has
 * already changed. On a page with rules, the rules deal symbols out by pane number instead of by
 * group. The flag m_isSpreading is set while panes are being changed, so that a nested call does
 * not start another round. The pane that chose last is remembered with its symbol, to answer which
 * symbol the page shows.
 */
#include "pages/view/SymbolSync.h"

#include "app/MainFrameInterface.h"
#include "app/PageFunctions.h"
#include "app/StockMgrUtil.h"
#include "app/commands/PageCommands.h"
#include "market/StockList.h"
#include "modules/common/Messages.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageRules.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelDocTemplate.h"
#include "panekit/framework/MsgWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/core/ScopeExit.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SYNC_PAGES = 21713;        // 頁面內容同步設定
constexpr UINT IDS_ASK_SYNC_PAGES = 21714;    // 頁面內所有作用欄框內容將會全部設定成同步模式
constexpr UINT IDS_UNSYNC_PAGES = 21715;      // 取消 頁面內容同步設定
constexpr UINT IDS_ASK_UNSYNC_PAGES = 21716;  // 取消頁面內容同步設定

void GiveSymbolToGroup(const CPageSplitWnd& split, const CWnd* source, int syncId, cstr symbol)
{
    // NO_SYNC marks tabs outside any group. Without this test they would be treated as one group.
    if (syncId == CPaneData::NO_SYNC)
        return;
    for (CPaneFrame* frame : split.GetFrames())
        frame->ApplySymbolToTabs(symbol, source, syncId);
}

// True when the pane can show a symbol. Some take only lists, such as news and signals.
bool TakesSymbols(const CPaneFrame& frame)
{
    CString shown;
    const CModeData* settings = frame.GetActiveTabData()->GetActiveModeData();
    return settings && (dynamic_cast<const CSymbolModeData*>(settings) || settings->GetSymbol(shown));
}

bool TakesAnySymbol(const CPaneFrame& frame)
{
    const CPaneData& tab = *frame.GetActiveTabData();
    // The mode is tested first, so the settings are only used for charts.
    return GetModeTraits(tab.GetMode()).isChartOfSymbol && tab.GetActiveModeData()->FollowsSymbol();
}

// The list is taken by value because its address is passed to GetValidSymbolID. The result is
// empty if there is no stock manager, no list or no symbol in it, and callers then leave the
// symbol as it is.
CString FirstSymbolOf(CListID list)
{
    const std::unique_ptr<CStockList> symbols = GetStockMgr() ? GetStockMgr()->CreateStockList(list) : nullptr;
    return symbols && symbols->GetCount() > 0 ? GetStockMgr()->GetValidSymbolID(&list) : CString();
}

// Shows the search result in the table. Returns the symbol on which the table's cursor stands then.
CString ShowSearchResult(CPaneFrame& frame, const CListID& found)
{
    constexpr UINT IDS_NO_WARRANTS = 35091;     // 無符合條件權證商品
    constexpr UINT IDS_SEARCH_COMMAND = 62902;  // gosearch
    constexpr UINT IDS_SEARCHING = 62903;       // 搜尋中...
    // This ID stands for a search still running: the message is shown, the tables keep their
    // content, and the empty result stops the caller from spreading a symbol.
    if (found.GetID() == LoadString(IDS_SEARCH_COMMAND)) {
        CMsgWnd::ShowMsg(frame, LoadString(IDS_SEARCHING));
        return {};
    }
    CMsgWnd::ShowMsg(frame, found.GetID().empty() ? LoadString(IDS_NO_WARRANTS) : CString());
    for (int tab = 0; tab < frame.GetTabCount(); ++tab) {
        // An empty result is sent as well, so that old rows do not stay. A tab whose window is not
        // ready gets the list through its settings.
        if (const CPaneWnd* pane = frame.GetPaneWnd(tab); pane->IsReady())
            SendList(*pane, found);
        else if (CModeData* settings = pane->GetActiveModeData(); settings && settings->HasListID())
            settings->SetListID(found);
    }
    CString chosen;
    // Asked after the list has been sent, since the cursor must already stand in the new list.
    if (const CPaneWnd& table = *frame.GetActivePaneWnd(); table.IsReady() && !found.GetID().empty())
        table.GetSymbol(chosen);
    return chosen;
}

// Sends the list to all tabs of the pane. `view` tells how the table is sorted in which the list was chosen.
void ShowSorted(CPaneFrame& frame, const CListID& list, cstr view)
{
    for (int tab = 0; tab < frame.GetTabCount(); ++tab) {
        if (const CPaneWnd* pane = frame.GetPaneWnd(tab); pane->IsReady())
            SendList(*pane, list, view);
        else if (CModeData* settings = pane->GetActiveModeData(); settings && !view.ends_with("Idxs:"))
            settings->SetInitModeParam(view);
    }
}

}  // namespace

const MessageMap CSymbolSync::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{PageCommand::SetSync}, &CSymbolSync::OnSetSync},
        {Command{PageCommand::LeaveSync}, &CSymbolSync::OnLeaveSync},
        {Command{PageCommand::ShowSyncState}, &CSymbolSync::OnShowState},
        {Command{PageCommand::SyncPages}, &CSymbolSync::OnSyncPages},
        {UpdateCommand{PageCommand::SetSync, PageCommand::LeaveSync}, &CSymbolSync::OnUpdateCommand},
        {UpdateCommand{PageCommand::ShowSyncState}, &CSymbolSync::OnUpdateCommand},
        {UpdateCommand{PageCommand::SyncPages}, &CSymbolSync::OnUpdateCommand},
    }};

CSymbolSync::CSymbolSync(CPageViewWnd& view)
    : m_view(view)
{
    // Lone groups are cleared once the dialog is done, not after each click, because the first
    // pane of a new group is alone until a second one joins.
    m_dialog.m_onDone = [this] { OnGroupsChanged(); };
}

// With synced pages a symbol has somewhere to go in any case. Otherwise the active pane, or a pane
// in its group, must be able to show one.
bool CSymbolSync::ReachesSymbolPane() const
{
    const int syncId = GetActiveSyncID();
    return m_view.GetPages().SyncSymbol || std::ranges::any_of(Split().GetFrames(), [&](const CPaneFrame* frame) {
               const bool follows = syncId != CPaneData::NO_SYNC && frame->GetActiveTabData()->GetSyncID() == syncId;
               return (follows || frame == m_view.GetActivePaneFrame()) && TakesSymbols(*frame);
           });
}

// Asks in order of trust: the active pane, the symbol it last chose for others, the warrant panes
// of the rules, then the panes of its group. The first symbol that is not empty wins.
CString CSymbolSync::GetShownSymbol() const
{
    const int syncId = GetActiveSyncID();
    const CPaneFrame& active = *m_view.GetActivePaneFrame();
    CString symbol;
    if (TakesSymbols(active) && active.GetActivePaneWnd()->GetSymbol(symbol) && !symbol.empty())
        return symbol;
    // The active pane shows no symbol of its own here, but it was the last to hand one on, so that
    // one counts.
    if (active.GetActivePaneWnd()->m_hWnd == m_chooser)
        return m_chosen;
    std::vector<const CPaneFrame*> frames;
    // GetFrame may give null for a pane number in a rule, which the loop at the end tests for.
    for (const CPageRule& rule : CPageRule::ParseAll(Split().GetPage().Content))
        frames.push_back(Split().GetFrame(rule.warrantPane));
    // asks panes for any symbol first, such as charts, since the cursor of a table may stand on another one
    for (const bool takesAny : {true, false}) {
        std::ranges::copy_if(Split().GetFrames(), std::back_inserter(frames), [&](const CPaneFrame* frame) {
            return syncId != CPaneData::NO_SYNC && frame->GetActiveTabData()->GetSyncID() == syncId
                   && TakesAnySymbol(*frame) == takesAny;
        });
    }
    for (const CPaneFrame* frame : frames) {
        if (frame && TakesSymbols(*frame) && frame->GetActivePaneWnd()->GetSymbol(symbol) && !symbol.empty())
            return symbol;
    }
    return {};
}

// Must be called while the pane being left is still the active one. A choice made outside any
// group is forgotten then, while that of a grouped pane stays.
void CSymbolSync::OnLeavePane()
{
    const CPaneWnd* pane = m_view.GetActivePaneWnd();
    if (pane && pane->m_hWnd == m_chooser && GetActiveSyncID() == CPaneData::NO_SYNC)
        m_chooser = nullptr;
}

bool CSymbolSync::ShowSymbol(cstr symbol)
{
    CPaneWnd* pane = m_view.GetActivePaneWnd();
    // False also means that another page is being opened for the symbol, so there is nothing more
    // to do on this one.
    if (!pane || OpenSymbolPage(symbol))
        return false;
    {
        // The scope ends before SpreadSymbol is called below, which would return at once with the
        // flag still set.
        const ScopedValue spreading(m_isSpreading, true);
        SendSymbol(*pane, symbol);
    }
    CPaneFrame& frame = *m_view.GetActivePaneFrame();
    frame.SetFocus();
    if (frame.IsMultiSync())
        frame.SyncTabs();
    frame.UpdateCaption();
    SpreadSymbol(pane, GetActiveSyncID(), symbol);
    m_view.SetPageModified(Modified::View);
    m_view.TakeChoice();
    return true;
}

bool CSymbolSync::ShowList(const CListID& given, cstr extra)
{
    const CListID list = given;  // copied, since `given` may belong to a pane that is about to change it
    CPaneWnd* pane = m_view.GetActivePaneWnd();
    // True for the search result of a web page, whose list has no ID.
    const bool isFound = list.GetType() == ListType::Symbols && list.GetID().empty();
    // Rules take the list over completely. A search result ends here even on a page without rules,
    // since only rules say where it belongs.
    if (!pane || ApplyRulesToList(isFound ? CListID(ListType::Symbols, extra) : list, extra) || isFound)
        return false;
    const bool isTaken = SendList(*pane, list, extra);
    const CString first = FirstSymbolOf(list);
    // The text joins symbol and list with a bar, so that the page opened can be given both.
    if (!first.empty() && OpenSymbolPage(first + "|" + list.ToString()))
        return false;

    CPaneFrame& frame = *m_view.GetActivePaneFrame();
    if (frame.IsMultiSync())
        frame.SyncTabLists();
    SpreadList(pane, GetActiveSyncID(), list);
    const bool isChart = GetModeTraits(pane->GetMode()).isChartOfSymbol;
    // A chart that receives a special list keeps its symbol, and the group gets the list alone. In
    // other cases the first symbol of the list is shown and spread.
    if (!first.empty() && !(isChart && list.GetType() == ListType::Special)) {
        SendSymbol(*pane, first);
        // The list goes along for the other pages of the set. The group on this page has it from
        // SpreadList.
        SpreadSymbol(pane, GetActiveSyncID(), first, &list);
    }
    frame.UpdateCaption();
    frame.NotifyActiveList();
    m_view.SetPageModified(Modified::View);
    m_view.TakeChoice();
    return isTaken;
}

void CSymbolSync::SpreadPickedSymbol(const CWnd* source, cstr symbol)
{
    const CPaneWnd& active = *m_view.GetActivePaneWnd();
    // A symbol picked elsewhere must suit the active pane, or it is not spread at all.
    if (source != &active && !active.AcceptsSymbol(symbol))
        return;
    // Without a group SpreadSymbol would not reach the active pane, so it gets the symbol
    // directly.
    if (source != &active && GetActiveSyncID() == CPaneData::NO_SYNC)
        SendSymbol(active, symbol);
    SpreadSymbol(source, GetActiveSyncID(), symbol);
}

void CSymbolSync::SpreadSymbol(const CWnd* source, int syncId, cstr given, const CListID* list)
{
    // Copied, since `given` may belong to a pane that changes while the symbol is spread.
    const CString symbol = given;
    if (m_isSpreading || symbol.empty() || !m_view.GetActivePageSplit() || !Split().IsChild(source))
        return;
    // Must come before the flag is set, because the rules hand out nothing while it is. On a page
    // with rules neither the group nor the other pages follow.
    if (ApplyRulesToSymbol(symbol))
        return;
    m_chooser = source->m_hWnd;
    // Drops a list joined to the symbol: "A|B" is remembered as "A".
    m_chosen = GetSubstringBefore(symbol, "|");
    const ScopedValue spreading(m_isSpreading, true);
    GiveSymbolToGroup(Split(), source, syncId, symbol);

    CMultiPageData& pages = m_view.GetPages();
    if (!pages.SyncSymbol)
        return;
    pages.syncedSymbol = symbol;
    for (const auto& page : pages.pages) {
        // The active page is left out, as its group has just been served.
        if (page.get() != pages.GetActivePage())
            FollowOnOtherPage(*page, symbol, list);
    }
}

void CSymbolSync::SpreadList(const CWnd* source, int syncId, const CListID& given)
{
    const CListID list = given;
    if (m_isSpreading || syncId == CPaneData::NO_SYNC || !m_view.GetActivePageSplit() || !Split().IsChild(source))
        return;
    const ScopedValue spreading(m_isSpreading, true);
    for (CPaneFrame* frame : Split().GetFrames()) {
        // The source already has the list. The other panes are judged by the sync ID of their
        // active tab.
        if (frame->GetActivePaneWnd() == source || frame->GetActiveTabData()->GetSyncID() != syncId)
            continue;
        SendList(*frame->GetActivePaneWnd(), list);
        if (frame->IsMultiSync())
            frame->SyncTabLists();
    }
}

// Returns whether the page has rules, not whether a symbol was handed out. A nested call therefore
// does nothing but still answers true, which keeps the caller from using the groups.
bool CSymbolSync::ApplyRulesToSymbol(cstr symbol)
{
    const std::vector<CPageRule> rules = CPageRule::ParseAll(Split().GetPage().Content);
    if (rules.empty() || m_isSpreading)
        return !rules.empty();
    const ScopedValue spreading(m_isSpreading, true);
    const auto give = [&](int pane, cstr id) {
        // No sync ID is passed, since the rule names the pane itself. A rule whose pane does not
        // exist, or a symbol without an underlying, is passed over.
        if (CPaneFrame* frame = Split().GetFrame(pane); frame && !id.empty())
            frame->ApplySymbolToTabs(id, nullptr, std::nullopt);
    };
    for (const CPageRule& rule : rules) {
        give(rule.listPane, symbol);
        give(rule.warrantPane, symbol);
        give(rule.underlyingPane, CPageRule::GetUnderlying(symbol));
    }
    return true;
}

bool CSymbolSync::ShowsState() const
{
    // The groups are visible while they are being edited, even with the switch off. The document
    // is tested first because StateSwitch uses it.
    return m_dialog.IsOpen() || (m_view.GetViewDocument() && StateSwitch());
}

UINT CSymbolSync::GetPickCursor() const
{
    return m_dialog.IsOpen() ? GetFrameColorSet(&m_view)->GetAltCursorID() : 0;
}

void CSymbolSync::OnSetSync()
{
    // An active pane that has a group extends it; otherwise a new group begins. The ID is fixed
    // here, so all panes clicked in this session of the dialog join the same group.
    const int syncId = GetActiveSyncID() == CPaneData::NO_SYNC ? Split().GetPage().GetFreeSyncID() : GetActiveSyncID();
    m_dialog.m_onPaneClicked = [this, syncId](CPaneFrame& frame) { JoinGroup(frame, syncId); };
    // The active pane joins only once the dialog is open, so a failed opening changes no group.
    if (m_dialog.Open(Split()))
        JoinGroup(*m_view.GetActivePaneFrame(), syncId);
}

void CSymbolSync::OnLeaveSync()
{
    // Only the active tab leaves. OnGroupsChanged then deals with a group that has become too
    // small.
    m_view.GetActivePaneFrame()->GetActiveTabData()->SetSyncID(CPaneData::NO_SYNC);
    OnGroupsChanged();
}

void CSymbolSync::OnShowState()
{
    StateSwitch() = !StateSwitch();
    Split().UpdateFrames();
}

void CSymbolSync::OnSyncPages()
{
    CMultiPageData& pages = m_view.GetPages();
    const UINT question = pages.SyncSymbol ? IDS_ASK_UNSYNC_PAGES : IDS_ASK_SYNC_PAGES;
    const UINT caption = pages.SyncSymbol ? IDS_UNSYNC_PAGES : IDS_SYNC_PAGES;
    if (!Confirm(m_view, question, caption))
        return;
    // Switched before ShowSymbol is called, which reaches the other pages only if the set is
    // already synced. The old symbol is cleared in both directions, so that none is left from an
    // earlier sync.
    pages.SyncSymbol = !pages.SyncSymbol;
    pages.syncedSymbol.clear();
    if (CString symbol; pages.SyncSymbol && m_view.GetCurrentSymbol(symbol))
        ShowSymbol(symbol);
    m_view.SetPageModified(Modified::Settings);
}

void CSymbolSync::OnUpdateCommand(CCmdUI* item)
{
    const PageState page = m_view.GetPageState();
    // A group needs at least two panes, and all of them in sight, so a zoomed page is excluded.
    const bool canGroup = !page.isLocked && !page.isZoomed && page.paneCount > 1 && !page.isWarrantPage;
    switch (item->m_nID) {
    case PageCommand::SetSync: return item->Enable(canGroup);
    case PageCommand::LeaveSync: return item->Enable(canGroup && GetActiveSyncID() != CPaneData::NO_SYNC);
    case PageCommand::ShowSyncState: item->Enable(!page.isZoomed); return item->SetCheck(page.showsSyncState);
    case PageCommand::SyncPages:
        item->Enable(m_view.IsEditable() && !page.isRotating);
        return item->SetCheck(page.syncsSymbol);
    }
}

CPageSplitWnd& CSymbolSync::Split() const
{
    return *m_view.GetActivePageSplit();
}

int CSymbolSync::GetActiveSyncID() const
{
    const CPageData& page = Split().GetPage();
    // Read from the page data, so it is the ID of the active tab in the active pane.
    return page.GetActivePaneData(page.Active)->GetSyncID();
}

// The switch is kept in the document template, so views whose documents share the template share
// it too. Needs a view with a document.
bool& CSymbolSync::StateSwitch() const
{
    return static_cast<CvelDocTemplate*>(m_view.GetViewDocument()->GetDocTemplate())->m_showsSyncState;
}

// Shows the symbol on another page of the set, in its active pane and that pane's group. If the page has no windows
// yet, only its settings change.
void CSymbolSync::FollowOnOtherPage(const CPageData& page, cstr symbol, const CListID* list)
{
    const std::optional<CListID> constituents = GetConstituentsFor(page, symbol);
    // Constituents found for this page take precedence over the list passed in. The optional must
    // live to the end of the function, since `list` may point into it.
    list = constituents ? &*constituents : list;
    const int syncId = page.GetActivePaneData(page.Active)->GetSyncID();
    if (const CPageSplitWnd* split = m_view.FindPageSplit(&page)) {
        CPaneFrame& frame = *split->GetActiveFrame();
        // The list is sent before the symbol, so that the symbol is what the pane shows in the
        // end.
        if (list)
            SendList(*frame.GetActivePaneWnd(), *list);
        if (syncId == CPaneData::NO_SYNC)
            frame.ApplySymbolToTabs(symbol, nullptr, std::nullopt);
        return GiveSymbolToGroup(*split, nullptr, syncId, symbol);
    }
    for (const CPaneData* tab : page.GetTabs()) {
        CModeData* settings = tab->GetActiveModeData();
        if (!settings || tab->GetSyncID() != syncId)
            continue;
        // Settings that hold a list take it only if they follow lists of this kind. The symbol is
        // decided separately below.
        if (list && settings->HasListID() && settings->FollowsList(*list))
            settings->SetListID(*list);
        if (settings->FollowsSymbol())
            settings->SetSymbol(symbol);
    }
}

bool CSymbolSync::ApplyRulesToList(const CListID& list, cstr extra)
{
    const std::vector<CPageRule> rules = CPageRule::ParseAll(Split().GetPage().Content);
    for (const CPageRule& rule : rules) {
        // Lists of other types are not shown by the rules, yet the result is still true, so the
        // caller does not spread them either.
        if (CPaneFrame* frame = Split().GetFrame(rule.listPane); !frame || list.GetType() != ListType::Symbols)
            continue;
        else if (extra.Contains("sort:"))
            ShowSorted(*frame, list, extra);
        else if (const CString chosen = ShowSearchResult(*frame, list); !chosen.empty()) {
            // The symbol under the table's cursor goes to the other panes of the rules, and the
            // order form is told that the program, not the user, changed it.
            ApplyRulesToSymbol(chosen);
            m_view.LetOrdersFollow(SymbolChange::By::Program);
        }
    }
    return !rules.empty();
}

// If this is a built-in page for one kind of symbol, opens the page that suits `symbol`. False for any other page.
bool CSymbolSync::OpenSymbolPage(cstr symbol)
{
    IMainFrame* frame = GetMainFrame(&m_view);
    if (!frame || !GetMenuConfig().IsSpecialPage(m_view.GetViewDocument()->GetPageUrl().GetPath()))
        return false;
    if (CString url; frame->GetSymbolPageUrl(symbol, url))
        frame->ExecuteFunction(PageFunction::Address, url);
    else
        frame->ExecuteFunction(PageFunction::Trend, symbol);
    return true;
}

// The pane joins with all its tabs and takes over the list and symbol of the active pane, so the
// group starts out showing the same. The page is marked as modified later, in OnGroupsChanged.
void CSymbolSync::JoinGroup(CPaneFrame& frame, int syncId)
{
    for (const auto& tab : frame.GetPane()->tabs)
        tab->SetSyncID(syncId);
    CModeData* leader = m_view.GetActivePaneFrame()->GetActiveTabData()->GetActiveModeData();
    // The active pane leads the group and has nothing to take over from itself.
    if (leader && &frame != m_view.GetActivePaneFrame()) {
        const ScopedValue spreading(m_isSpreading, true);
        const CListID* list = leader->GetListID();
        const bool isChart = GetModeTraits(leader->GetMode()).isChartOfSymbol;
        // Sends the list on, unless the pane is a chart with the default list, which nobody has chosen.
        if (list && !(isChart && list->GetType() == ListType::Default))
            SendList(*frame.GetActivePaneWnd(), *list);
        if (CString symbol; leader->GetSyncSymbol(symbol))
            frame.ApplySymbolToTabs(symbol, nullptr, std::nullopt);
    }
    Split().UpdateFrames();
}

void CSymbolSync::OnGroupsChanged()
{
    // Cleared before the frames are updated, so that they are drawn with the final groups.
    Split().GetPage().ClearLoneSyncIDs();
    Split().UpdateFrames();
    m_view.SetPageModified(Modified::Settings);
}
