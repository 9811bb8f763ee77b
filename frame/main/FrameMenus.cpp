/*
 * Turns the configured menus into real ones and carries out their items. Menu builders hand out
 * command numbers from fixed ranges and store the address behind each number in a CCmdMgr table;
 * the handlers look the number up there again. Rebuild makes the menus for top level, web
 * work-spaces and stock pages, then the menu bar and the button names, which read them. FillPopup
 * and AdjustMenu complete a menu for display. AppendSymbolMenu notes its symbol in m_menuSymbol,
 * on which the handlers for that menu's items work.
 */
#include "frame/main/FrameMenus.h"

#include "app/CompanionInterface.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/LastPages.h"
#include "frame/main/MainFrame.h"
#include "frame/main/MenuBuilder.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/login/LoginInfo.h"
#include "modules/records/StockAttr.h"
#include "pages/config/CommonPages.h"
#include "pages/config/PageNoTable.h"
#include "platform/bars/CommandBars.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "trade/accounts/TradeSessionUI.h"
#include "trade/frame/TradeDesk.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_HOT_KEY = 38246;           // Ctrl+F%d
constexpr UINT IDS_MY_TREND = 47092;          // 我的走勢圖
constexpr UINT IDS_MY_TECHNICAL = 47093;      // 我的技術分析圖
constexpr UINT IDS_TREND_ITEM = 47096;        // 商品走勢
constexpr UINT IDS_WEALTH = 47601;            // 理財
constexpr UINT IDS_RELATED_WARRANTS = 40049;  // 相關權證
constexpr UINT IDS_RELATED_FUTURES = 40056;   // 相關期貨
constexpr UINT IDM_MAIN = 2, IDM_FAVORITES = 12, IDM_REPORT_COLORS = 14, IDM_FUNCTIONS = 17, IDM_DRAWING_TOOLS = 19,
               IDM_FULL = 20, IDM_COMMON_PAGES = 22, IDM_WEB_FUNCTIONS = 23;
constexpr UINT IDM_BOOKMARK_BAR = 25351;
constexpr UINT IDM_LINE_TOOLS = 25175, IDM_TREND_TOOLS = 25176, IDM_NOTE_TOOLS = 25177;
// Nine top menus fit, 6450 to 6458, which is also the number of buttons from 5031 to 5039. Further
// configured menus are dropped in Rebuild.
constexpr size_t mostTopMenus = LastTopMenu - FirstTopMenu + 1, mostWebMenus = LastWebMenu - FirstWebMenu + 1;

// The popups whose content is a fixed menu resource. FillPopup looks here first and puts the
// others together itself.
constexpr std::pair<UINT, UINT> menuOfPopup[] = {
    {FavoritesPopup, IDM_FAVORITES},        {FunctionsPopup, IDM_FUNCTIONS},
    {DrawingToolsPopup, IDM_DRAWING_TOOLS}, {FullMenuPopup, IDM_FULL},
    {CommonPagesPopup, IDM_COMMON_PAGES},   {LineToolsPopup, IDM_LINE_TOOLS},
    {TrendToolsPopup, IDM_TREND_TOOLS},     {NoteToolsPopup, IDM_NOTE_TOOLS},
    {BookmarkBarMenu, IDM_BOOKMARK_BAR},    {ReportColorsPopup, IDM_REPORT_COLORS},
    {WebFunctionsPopup, IDM_WEB_FUNCTIONS},
};

// Places in the main menu for the broker's menus. A trade desk fills them; without one,
// RebuildMenuBar removes them.
constexpr UINT tradePlaceholders[] = {6910, 6911, 6912, 6913, CTradeMenus::WEB_LOGIN};

// Items and sub-menus for trading, which the quote edition leaves out.
constexpr UINT tradeItems[] = {
    TradeCommand::ToggleOrderBar,       TradeCommand::ToggleReportBar, TradeCommand::OrderBarPlacesPopup,
    TradeCommand::ReportBarPlacesPopup, ManagerCommand::MultiAccount,  ManagerCommand::ReLoginOtherAccount,
    TradeCommand::TradeSettings,        TradeCommand::SafetySettings,  NewTradeFrame};

