/*
 * Builds and serves a searchable tree of menu functions, page numbers, indicators and web pages.
 * Rebuild collects them as nested nodes in m_branches, and Fill turns these into tree items that
 * match the filter, noting in m_shown which node each openable item stands for. Selecting an item
 * describes its node, while a double click or Enter runs its address or command through the main
 * frame. m_shown points into m_branches, so it has to be emptied before the branches are replaced.
 */
#include "frame/help/FuncTreeDlg.h"

#include "app/MainFrameInterface.h"
#include "app/UrlMacros.h"
#include "charts/indicators/Catalog.h"
#include "frame/main/MainFrame.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/config/PageNoTable.h"
#include "pages/model/PageUrl.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "web/RedirectUrlWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_FUNCTIONS = 6258;      // 功能
constexpr UINT IDS_PAGE_NUMBERS = 46814;  // 快捷頁碼
constexpr UINT IDS_INDICATORS = 46815;    // 技術指標
constexpr UINT IDS_WEB_PAGES = 46816;     // 網頁
constexpr UINT IDS_FILTER_HINT = 46817;   // 搜尋功能或頁碼
constexpr UINT IDS_PAGE_NUMBER = 46818;   // 頁碼 %d
constexpr UINT IDS_NEEDS_CHART = 46819;   // 請先點選技術分析欄框
constexpr UINT IDS_NO_MATCH = 46830;      // 沒有符合的功能
constexpr int IDC_FILTER = 1, IDC_TREE = 2, IDC_DESCRIPTION = 3;
constexpr int descriptionHeight = 44;

using Node = CFuncTreeDlg::Node;

Node NodeOfMenu(const MenuEntry& entry)
{
    Node node{entry.text, entry.url, entry.description};
    std::ranges::transform(entry.children, std::back_inserter(node.children), NodeOfMenu);
    return node;
}

Node NodeOfPageMap(const PageMapNode& page)
{
    // An empty url stays empty without the marker, since AddMatches takes a node with a url for
    // one that can be opened, and a mere heading would become such a node.
    Node node{page.text, page.url.empty() ? CString() : CString(page.url + HELP_MARKER)};
    std::ranges::transform(page.children, std::back_inserter(node.children), NodeOfPageMap);
    return node;
}

Node PageNumbers()
{
    Node branch{LoadString(IDS_PAGE_NUMBERS)};
    for (int number = 0; number <= CPageNoTable::LAST_NUMBER; ++number) {
        // Numbers without an entry are left out. An entry with the number 12 and the title Quotes
        // gets the text "12 Quotes", and the number is also kept by itself for the description and
        // for Activate.
        if (const auto entry = GetPageNoTable().GetEntry(number))
            branch.children.push_back({fmt::format("{} {}", number, entry->title), entry->url, entry->title, number});
    }
    return branch;
}

Node Indicators()
{
    Node branch{LoadString(IDS_INDICATORS)};
    for (const int category : IndicatorCategory::IN_ORDER) {
        const TAIndexCategoryInfo info = GetIndicatorCategoryInfo(category);
        // The reference holds only until the next category is added, when the vector may move its
        // elements; the group is filled by then.
        Node& group = branch.children.emplace_back(Node{info.title});
        for (int position = 0; position < info.count; ++position) {
            const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(category, position);
            group.children.push_back({.text = entry.title, .command = entry.command});
        }
    }
    return branch;
}

// Returns the address without its symbol, so that a page counts as the same for all symbols.
CString PageOf(CString url)
{
    // NodeOfPageMap adds the marker to its addresses. It is dropped here, so that they equal the
    // address of the same page without it.
    url.Replace(HELP_MARKER, "");
    return WithSymbolInAddress(GetSubstringBefore(MacroizeUrl(url), ";PG,"), "").TrimRight("?");
}

bool IsEnabled(CWnd& frame, UINT command)
{
    CCmdUI state(command);
    state.DoUpdate(&frame, TRUE);
    return state.IsEnabled();
}

}  // namespace

const MessageMap CFuncTreeDlg::s_messages{&CControl::s_messages,
                                          {
                                              {WM_CREATE, &CFuncTreeDlg::OnCreate},
                                              {WM_SIZE, &CFuncTreeDlg::OnSize},
                                              {ControlEvent{EN_CHANGE, IDC_FILTER}, &CFuncTreeDlg::Fill},
                                              {Notification{TVN_SELCHANGED, IDC_TREE}, &CFuncTreeDlg::OnChosen},
                                              {Notification{NM_DBLCLK, IDC_TREE}, &CFuncTreeDlg::OnActivated},
                                          }};

void CFuncTreeDlg::Rebuild(const std::vector<MenuEntry>& menus)
{
    m_shown.clear();
    Node web = NodeOfPageMap(CRedirectUrlWnd::Get() ? CRedirectUrlWnd::Get()->GetPageMap() : PageMapNode());
    web.text = LoadString(IDS_WEB_PAGES);
    m_branches = {NodeOfMenu({.text = LoadString(IDS_FUNCTIONS), .children = menus}), PageNumbers(), Indicators(), web};
    Fill();
}

