#include "ui/trade/layout/LayoutBuilder.h"

#include "app/settings/Edition.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/XmlDoc.h"

namespace {

using namespace SupportTrade;

// The markets that a group of trade views is for. Groups that are not in this list are always offered.
const std::map<int, int> marketsOfGroups = {
    {500, Securities},         // trading views
    {501, Futures | Options},  // trading views
    {502, Options},            // strategy views
    {503, Securities},         // subscription views
    {504, Securities},         // after-hours views
    {505, Securities},         // odd-lot views
    {506, Securities},         // account views
    {507, Futures | Options},  // account views
    {509, SubBrokerage},       // trading views
    {510, SubBrokerage},       // account views
    {511, Emerging},           // trading views
};

const std::map<std::string_view, const char*> secondEditionViews = {
    {"CViewTradeM", "CViewHVMTradeM"},
    {"CViewTradeMFutOpt", "CViewHVMTradeMFutOpt"},
    {"CViewTradeMHK", "CViewHVMHKTradeM"},
    {"CViewTradeMEmerge", "CViewHVMTradeMEmerge"},
};

pugi::xml_node Load(CXmlDoc& document, cstr tsid, ITSConfig::ResourceXml text)
{
    return document.LoadString(DealMgr()->GetConfigObject(tsid).resourceXml[text]) ? document.GetRoot()
                                                                                   : pugi::xml_node();
}

CString AsConfiguration(cstr tsid, ITSConfig::ResourceXml text)
{
    CXmlDoc document;
    pugi::xml_node root = Load(document, tsid, text);
    CLayoutBuilder::NameEditionViews(root);
    return root.set_name("TarnConfig") ? XmlTextOf(root) : CString();
}

// Removes the items for groups that are not offered, and menus that are empty then.
void DropWhatIsNotOffered(pugi::xml_node menu, int supportTrade)
{
    for (const pugi::xml_node item : std::vector(menu.begin(), menu.end())) {
        const bool wasMenu = item.first_child();
        DropWhatIsNotOffered(item, supportTrade);
        const int groupId = ToInt(item.attribute("Url").value());
        if (wasMenu ? !item.first_child() : !CLayoutBuilder::IsGroupOffered(groupId, supportTrade))
            menu.remove_child(item);
    }
}

}  // namespace

CString CLayoutBuilder::GetTradeViewSetXML(cstr tsid)
{
    return AsConfiguration(tsid, ITSConfig::ViewSets);
}

CString CLayoutBuilder::GetTradeBookXML(cstr tsid)
{
    return AsConfiguration(tsid, ITSConfig::TradeBook);
}

CString CLayoutBuilder::GetMenuXML(int supportTrade, cstr tsid, MenuForm form)
{
    CXmlDoc document;
    const pugi::xml_node menu =
        Load(document, tsid, ITSConfig::Windows).child(form == MenuForm::CommandBar ? "TradeMenu2007" : "TradeMenu");
    DropWhatIsNotOffered(menu, supportTrade);
    return menu ? XmlTextOf(menu) : CString();
}

void CLayoutBuilder::NameEditionViews(pugi::xml_node root)
{
    if (GetEdition() != Edition::Broker2)
        return;
    for (const pugi::xpath_node name : root.select_nodes(".//@Class")) {
        if (const auto found = secondEditionViews.find(name.attribute().value()); found != secondEditionViews.end())
            name.attribute().set_value(found->second);
    }
    for (const pugi::xpath_node group : root.select_nodes("GroupDoc[@SecondEditionViewCount]"))
        group.node().attribute("ViewCount") = group.node().attribute("SecondEditionViewCount").value();
    root.remove_child("TradeBar");  // the views of this edition have order bars of their own
}

bool CLayoutBuilder::IsGroupOffered(int groupId, int supportTrade)
{
    const auto found = marketsOfGroups.find(groupId);
    return found == marketsOfGroups.end() || (found->second & supportTrade);
}