// True when the menu is hidden in the trade work-space, which keeps only settings, help and the broker's menus.
bool IsForPagesOnly(const MenuItem& menu)
{
    const bool isTrades = std::ranges::count(tradePlaceholders, menu.id) > 0 || menu.id == TradeSettingsMenu;
    // The help menu is recognized by its About item, as it is not told apart by a number here.
    return !isTrades && !(menu.subMenu && menu.subMenu->FindItem(About));
}

SharedAttr FindSymbol(cstr id)
{
    // Null before there is a stock manager, so callers have to test the result.
    return GetStockMgr() ? GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(id) : nullptr;
}

CString RelatedOf(const BaseAttr& symbol, UINT command)
{
    // Any command other than RelatedWarrants is taken as the one for futures. The result is empty
    // if the symbol has no such attribute or the attribute no V1 value, and the menu then offers
    // no item.
    const auto found =
        symbol.extended.find(command == RelatedWarrants ? ExtAttr::RelatedWarrants : ExtAttr::RelatedFutures);
    return found == symbol.extended.end() ? CString() : CStockAttr::ParseExtAttr(found->second, "V1").value_or("");
}

// Fits the fixed items for common pages to the user's list. The command keeps the page's index,
// which OnCommonPage needs, while the shown numbers have no gaps: if the second of three pages is
// missing, 5955 and 5957 remain and are labelled 1 and 2.
void NameCommonPages(CMenu& menu)
{
    const CommonPages pages = LoadCommonPages();
    int shown = 0;
    for (UINT index = 0; index < pages.size(); ++index) {
        if (!IsPageThere(pages[index].url))
            menu.DeleteMenu(FirstCommonPage + index);
        else
            menu.ModifyMenu(FirstCommonPage + index, MF_STRING, FirstCommonPage + index,
                            fmt::format("(&{}){}", ++shown, EscapeMnemonics(pages[index].name)));
    }
}

// Sets the button's text, or hides the button if `text` is empty.
void NameButton(CXTPControl& button, cstr text)
{
    // Hiding comes from the text alone, so a button appears again as soon as the configuration
    // gives it a name.
    button.SetVisible(!text.empty());
    button.SetCaption(text);
    button.SetTooltip(text);
}

void ShowHotkeys(CMenu& menu)
{
    for (MenuItem& item : menu.Items()) {
        if (item.id != ViewModeCommand::Mini && item.id != ViewModeCommand::Hidden)
            continue;
        const int index = item.id == ViewModeCommand::Mini ? CHotkeySetting::MiniKey : CHotkeySetting::HideKey;
        // The setting holds a virtual key code, and those of the function keys are consecutive.
        // VK_F8 - VK_F1 + 1 gives 8, shown as Ctrl+F8.
        item.SetShortcutText(Format(LoadString(IDS_HOT_KEY), GetViewModes()->GetHotkey(index) - VK_F1 + 1));
    }
}

}  // namespace

// The update range from FirstConfigured to LastOfSymbolMenu, 2001 to 3999, covers two tables at
// once. Favourites have a command handler but no update handler, so OnUpdateItem does not test
// them.
const MessageMap CFrameMenus::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{FirstConfigured, LastConfigured}, &CFrameMenus::OnConfigured},
        {Command{FirstGeneral, LastGeneral}, &CFrameMenus::OnConfigured},
        {Command{FirstOfSymbolMenu, LastOfSymbolMenu}, &CFrameMenus::OnSymbolMenuItem},
        {Command{FirstFavorite, LastFavorite}, &CFrameMenus::OnFavorite},
        {UpdateCommand{FirstConfigured, LastOfSymbolMenu}, &CFrameMenus::OnUpdateItem},
        {UpdateCommand{FirstGeneral, LastGeneral}, &CFrameMenus::OnUpdateItem},
        {Command{MyTrendPage, MyTechnicalPage}, &CFrameMenus::OnOwnSymbolPage},
        {Command{RelatedWarrants, RelatedFutures}, &CFrameMenus::OnRelatedSymbols},
        {UpdateCommand{RelatedWarrants, RelatedFutures}, &CFrameMenus::OnUpdateRelatedSymbols},
        {Command{CompanionTrend, CompanionTechnical}, &CFrameMenus::OnCompanionChart},
        {Command{FirstStockPage, LastStockPage}, &CFrameMenus::OnStockPage},
        {UpdateCommand{FirstStockPage, LastStockPage}, &CFrameMenus::OnUpdateStockPage},
        {Command{FirstCommonPage, LastCommonPage}, &CFrameMenus::OnCommonPage},
    }};

