/*
 * Runs a pane that can collapse, with a caption, a content area and a column of shortcuts at the
 * bottom. A shortcut opens either a web page or a list box of the user's symbol lists, and the
 * warrants of the chosen list are sent on. SetLinkAddrs sets up the shortcuts. A click stores the
 * shortcut's id in the pane's settings, and NavigateToLink then shows what that id stands for.
 * Layout and painting read the same settings, which also hold the collapsed state, the size to
 * return to and the filters of the pages.
 */
#include "panes/user/UserHtmlSinkEx.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/login/LoginTypes.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/PageSplitWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "panes/user/UserPaneModeData.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"
#include "ui/html/PageTitle.h"
#include "ui/style/ColorSet.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_OWN_CONDITIONS = 62904;  // 自訂條件
constexpr UINT IDS_MY_WARRANTS = 62905;     // 我的權證
constexpr UINT IDS_SEARCHER = 62906;        // 權證搜尋器
constexpr UINT IDS_COLLAPSE = 62918;        // 收合
constexpr UINT IDS_EXPAND = 62919;          // 展開
constexpr UINT IDS_STRATEGIES = 63007;      // 權證策略
constexpr UINT IDS_STATISTICS = 63008;      // 市場統計
constexpr UINT IDI_COLLAPSE = 25222, IDI_EXPAND = 25223;
// IDC_MY_WARRANTS is the id of the list box and also, in m_activeItem, that of its shortcut.
constexpr int IDC_MY_WARRANTS = 25221, IDC_COLLAPSE = 25222;

// The number at the start of a link entry is the index here, so the order matters. The first value
// is the id stored in m_activeItem, the second the caption.
constexpr std::pair<int, UINT> pagesByKind[] = {
    {25220, IDS_OWN_CONDITIONS}, {25224, IDS_STRATEGIES}, {25225, IDS_STATISTICS}};

constexpr int captionHeight = 22, shortcutHeight = 24, collapsedWidth = 16;
constexpr int smallScreenWidth = 1024, smallScreenFont = 14;
constexpr int hongKongWarrant = 204;

}  // namespace

const MessageMap CUserHtmlSinkEx::s_messages{
    &CHtmlViewWnd::s_messages,
    {
        {WM_CREATE, &CUserHtmlSinkEx::OnCreate},
        {WM_PAINT, &CUserHtmlSinkEx::OnPaint},
        {WM_LBUTTONDOWN, &CUserHtmlSinkEx::OnLButtonDown},
        {WM_LOGIN_EVENT, &CUserHtmlSinkEx::OnLoginEvent},
        {Command{IDC_COLLAPSE}, &CUserHtmlSinkEx::OnCollapse},
        {ControlEvent{LBN_SELCHANGE, IDC_MY_WARRANTS}, &CUserHtmlSinkEx::SendChosenList},
    }};

// Reads entries separated by commas, each with a number, an underscore and an address. A page with
// the number 1 gets the id 25224 and the caption IDS_STRATEGIES. Entries without an address and
// pages with a number outside pagesByKind are skipped; any other address stands for the user's
// warrant lists.
void CUserHtmlSinkEx::SetLinkAddrs(cstr links)
{
    m_shortcuts.clear();
    for (cstr entry : Split(links, ',')) {
        const CString address = GetSubstringAfter(entry, "_");
        const int kind = ToInt(entry);
        const bool isPage = address.Contains("[PELM.HTMLSERVER]") && ForeignHostOf(MakeWebRequest(address).url).empty();
        if (address.empty() || (isPage && (kind < 0 || kind >= std::ssize(pagesByKind))))
            continue;
        const Shortcut shortcut = isPage ? Shortcut{pagesByKind[kind].first, pagesByKind[kind].second, address}
                                         : Shortcut{IDC_MY_WARRANTS, IDS_MY_WARRANTS};
        // Ids stay unique: a later entry with the same id replaces the earlier one in its place.
        const auto same = std::ranges::find(m_shortcuts, shortcut.id, &Shortcut::id);
        (same == m_shortcuts.end() ? m_shortcuts.emplace_back() : *same) = shortcut;
    }
    FillLists();
}

void CUserHtmlSinkEx::NavigateToLink()
{
    // The layout is renewed first, because the chosen shortcut decides whether the web page or the
    // list box is visible.
    OnSize();
    if (const CString url = GetActiveItemUrl(); !url.empty())
        return StartAt(url);
    StartAt("about:blank");
    if (GetSettings().m_activeItem == IDC_MY_WARRANTS)
        SendChosenList();
}

