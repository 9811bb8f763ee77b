/*
 * Turns the menus that a trade service defines in XML into menu items and runs what the user
 * picks. FillMenuBar asks for two forms of the definition and puts the result where the bar's
 * resource has placeholders. AppendLeaf gives a leaf the next command of a fixed range and stores
 * in m_items what it opens. OnItem turns the command back into that index, so a bar and m_items
 * have to come from the same fill. The web login item is separate: it has its own command and
 * reads its address from the service's configuration when it is needed.
 */
#include "trade/frame/menus/TradeMenus.h"

#include "app/MainFrameInterface.h"
#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "protocol/envelope/PageTicket.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltView.h"
#include "trade/web/TradeWebLogin.h"
#include "ui/trade/layout/LayoutBuilder.h"

namespace {

constexpr UINT IDS_SHOW = 37022;       // 顯示 %s
constexpr UINT IDS_ORDER_BAR = 37009;  // 下單列

// Brokers' menus go in front of this placeholder, which is deleted afterwards. The ids in
// `sections` are placeholders too, each paired with the XML element that can replace it.
constexpr UINT marker = 6910;
constexpr std::pair<UINT, const char*> sections[] = {{6911, "Trade"}, {6912, "Query"}, {6913, "Book"}};

// Empty both when the service has no configuration and when that configuration has no such entry;
// callers treat the two alike.
CString WebLoginPath()
{
    const CActReportConfig* config = GetActReportConfig(DealMgr()->GetActServiceTSID());
    return config ? config->GetExtraConfig(CActReportConfig::Extra::WebLogin).value_or("") : CString();
}

CString TextOf(pugi::xml_node item)
{
    return item.attribute("Text").value();
}

}  // namespace

const MessageMap CTradeMenus::s_messages{&CCmdTarget::s_messages,
                                         {
                                             {Command{FIRST_ITEM, LAST_ITEM}, &CTradeMenus::OnItem},
                                             {Command{WEB_LOGIN}, &CTradeMenus::OnWebLogin},
                                             {UpdateCommand{WEB_LOGIN}, &CTradeMenus::OnUpdateWebLogin},
                                         }};

// Inserts the broker's menus into `bar`. They are shown only in the trade work-space; elsewhere the last menu opens the
// work-space.
void CTradeMenus::FillMenuBar(CMenu& bar)
{
    // Numbering starts again at FIRST_ITEM with each fill, so entries of the previous menus must
    // not stay.
    m_items.clear();
    const CString tsid = m_desk.GetPaneManager().GetActivePaneName();
    CXmlDoc controls, popups;
    std::ignore = controls.LoadString(
        CLayoutBuilder::GetMenuXML(GetOfferedMarkets(tsid), tsid, CLayoutBuilder::MenuForm::CommandBar));
    std::ignore = popups.LoadString(
        CLayoutBuilder::GetMenuXML(NyTGetTSServiceType(tsid), tsid, CLayoutBuilder::MenuForm::Popups));

    CMenu brokers = m_desk.IsInTradeWorkspace() ? BuildMenuControls(controls.GetRoot()) : CMenu();
    // The sections are a fallback for the trade work-space: they are used only if the command bar
    // form gave no menu at all.
    const bool usesSections = m_desk.IsInTradeWorkspace() && brokers.GetMenuItemCount() == 0;
    for (const auto& [id, name] : sections) {
        if (const pugi::xml_node section = popups.GetRoot().child(name); section && usesSections)
            brokers.AppendPopup(TextOf(section), BuildSection(section), id);
        // The placeholder goes in either case, also when no section takes its place.
        bar.DeleteMenu(id);
    }
    // The marker's position is looked up for each menu, because every insertion moves it one to
    // the right. With the marker at 3, the first menu goes to 3 and the second to 4, which keeps
    // their order.
    for (MenuItem& menu : brokers.Items())
        bar.Items().insert(bar.Items().begin() + bar.FindPosition(marker), std::move(menu));
    bar.DeleteMenu(marker);

    if (WebLoginPath().empty())
        bar.DeleteMenu(WEB_LOGIN);
    // The trade menu stands before the web login item, or last if that item has just been deleted.
    const int end = WebLoginPath().empty() ? bar.GetMenuItemCount() : bar.FindPosition(WEB_LOGIN);
    if (const pugi::xml_node trade = popups.GetRoot().child("Trade"); trade && !m_desk.IsInTradeWorkspace())
        bar.InsertPopup(end, TextOf(trade), BuildTradeMenu(popups.GetRoot()));
}