// The four ranges must not overlap, because Lookup finds the table by the number alone.
CFrameMenus::CFrameMenus(CMainFrame& frame)
    : m_frame(frame)
    , m_configured(FirstConfigured, LastConfigured)
    , m_general(FirstGeneral, LastGeneral)
    , m_ofSymbol(FirstOfSymbolMenu, LastOfSymbolMenu)
    , m_favorites(FirstFavorite, LastFavorite)
{
}

// Has to run after each change of the configuration, the login or the work-space that affects the
// menus. The top menus and the web menus share m_configured, so it is emptied once, before both
// are built; emptying it in between would leave the top menus with dead numbers.
void CFrameMenus::Rebuild()
{
    m_configured.RemoveAll();
    m_topMenus.clear();
    GetPageNoTable().ClearMenuEntries();
    for (const MenuEntry& entry : GetMenuConfig().GetTopMenus() | std::views::take(mostTopMenus))
        CMenuBuilder(m_configured).AppendEntries(m_topMenus.emplace_back(), entry.children);
    m_webMenus.clear();
    for (const WebWorkspace& workspace : GetMenuConfig().GetWebWorkspaces()) {
        std::vector<NamedMenu>& menus = m_webMenus.emplace_back();
        for (const MenuEntry& entry : workspace.menus | std::views::take(mostWebMenus))
            CMenuBuilder(m_configured).AppendEntries(menus.emplace_back(entry.text).menu, entry.children);
    }
    // Without the map the list is empty, and NameBarButtons then hides the buttons for stock
    // pages.
    m_stockPages = GetMenuConfig().GetMap(MapId::CommonPages).value_or(CVELMap{}).nodes;
    // This and the next call read m_topMenus, and the next one m_stockPages as well, so both must
    // be complete by now.
    RebuildMenuBar();
    NameBarButtons();
    m_frame.GetHelpPane().Rebuild();
    if (IsOrderRouterAvailable())
        m_frame.GetReports().FillBar();
}

void CFrameMenus::FillWebBar(size_t index)
{
    // Set first, because GetWebMenus below returns the menus of this index.
    m_webIndex = index;
    std::vector<UINT> commands{PageCommand::Back, PageCommand::Forward, 0, WebFunctionsPopup, 0};
    for (UINT menu = 0; menu < GetWebMenus().size(); ++menu)
        commands.push_back(FirstWebMenu + menu);
    CVELToolBar& bar = m_frame.GetBars().GetWebBar();
    bar.SetCommands(commands, CVELToolBar::TextOption::None);
    // The ids go up in the order in which the buttons were added above, so each button gets the
    // name of its own menu. SetCommands alone leaves them without these names.
    for (UINT id = FirstWebMenu; const auto& [name, menu] : GetWebMenus())
        NameButton(*bar.GetControls()->FindControl(id++), name);
}