void CFuncTreeDlg::Navigate(cstr url)
{
    const auto isOfPage = [page = PageOf(url)](const Node* node) {
        return !node->url.empty() && PageOf(node->url) == page;
    };
    // A page can occur in several branches. If the selected item already stands for it, the
    // selection stays and doesn't jump to another occurrence.
    if (const auto chosen = m_shown.find(m_tree.GetSelectedItem()); chosen != m_shown.end() && isOfPage(chosen->second))
        return;
    const auto found = std::ranges::find_if(m_shown, [&](const auto& shown) { return isOfPage(shown.second); });
    m_tree.SelectItem(found == m_shown.end() ? 0 : found->first);
    if (found != m_shown.end())
        m_tree.EnsureVisible(found->first);
    OnChosen();
}

BOOL CFuncTreeDlg::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || message->wParam != VK_RETURN)
        return CControl::PreTranslateMessage(message);
    // The map must not be empty when begin() is used. Activate ignores a handle that isn't in
    // m_shown, so Enter is consumed even if nothing opens.
    Activate(m_filter.HasFocus() && !m_shown.empty() ? m_shown.begin()->first : m_tree.GetSelectedItem());
    return TRUE;
}

void CFuncTreeDlg::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_STATIC);
}

int CFuncTreeDlg::OnCreate(CREATESTRUCT*)
{
    constexpr DWORD style = WS_CHILD | WS_VISIBLE;
    m_filter.Create(style | WS_BORDER, {}, this, IDC_FILTER);
    m_filter.SetCueBanner(LoadString(IDS_FILTER_HINT));
    m_tree.Create(style, {}, this, IDC_TREE);
    // SS_NOPREFIX shows an ampersand in a description as it is, instead of underlining the next
    // letter.
    m_description.Create("", style | SS_NOPREFIX, {}, this, IDC_DESCRIPTION);
    return 0;
}

void CFuncTreeDlg::OnSize()
{
    const CRect room = GetClientRect().Deflated(Measure::cellPadding, Measure::cellPadding);
    const int treeTop = room.top + Measure::control + Measure::cellPadding;
    m_filter.MoveWindow({room.left, room.top, room.right, room.top + Measure::control});
    // The tree takes what the filter and the description leave. With a control height of 20, a
    // padding of 4 and a room from 4 to 104, it reaches from 28 to 56. In a room that ends at 60
    // its bottom would be 12, above its top, so std::max gives it no height.
    m_tree.MoveWindow(
        {room.left, treeTop, room.right, std::max(room.bottom - descriptionHeight - Measure::cellPadding, treeTop)});
    m_description.MoveWindow({room.left, room.bottom - descriptionHeight, room.right, room.bottom});
}

void CFuncTreeDlg::OnChosen()
{
    const auto chosen = m_shown.find(m_tree.GetSelectedItem());
    // A heading or a missing selection yields an empty node, whose defaults add neither of the
    // lines below.
    const Node node = chosen == m_shown.end() ? Node() : *chosen->second;
    CString text = node.description.empty() ? node.text : node.description;
    if (node.pageNumber >= 0)
        text += '\n' + Format(LoadString(IDS_PAGE_NUMBER), node.pageNumber);
    if (IMainFrame* frame = GetMainFrame(this);
        node.command && frame && !IsEnabled(frame->GetFrameWindow(), node.command))
        text += '\n' + LoadString(IDS_NEEDS_CHART);
    m_description.SetWindowText(text);
}

void CFuncTreeDlg::Fill()
{
    // Emptied before the items go, so that a selection notice sent while they are deleted finds no
    // node in OnChosen.
    m_shown.clear();
    m_tree.DeleteAllItems();
    for (const Node& branch : m_branches)
        AddMatches(branch, TVI_ROOT, ToLower(Trimmed(m_filter.GetWindowText())));
    m_description.SetWindowText(m_shown.empty() ? LoadString(IDS_NO_MATCH) : CString());
}

// Adds `node` and the nodes below it to the tree, as far as they match `filter`. True if any does.
bool CFuncTreeDlg::AddMatches(const Node& node, HTREEITEM parent, cstr filter)
{
    // The item is inserted before it is known to match, because its children need it as their
    // parent; it is deleted again if nothing below it matches either. With the filter "macd", an
    // indicator named MACD stays and is entered in m_shown, while its group stays only as a
    // heading that can't be opened.
    const HTREEITEM item = m_tree.InsertItem(node.text, parent);
    bool stays =
        (!node.url.empty() || node.command)
        && (ToLower(node.text + ' ' + node.description).Contains(filter) || std::to_string(node.pageNumber) == filter);
    if (stays)
        m_shown[item] = &node;
    // The operator |= calls AddMatches for each child even when stays is already true, where ||
    // would skip the rest.
    for (const Node& child : node.children)
        stays |= AddMatches(child, item, filter);
    if (!stays)
        m_tree.DeleteItem(item);
    else if (!filter.empty())
        m_tree.Expand(item, TVE_EXPAND);
    return stays;
}

void CFuncTreeDlg::Activate(HTREEITEM item)
{
    IMainFrame* frame = GetMainFrame(this);
    if (!frame || !m_shown.contains(item))
        return;
    const Node node = *m_shown[item];  // copied, since opening the page may rebuild the tree and delete the node
    if (CPageNoTable::IsUserNumber(node.pageNumber))  // a page of the user keeps its own symbol
        frame->ExecuteCommandString(ExpandUrlMacros(node.url), 0);
    else if (!node.command)
        dynamic_cast<CMainFrame&>(*frame).GetCommandStrings().ExecuteFromMenu(node.url);
    else if (IsEnabled(frame->GetFrameWindow(), node.command))
        frame->GetFrameWindow().PostMessage(WM_COMMAND, node.command);
    else
        m_tree.SelectItem(item);  // selects the item, whose description says why the command can't be used
}
