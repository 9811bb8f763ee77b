/*
 * Keeps one XML document with the groups of trade views and answers all questions from it.
 * InitAppData has to come first: it loads the plug-in's text, adapts it to the edition, stamps it,
 * and puts the user's saved copy in its place if that still fits. Groups of markets that are not
 * chosen stay in the document and are only filtered out on reading, so Save keeps them.
 */
#include "ui/trade/layout/VeltAppProp.h"

#include "app/settings/Edition.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/core/Object.h"
#include "ui/trade/layout/LayoutBuilder.h"

namespace {

// This id is missing from the list of markets in LayoutBuilder.cpp, so IsGroupOffered accepts it
// for any market.
constexpr int brokersHomeGroup = 508;

std::set<CString> ViewClassesOf(const CXmlDoc& document)
{
    std::set<CString> classes;
    for (const pugi::xpath_node view : document.GetRoot().select_nodes("GroupDoc/*[@Class]"))
        classes.insert(view.node().attribute("Class").value());
    return classes;
}

// Returns a text with the ids of all groups and the classes of all views. Documents with the same ones get the same
// text.
CString StampOf(const CXmlDoc& document)
{
    CString stamp;
    // The space keeps neighbouring names apart; without it, the ids 50 and 1 would read like 501.
    for (const pugi::xpath_node name : document.GetRoot().select_nodes("GroupDoc/@ID | GroupDoc//@Class"))
        stamp += CString(name.attribute().value()) + ' ';
    return stamp;
}

// True if the user's copy can be used. False: it was made from other groups or views, or contains a view class that no
// longer exists.
bool IsUsable(const CXmlDoc& copy, const CXmlDoc& original)
{
    const std::set<CString> brokers = ViewClassesOf(original);
    // A view class is known if the plug-in's own text names it or the program can create it by
    // name.
    const auto isKnown = [&](cstr name) { return brokers.contains(name) || CRuntimeClass::FromName(name); };
    // "MadeFrom" holds the stamp of the original that the copy came from. The user's changes leave
    // it alone, while new groups or views in the plug-in make it differ, and the copy is then
    // dropped.
    return copy.GetRootNodeName() == original.GetRootNodeName()
           && copy.GetRoot().attribute("MadeFrom").value() == StampOf(original)
           && std::ranges::all_of(ViewClassesOf(copy), isKnown);
}

}  // namespace

BOOL CVeltAppProp::InitAppData(int supportTrade, cstr tsid, const Path& userDataFolder)
{
    const ITSConfig& config = DealMgr()->GetConfigObject(tsid);
    if (!m_document.LoadString(config.resourceXml[ITSConfig::Windows]) || m_document.GetRootNodeName() != "TarnConfig")
        return FALSE;
    // The names must be adapted before the stamp is taken, so that it describes the same classes
    // that a saved copy contains.
    CLayoutBuilder::NameEditionViews(m_document.GetRoot());
    m_document.GetRoot().append_attribute("MadeFrom") = StampOf(m_document).c_str();
    // Taken from the configuration, because `tsid` may be empty for the active service, and the
    // file name below needs the real id.
    m_tsid = config.tsid;
    m_supportTrade = supportTrade;
    // Each edition and service has its own file. Without a folder the path stays empty, which
    // means that no copy is read and Save returns false.
    m_file =
        userDataFolder.empty()
            ? Path()
            : userDataFolder / fmt::format("TarnConfig{}-{}.xml", GetEdition() == Edition::Broker2 ? "2" : "", m_tsid);
    if (CXmlDoc copy; !m_file.empty() && copy.LoadSettingsFile(m_file) && IsUsable(copy, m_document))
        m_document = std::move(copy);
    return TRUE;
}

void CVeltAppProp::SetHomeLayout(cstr groupXml)
{
    CXmlDoc home;
    if (groupXml.empty() || !home.LoadString(groupXml))
        return;
    pugi::xml_node root = m_document.GetRoot();
    // The old group goes first, so that the id stays unique. The new one gets this id whatever its
    // text says, and becomes the first group shown only if it has a "DefaultHome" other than 0.
    root.remove_child(root.find_child_by_attribute("GroupDoc", "ID", std::to_string(brokersHomeGroup).c_str()));
    const auto group = CXmlAttrSet::Create(root.append_copy(home.GetRoot()), CXmlAttrSet::Access::Write);
    group->Set("ID", brokersHomeGroup);
    if (group->Get<int>("DefaultHome") != 0)
        GetRoot()->Set("InitDoc", brokersHomeGroup);
}

bool CVeltAppProp::Save() const
{
    return !m_file.empty() && m_document.SaveSettingsFile(m_file);
}

int CVeltAppProp::GetSupportTrade() const
{
    return m_supportTrade & DealMgr()->GetSupportTrade(m_tsid);
}

std::unique_ptr<IAttrSet> CVeltAppProp::GetRoot() const
{
    return CXmlAttrSet::Create(m_document.GetRoot(), CXmlAttrSet::Access::Write);
}

std::unique_ptr<IAttrSet> CVeltAppProp::FindGroup(int id) const
{
    if (!CLayoutBuilder::IsGroupOffered(id, m_supportTrade))
        return nullptr;
    return CXmlAttrSet::Create(
        m_document.GetRoot().find_child_by_attribute("GroupDoc", "ID", std::to_string(id).c_str()),
        CXmlAttrSet::Access::Write);
}

std::vector<int> CVeltAppProp::GetGroupIds() const
{
    std::vector<int> ids;
    for (const pugi::xml_node group : m_document.GetRoot().children("GroupDoc")) {
        if (const int id = group.attribute("ID").as_int(); CLayoutBuilder::IsGroupOffered(id, m_supportTrade))
            ids.push_back(id);
    }
    return ids;
}

int CVeltAppProp::GetInitDoc() const
{
    const int wanted = m_document.GetRoot().attribute("InitDoc").as_int(brokersHomeGroup);
    const std::vector<int> offered = GetGroupIds();
    // If the wanted group is not offered, the first offered one is taken: with 500 wanted and 501
    // and 507 offered, the result is 501. With no groups offered, the wanted id is returned as it
    // is.
    return offered.empty() || std::ranges::count(offered, wanted) > 0 ? wanted : offered.front();
}

CString CVeltAppProp::GetBarLayoutClass() const
{
    return m_document.GetRoot().attribute("ClassBarLayoutHandler").value();
}