void CFrameMenus::AppendSymbolMenu(CMenu& menu, const BaseAttr& symbol)
{
    // The items carry no symbol, so their handlers take it from here. It stays valid after the
    // menu has closed, until the next symbol menu is built.
    m_menuSymbol = symbol.id;
    // Each symbol menu uses the same numbers again, so only the items of the latest one can be
    // carried out.
    m_ofSymbol.RemoveAll();
    CMenuBuilder(m_ofSymbol).AppendEntries(menu, GetMenuConfig().GetSymbolMenu(symbol));
    // Each row is a condition, a command and a text. An item without a page or without related
    // symbols is left out instead of being greyed.
    const std::tuple<bool, UINT, UINT> further[] = {
        {!GetSysParam().CustomPage0.empty(), MyTrendPage, IDS_MY_TREND},
        {!GetSysParam().CustomPage1.empty(), MyTechnicalPage, IDS_MY_TECHNICAL},
        {!RelatedOf(symbol, RelatedWarrants).empty(), RelatedWarrants, IDS_RELATED_WARRANTS},
        {!RelatedOf(symbol, RelatedFutures).empty(), RelatedFutures, IDS_RELATED_FUTURES},
    };
    for (const auto& [offered, command, textId] : further) {
        if (offered)
            menu.AppendMenu(MF_STRING, command, LoadString(textId));
    }
    if (const ICompanion* companion = GetCompanion(); companion && companion->IsOfferedFor(symbol.id)) {
        for (const UINT command : {CompanionTrend, CompanionTechnical})
            menu.AppendMenu(MF_STRING, command, LoadCommandTexts(command).caption);
    }
    // Order items appear only in a frame with a trade desk.
    if (CTradeDesk* desk = m_frame.GetTradeDesk())
        desk->GetOrderEntry().AppendOrderItems(menu, CStaticKey(symbol.id));
}

void CFrameMenus::FillPopup(CXTPControlPopup& popup)
{
    const UINT id = popup.GetID();
    const auto resource = std::ranges::find(menuOfPopup, id, &std::pair<UINT, UINT>::first);
    if (resource != std::end(menuOfPopup)) {
        popup.SetMenu(CMenu::LoadPopup(resource->second));
        popup.GetMenu().DeleteMenu(TradeSettingsMenu);
    } else if (id - FirstTopMenuButton < m_topMenus.size()) {
        // The numbers are unsigned, so an id below FirstTopMenuButton wraps round to a huge index
        // and fails the size test; one comparison checks both ends. The id 5033 gives index 2, the
        // third menu. The web menus below work the same way.
        popup.SetMenu(m_topMenus[id - FirstTopMenuButton]);
    } else if (id - FirstWebMenu < GetWebMenus().size()) {
        popup.SetMenu(GetWebMenus()[id - FirstWebMenu].menu);
    } else if (id == ColorStylesPopup) {
        // The colour styles have no resource of their own. They are the sub-menu of the main menu
        // that holds FirstColorStyle, which therefore has to stay in that resource.
        popup.SetMenu(*CMenu::LoadPopup(IDM_MAIN).FindMenuHolding(FirstColorStyle));
    } else if (id == ReportsPopup) {
        popup.SetMenu(CReportWorkspace::MakeMenu());
    } else if (id == PageCommand::Back || id == PageCommand::Forward) {
        popup.SetMenu(m_frame.GetWorkspaces().MakeHistoryMenu(id));
    }
}

// Takes any menu, and tells by marker items what it has to fill in: EditFavorites marks the
// favourites menu, FirstCommonPage the common pages, FirstRecentPage the recent pages. Whoever
// removes such an item from a resource also turns off the filling.
void CFrameMenus::AdjustMenu(CMenu& menu)
{
    ShowHotkeys(menu);
    if (m_frame.GetCommandBars()->GetMenuBar()->IsVisible())  // the function bar takes the place of the menu bar
        menu.DeleteMenu(ToggleFunctionBar);
    m_frame.GetBookmarkBar().FillFolderMenu(menu);
    if (menu.FindPosition(EditFavorites) >= 0)
        AppendFavorites(menu);
    if (menu.FindPosition(FirstCommonPage) >= 0)
        NameCommonPages(menu);
    if (menu.FindPosition(FirstRecentPage) >= 0)
        m_frame.GetPageCommands().FillRecentPages(menu);
    // Looks at the items of this menu only, not at those inside its sub-menus.
    if (!m_frame.GetTradeDesk())
        std::erase_if(menu.Items(), [](const MenuItem& item) { return std::ranges::count(tradeItems, item.id) > 0; });
    CTradeSessionUI::AdjustMenu(menu);
    CBrokerCommands::AdjustMenu(menu);
    if (menu.FindPosition(ToggleReportBar) >= 0 && !HasMatchReports()) {
        // The settings of the report bar go along with its toggle, as they would have nothing to
        // act on.
        menu.DeleteMenu(ToggleReportBar);
        menu.DeleteMenu(ReportBarSettings);
    }
}