void CUserHtmlSinkEx::SetPaneValue(cstr name, cstr value)
{
    // Filters are kept by page address, so without an active page there is nothing to store. An
    // equal value returns early and does not mark the page as modified.
    if (name != "WarrantSearch" || GetActiveItemUrl().empty() || GetPaneValue(name) == value)
        return;
    GetSettings().SetFilterOf(GetActiveItemUrl(), value);
    GetPane().SetPageModified(Modified::View);
}

CString CUserHtmlSinkEx::GetPaneValue(cstr name)
{
    return name == "WarrantSearch" && !GetActiveItemUrl().empty() ? GetSettings().GetFilterOf(GetActiveItemUrl())
                                                                  : CString();
}

INT_PTR CUserHtmlSinkEx::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    if (!m_collapse.GetRectInParent().PtInRect(point))
        return -1;
    *info = {m_hWnd, IDC_COLLAPSE, m_collapse.GetRectInParent(),
             LoadString(GetSettings().m_collapse ? IDS_EXPAND : IDS_COLLAPSE)};
    return IDC_COLLAPSE;
}

void CUserHtmlSinkEx::MoveHtmlCtrl(int cx, int cy)
{
    const bool isOpen = !GetSettings().m_collapse, showsLists = GetSettings().m_activeItem == IDC_MY_WARRANTS;
    // The content lies between the caption and the shortcuts: with a height of 300 and three
    // shortcuts it goes from 22 to 300 - 72 = 228. In a very low pane it has no height, rather
    // than a negative one.
    const CRect content(0, captionHeight, cx, std::max(GetShortcutRect(0).top, captionHeight));
    // When collapsed, the button fills the narrow width at the middle of the height, since there
    // is no caption to hold it.
    m_collapse.MoveWindow(isOpen ? CRect(cx - captionHeight, 0, cx, captionHeight)
                                 : CRect(0, cy / 2 - captionHeight, cx, cy / 2 + captionHeight));
    m_collapse.SetIconId(isOpen ? IDI_COLLAPSE : IDI_EXPAND);
    m_lists.MoveWindow(content);
    m_lists.ShowWindow(isOpen && showsLists ? SW_SHOWNA : SW_HIDE);
    GetHtmlCtrl().MoveWindow(content);
    GetHtmlCtrl().ShowWindow(isOpen && !showsLists ? SW_SHOWNA : SW_HIDE);
    Invalidate();
}

int CUserHtmlSinkEx::OnCreate(CREATESTRUCT* cs)
{
    // MoveHtmlCtrl moves both children, so they are created before the base class sets up its
    // part. The result -1 makes Windows give up creating the window.
    if (!m_lists.Create(WS_CHILD, {}, this, IDC_MY_WARRANTS)
        || !m_collapse.Create("", WS_CHILD | WS_VISIBLE, {}, this, IDC_COLLAPSE) || CHtmlViewWnd::OnCreate(cs) != 0)
        return -1;
    if (MonitorFromRect(GetTopLevelWindow()->GetWindowRect()).workArea.Width() <= smallScreenWidth)
        SetFontSize(CFontSize(smallScreenFont));
    return 0;
}

void CUserHtmlSinkEx::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    if (GetSettings().m_collapse)
        return;
    const ScopedFont font(dc, GetThemeFont());
    dc.SetBkMode(TRANSPARENT);
    const auto draw = [&](UINT textId, CRect rect, COLORREF ink) {
        rect.left += Measure::cellPadding;
        dc.SetTextColor(ink);
        dc.DrawText(LoadString(textId), &rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    };
    draw(IDS_SEARCHER, {0, 0, GetClientRect().right - captionHeight, captionHeight}, colors.GetColor(Color::Text));
    for (int index = 0; const Shortcut& shortcut : m_shortcuts) {
        // Taking one pixel off the top and the bottom of each row leaves a gap of two pixels
        // between shortcuts.
        const CRect rect = GetShortcutRect(index++).Deflated(0, 1);
        dc.FillSolidRect(rect, shortcut.id == GetSettings().m_activeItem ? GetTheme().select : GetTheme().panel);
        draw(shortcut.captionId, rect, GetTheme().ink);
    }
}

// A collapsed pane draws no shortcuts, so it ignores clicks where they would be. A click on the
// active shortcut loads its page again.
void CUserHtmlSinkEx::OnLButtonDown(UINT, CPoint point)
{
    for (int index = 0; const Shortcut& shortcut : m_shortcuts) {
        if (!GetSettings().m_collapse && GetShortcutRect(index++).PtInRect(point)) {
            GetSettings().m_activeItem = shortcut.id;
            GetPane().SetPageModified(Modified::View);
            return NavigateToLink();
        }
    }
}