void CTradeMenus::OnItem(UINT command)
{
    // The subtraction is unsigned, so a command below FIRST_ITEM wraps to a huge index and is
    // rejected as well. With 5 items, 9784 is the last command that passes.
    if (command - FIRST_ITEM >= m_items.size())
        return;
    // Copies the clicked item, because its command may change the work-space, which fills m_items anew.
    const Item item = m_items[command - FIRST_ITEM];
    if (item.view.groupId != 0) {
        // The keyboard goes to the view only if it could be opened.
        if (m_desk.OpenTradeView(item.view, ParseNumber<int>(item.parameter)))
            m_desk.GetTradeWorkView().GiveKeysToView();
    } else if (item.parameter == "CMD")
        m_desk.GetFrame().GetFrameWindow().PostMessage(WM_COMMAND, item.footerId);
    else
        RunBrokerPage(item.footerId, item.parameter, item.handlerClass);
}

// Opens the broker's site in the user's own browser, where he has to log in again.
void CTradeMenus::OnWebLogin()
{
    OpenSecretAddress(
        AddWebTicket(ExpandUrlMacros(WebLoginPath()), DealMgr()->GetActServiceTSID(), Ts::PageTicket::loginItem));
}

void CTradeMenus::OnUpdateWebLogin(CCmdUI* item)
{
    item->Enable(DealMgr()->TradeConnState() == ConnState::In);
}

// An element with nested MenuItem elements becomes a submenu, any other a leaf. Leaves are
// numbered depth first, in the order of the XML.
CMenu CTradeMenus::BuildMenuControls(pugi::xml_node parent)
{
    CMenu menu;
    for (const pugi::xml_node item : parent.children("MenuItem")) {
        if (item.child("MenuItem"))
            menu.AppendPopup(TextOf(item), BuildMenuControls(item));
        else
            AppendLeaf(menu, item);
    }
    return menu;
}

// Puts the items of all groups into one flat menu, with a separator after each group, the last one
// included.
CMenu CTradeMenus::BuildSection(pugi::xml_node section)
{
    CMenu menu;
    for (const pugi::xml_node group : section.children("PopupMenu")) {
        menu.AppendItemsOf(BuildMenuControls(group));
        menu.AppendMenu(MF_SEPARATOR);
    }
    return menu;
}

// Builds the single menu used outside the trade work-space. Groups of "Trade" become submenus;
// "Query" and "Book" become one submenu each, with their groups run together by BuildSection. The
// fixed commands at the end are not in m_items, since their ids lie with the frame's own commands.
CMenu CTradeMenus::BuildTradeMenu(pugi::xml_node definition)
{
    CMenu menu;
    for (const pugi::xml_node group : definition.child("Trade").children("PopupMenu"))
        menu.AppendPopup(TextOf(group), BuildMenuControls(group));
    // A section that the definition lacks is an empty node, which has no children and is left out.
    for (const pugi::xml_node section : {definition.child("Query"), definition.child("Book")}) {
        if (section.child("PopupMenu"))
            menu.AppendPopup(TextOf(section), BuildSection(section));
    }
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(MF_STRING, TradeCommand::OpenMiniTrade, LoadString(TradeCommand::OpenMiniTrade));
    menu.AppendMenu(MF_STRING, TradeCommand::ToggleOrderBar, Format(LoadString(IDS_SHOW), LoadString(IDS_ORDER_BAR)));
    menu.AppendMenu(MF_STRING, TradeCommand::OpenQuickTrade, LoadString(TradeCommand::OpenQuickTrade));
    return menu;
}

void CTradeMenus::AppendLeaf(CMenu& menu, pugi::xml_node leaf)
{
    const UINT command = FIRST_ITEM + static_cast<UINT>(m_items.size());
    // The range holds 200 items, 9780 to 9979. Further leaves are dropped, because the next number
    // is already WEB_LOGIN.
    if (command > LAST_ITEM)
        return;
    // "12,3" gives 12 and 3, "12" gives 12 and 0, and a leaf without "Url" gives -1 and -1.
    const std::vector<CString> point = Split(leaf.attribute("Url").as_string("-1,-1"), ',');
    // Exactly one entry is added per command, so its index equals the command minus FIRST_ITEM.
    m_items.push_back({{point.empty() ? -1 : ToInt(point[0]), point.size() > 1 ? ToInt(point[1]) : 0},
                       leaf.attribute("Param").value(),
                       leaf.attribute("Footer").as_int(-1),
                       leaf.attribute("Class").value()});
    menu.AppendMenu(MF_STRING, command, TextOf(leaf));
}