std::optional<CString> CFrameMenus::GetPrompt(UINT command) const
{
    // Has a value only for commands from the four tables; a fixed command gives nullopt, which
    // differs from an entry with an empty prompt.
    const CCmdMgr::Entry* entry = Lookup(command);
    return entry ? std::optional(entry->prompt) : std::nullopt;
}

std::vector<MenuEntry> CFrameMenus::GetMenus() const
{
    std::vector<MenuEntry> menus;
    for (const CMenu& menu : m_topMenus)
        menus.push_back({.text = GetMenuConfig().GetTopMenus()[menus.size()].text, .children = EntriesOf(menu)});
    return menus;
}

std::vector<MenuEntry> CFrameMenus::GetPageMenus() const
{
    std::vector<MenuEntry> menus = GetMenus();
    LeavePages(menus);
    return menus;
}

void CFrameMenus::OnConfigured(UINT command)
{
    // Serves the general menu, too, as Lookup goes through all tables. A number without an entry
    // is ignored.
    if (const CCmdMgr::Entry* entry = Lookup(command))
        m_frame.GetCommandStrings().ExecuteFromMenu(entry->url);
}

void CFrameMenus::OnCompanionChart(UINT command)
{
    // Asks for the companion again, since it may be gone since the menu was built.
    if (ICompanion* const companion = GetCompanion())
        command == CompanionTrend ? companion->ExecTick(m_menuSymbol) : companion->Execk(m_menuSymbol);
}

void CFrameMenus::OnSymbolMenuItem(UINT command)
{
    const CCmdMgr::Entry* entry = Lookup(command);
    if (!entry)
        return;
    // The trend item is recognized by its prompt, which must match the text resource. The symbol's
    // default page then replaces the configured address, unless that page's address is empty.
    const CString ownTrend =
        entry->prompt == LoadString(IDS_TREND_ITEM) ? CCommandStrings::GetDefaultPageUrl(m_menuSymbol) : CString();
    m_frame.ExecuteCommandString(
        ownTrend.empty() ? m_frame.GetCommandStrings().ExpandForSymbol(entry->url, m_menuSymbol) : ownTrend, 0);
}

void CFrameMenus::OnFavorite(UINT command)
{
    if (const CCmdMgr::Entry* entry = Lookup(command))
        m_frame.ExecuteCommandString(CString(entry->url), 0);
}

void CFrameMenus::OnUpdateItem(CCmdUI* item)
{
    // An item without an entry, or whose address cannot be executed now, is greyed.
    const CCmdMgr::Entry* entry = Lookup(item->m_nID);
    item->Enable(entry && m_frame.GetCommandStrings().CanExecute(entry->url));
}

void CFrameMenus::OnOwnSymbolPage(UINT command)
{
    m_frame.GetCommandStrings().OpenSymbolPage(m_menuSymbol,
                                               command == MyTrendPage ? SymbolPage::Trend : SymbolPage::Technical);
}

void CFrameMenus::OnRelatedSymbols(UINT command)
{
    // The address is worked out anew at the click from the current data of the symbol, not stored
    // with the menu.
    m_frame.ExecuteCommandString(GetRelatedSymbolsUrl(command), 0);
}

void CFrameMenus::OnUpdateRelatedSymbols(CCmdUI* item)
{
    item->Enable(m_frame.GetCommandStrings().CanExecute(GetRelatedSymbolsUrl(item->m_nID)));
}

void CFrameMenus::OnStockPage(UINT command)
{
    CString url = ExpandUrlMacros(GetStockPageUrl(command));
    // These pages open from the bars, so they follow the symbol of the current page and not
    // m_menuSymbol, which belongs to the last symbol menu.
    const CString symbol = m_frame.GetWorkspaces().GetCurrentSymbol();
    url.Replace("[PELMSTKPAGE.SYMBOL]", symbol);
    url.Replace("[PELMSTKPAGE.AREA]", GetAreaOf(symbol));
    m_frame.ExecuteCommandString(m_frame.GetWorkspaces().WithPageSymbol(url), 0);
}