void CUserHtmlSinkEx::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    CHtmlViewWnd::OnLoginEvent(kind, notice);
    if (kind != VelsNotify::Call || notice->code != VelsCall::SymbolListsChanged)
        return;
    // The list box is filled first, because the comparison reads the chosen list from it. If the
    // warrants are the same as those last sent, nothing is sent again.
    FillLists();
    if (GetSettings().m_activeItem == IDC_MY_WARRANTS && GetWarrantsOfChosenList() != m_sentWarrants)
        SendChosenList();
}

void CUserHtmlSinkEx::OnCollapse()
{
    auto* split = FindAncestor<CPageSplitWnd>();
    CUserPaneModeData& settings = GetSettings();
    if (!split)
        return;
    settings.m_collapse = !settings.m_collapse;
    // The size must be stored before the edge moves. On opening, a stored size that is empty or
    // wider than the whole split gives way to a third of the split, such as 400 of 1200.
    if (settings.m_collapse)
        settings.m_preClient = GetClientRect();
    else if (const int room = split->GetClientRect().Width();
             settings.m_preClient.Width() > room || settings.m_preClient.IsRectEmpty())
        settings.m_preClient = {0, 0, room / 3, GetClientRect().bottom};
    // MoveEdge gets the change in width: opening from 16 to 300 gives 284, and collapsing again
    // gives -284.
    split->MoveEdge(GetPane().GetPaneFrame(),
                    (settings.m_collapse ? collapsedWidth : settings.m_preClient.Width()) - GetClientRect().Width());
    OnSize();
}

CString CUserHtmlSinkEx::GetActiveItemUrl() const
{
    // The result is empty if the stored id has no shortcut, and also for the warrant lists, whose
    // shortcut has no address.
    const auto active = std::ranges::find(m_shortcuts, GetSettings().m_activeItem, &Shortcut::id);
    return active == m_shortcuts.end() ? CString() : active->address;
}

// Rows are stacked up from the bottom edge: with a height of 300 and three shortcuts, index 0
// starts at 228 and index 2 at 276.
CRect CUserHtmlSinkEx::GetShortcutRect(int index) const
{
    const CRect client = GetClientRect();
    const int top = client.bottom - (static_cast<int>(m_shortcuts.size()) - index) * shortcutHeight;
    return {0, top, client.right, top + shortcutHeight};
}

// Fills the list box with the user's lists. The chosen list stays chosen if it still exists.
void CUserHtmlSinkEx::FillLists()
{
    // The id is remembered, not the index, because a list can move when others are added or
    // removed.
    const CString chosen = m_lists.GetCurSel() >= 0 ? m_listIds[m_lists.GetCurSel()] : CString();
    m_lists.ResetContent();
    m_listIds.clear();
    for (const CSymbolList& list : GetStockMgr()->GetSymbolListMgr().GetLists()) {
        // m_listIds must keep the order of the list box, since the selected index is used to look
        // up the id.
        m_listIds.push_back(list.id);
        // The first list is chosen at once as the default; the remembered one takes over when its
        // turn comes.
        if (const int index = m_lists.AddString(list.name); index == 0 || list.id == chosen)
            m_lists.SetCurSel(index);
    }
}

// Returns the ids of the warrants in the chosen list, joined by commas, or an empty text if no
// list is chosen. Symbols that the symbol table does not know are left out.
CString CUserHtmlSinkEx::GetWarrantsOfChosenList() const
{
    const CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const CSymbolList* list = m_lists.GetCurSel() >= 0 ? lists.FindList(m_listIds[m_lists.GetCurSel()]) : nullptr;
    std::vector<CString> ids = list ? list->GetSymbols() : std::vector<CString>();
    std::erase_if(ids, [&](cstr id) {
        const SharedAttr symbol = lists.GetSymbolTableMgr().LookUpSymbol(id);
        // In the Hong Kong market a warrant is a foreign stock with a subtype of its own;
        // otherwise it is a stock whose subtype is call or put warrant.
        if (symbol && m_market == Market::HongKong)
            return symbol->type != SymbolType::ForeignStock || symbol->subType != hongKongWarrant;
        return !symbol || symbol->type != SymbolType::Stock
               || (symbol->subType != SubType::CallWarrant && symbol->subType != SubType::PutWarrant);
    });
    return Join(ids, ",");
}

void CUserHtmlSinkEx::SendChosenList()
{
    // The text is kept so that OnLoginEvent can tell whether a change of the lists has altered it.
    SendSymbolList(m_sentWarrants = GetWarrantsOfChosenList());
}