void CFrameMenus::OnUpdateStockPage(CCmdUI* item)
{
    item->Enable(m_frame.GetCommandStrings().CanExecute(GetStockPageUrl(item->m_nID)));
}

void CFrameMenus::OnCommonPage(UINT command)
{
    // The command gives the index in the saved list, 5957 - 5955 = 2 for the third page.
    // NameCommonPages leaves the numbers alone for this reason.
    m_frame.ExecuteCommandString(ExpandUrlMacros(LoadCommonPages()[command - FirstCommonPage].url), 0);
}

const CCmdMgr::Entry* CFrameMenus::Lookup(UINT command) const
{
    // The order of the tables has no effect as long as their ranges stay apart. The entry belongs
    // to its table, so the pointer must not be kept past the next RemoveAll.
    for (const CCmdMgr* table : {&m_configured, &m_general, &m_ofSymbol, &m_favorites}) {
        if (const CCmdMgr::Entry* entry = table->Lookup(command))
            return entry;
    }
    return nullptr;
}

// Returns the menus of the web work-space m_webIndex. Empty if a newer configuration has fewer web work-spaces.
std::span<const CFrameMenus::NamedMenu> CFrameMenus::GetWebMenus() const
{
    // The span only refers to m_webMenus and is invalid after the next Rebuild.
    return m_webIndex < m_webMenus.size() ? m_webMenus[m_webIndex] : std::span<const NamedMenu>();
}

// Walks a built menu back into entries, sub-menus included. Items with neither a sub-menu nor a
// table entry, such as separators and fixed commands, are left out.
std::vector<MenuEntry> CFrameMenus::EntriesOf(const CMenu& menu) const
{
    std::vector<MenuEntry> entries;
    for (const MenuItem& item : menu.Items()) {
        const CCmdMgr::Entry* entry = Lookup(item.id);
        if (item.subMenu)
            entries.push_back({.text = StripMnemonics(item.text), .children = EntriesOf(*item.subMenu)});
        else if (entry)
            entries.push_back({StripMnemonics(item.text), entry->url, entry->prompt});
    }
    return entries;
}

// Keeps only the entries that open a page, for dialogs in which the user picks pages. Their texts become the
// descriptions, which are clear outside the menu, too.
void CFrameMenus::LeavePages(std::vector<MenuEntry>& entries) const
{
    // An entry without an address is a sub-menu and stays, even if none of its own entries are
    // left after the recursion.
    std::erase_if(entries, [this](const MenuEntry& entry) {
        return !entry.url.empty() && !m_frame.GetWorkspaces().CanOpen(entry.url);
    });
    for (MenuEntry& entry : entries) {
        // Entries without a description, among them the sub-menus, keep their menu text.
        if (!entry.description.empty())
            entry.text = entry.description;
        LeavePages(entry.children);
    }
}

CString CFrameMenus::GetStockPageUrl(UINT command) const
{
    // The command 7053 gives index 2. Beyond the configured pages the result is empty, which
    // NameBarButtons uses to hide the button.
    const size_t index = command - FirstStockPage;
    return index < m_stockPages.size() ? m_stockPages[index].url : CString();
}

CString CFrameMenus::GetRelatedSymbolsUrl(UINT command) const
{
    // Looks the symbol up again by its id, so a symbol that is no longer known gives an empty
    // address.
    const SharedAttr symbol = FindSymbol(m_menuSymbol);
    CString list = symbol ? RelatedOf(*symbol, command) : CString();
    if (list.empty())
        return {};
    // The attribute separates symbols by dots, the address needs commas: "1101.1102" becomes
    // "1101,1102". The list then fills the place in the configured address, before the macros are
    // expanded.
    list.Replace('.', ',');
    return ExpandUrlMacros(Format(
        GetMenuConfig().GetUrlByType(command == RelatedWarrants ? UrlType::Warrants : UrlType::RelatedFutures), list));
}

// True when the menu has an entry for this user. Otherwise it is left out.
bool CFrameMenus::HasTopMenu(size_t index) const
{
    // The index test comes first, so the method may be asked about places for which no menu is
    // configured.
    return index < m_topMenus.size() && m_topMenus[index].GetMenuItemCount() > 0;
}

// Starts from the resource each time, because menus that were deleted for one login or work-space
// may be needed again for the next.
void CFrameMenus::RebuildMenuBar()
{
    CMenu bar;
    bar.LoadMenu(IDM_MAIN);
    m_general.RemoveAll();
    // Without products in the login information the general menu has nothing to offer and is
    // removed.
    if (VELSGetLoginInfo(LoginItem::Products).empty())
        bar.DeleteMenu(GeneralMenu);
    else
        CMenuBuilder(m_general).AppendConfiguredMap(*bar.FindItem(GeneralMenu)->subMenu, MapId::General);
    if (IsOrderRouterAvailable())
        *bar.FindItem(ReportsMenu)->subMenu = CReportWorkspace::MakeMenu();
    else
        bar.DeleteMenu(ReportsMenu);
    for (UINT index = 0; index < mostTopMenus; ++index) {
        // The resource has to contain a placeholder for each of the nine numbers, as the pointer
        // is used without a test. Unused ones are only made invisible.
        MenuItem* placeholder = bar.FindItem(FirstTopMenu + index);
        placeholder->visible = HasTopMenu(index);
        if (placeholder->visible) {
            placeholder->text = GetMenuConfig().GetTopMenus()[index].text;
            *placeholder->subMenu = m_topMenus[index];
        }
    }
    CTradeDesk* desk = m_frame.GetTradeDesk();
    // In the trade work-space the menus for pages go, including the top menus just filled in.
    // Elsewhere it is the trade settings that go.
    if (desk && desk->IsInTradeWorkspace())
        std::erase_if(bar.Items(), IsForPagesOnly);
    else
        bar.DeleteMenu(TradeSettingsMenu);
    if (desk)
        desk->GetMenus().FillMenuBar(bar);
    else
        std::erase_if(bar.Items(),
                      [](const MenuItem& menu) { return std::ranges::count(tradePlaceholders, menu.id) > 0; });
    // This menu stays only for a user who is logged in while no order router is available. It has
    // no number to go by, so its text decides.
    if (!IsLoggedIn() || IsOrderRouterAvailable())
        std::erase_if(bar.Items(),
                      [](const MenuItem& menu) { return StripMnemonics(menu.text).Contains(LoadString(IDS_WEALTH)); });
    m_frame.GetCommandBars()->GetMenuBar()->SetMenu(bar);
    // Must follow SetMenu, since the new content of the menu bar has no control for the warning
    // light.
    m_frame.GetBars().PlaceWarningLights();
}

// Gives buttons for top menus and for configured pages their names from the configuration. Without a name they are
// hidden.
void CFrameMenus::NameBarButtons()
{
    for (CVELToolBar* bar : m_frame.GetBars().GetToolBars()) {
        for (const auto& button : *bar->GetControls()) {
            const UINT id = button->GetID();
            // For other ids the index has wrapped round, but it is used only after the range test.
            // In the branch for stock pages an address that is not empty proves that the index
            // into m_stockPages is valid.
            if (const size_t index = id - FirstTopMenuButton; id >= FirstTopMenuButton && id <= LastTopMenuButton)
                NameButton(*button, HasTopMenu(index) ? GetMenuConfig().GetTopMenus()[index].text : CString());
            else if (id >= FirstStockPage && id <= LastStockPage)
                NameButton(*button, GetStockPageUrl(id).empty() ? CString() : m_stockPages[id - FirstStockPage].name);
        }
    }
}

void CFrameMenus::AppendFavorites(CMenu& menu)
{
    // The favourites are read anew for each menu, and their numbers start over. A number therefore
    // refers to the menu filled last.
    m_favorites.RemoveAll();
    menu.AppendMenu(MF_SEPARATOR);
    CMenuBuilder(m_favorites).AppendMap(menu, BuildFolderMaps(GetConfig().GetFavoriteFolder(), ""), MapId::Favorites);
}
