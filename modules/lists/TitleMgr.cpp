// Format of the file: <TitleLists Version="1"><Title ID="" Name="" System="0" CycleTime="10"
// Value="1,2,48,78/79"/></TitleLists>
#include "modules/lists/TitleMgr.h"

#include "modules/lists/ImportLimits.h"
#include "modules/login/Login.h"
#include "modules/quotes/QuoteTypes.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT FIELD_NAME_STRINGS = 22000;  // add a field's number to get the string ID of its name

std::vector<CVELTitle> ReadTitles(const CXmlDoc& document)
{
    std::vector<CVELTitle> titles;
    for (const pugi::xml_node element : document.GetRoot().children("Title")) {
        // pugixml gives an empty text, 0 or false for a missing attribute. Without a CycleTime the
        // column set therefore gets DEFAULT_CYCLE_SECS.
        CVELTitle title(element.attribute("ID").value(), element.attribute("Name").value(),
                        element.attribute("CycleTime").as_int(), element.attribute("Value").value(),
                        element.attribute("System").as_bool());
        // Elements without an ID or without a usable column are skipped, since sets are found by
        // ID and a set without columns shows nothing.
        if (!title.GetID().empty() && title.GetCount() > 0)
            titles.push_back(std::move(title));
    }
    return titles;
}

CXmlDoc WriteTitles(const std::vector<CVELTitle>& titles)
{
    CXmlDoc document("TitleLists");
    document.GetRoot().append_attribute("Version") = 1;
    for (const CVELTitle& title : titles) {
        pugi::xml_node element = document.GetRoot().append_child("Title");
        element.append_attribute("ID") = title.GetID().c_str();
        // Writes the plain name. The display name would put the system mark into the file, and it
        // would be added once more after reading.
        element.append_attribute("Name") = title.GetName().c_str();
        element.append_attribute("System") = int(title.IsSystem());
        element.append_attribute("CycleTime") = title.GetCycleTime();
        element.append_attribute("Value") = title.GetFieldList().c_str();
    }
    return document;
}

std::vector<CVELTitle> SystemTitles()
{
    CXmlDoc document;
    return document.LoadString(LoadRawResource("TitleList.xml")) ? ReadTitles(document) : std::vector<CVELTitle>();
}

}  // namespace

void CVELTitleMgr::Init(const Path& userDataFolder)
{
    m_folder = userDataFolder;
    // Must be cleared before Update, which otherwise returns early and keeps the column sets of
    // the previous folder.
    m_isUnsaved = false;
    Update();
}

void CVELTitleMgr::Update()
{
    if (m_isUnsaved)
        return;
    CXmlDoc document;
    // If the file cannot be loaded, the list starts empty and is filled with the program's sets
    // below. They reach the file with the next Store.
    m_titles = document.LoadSettingsFile(File()) ? ReadTitles(document) : std::vector<CVELTitle>();
    AddMissingSystemTitles();
}

void CVELTitleMgr::AddMissingSystemTitles()
{
    for (CVELTitle& title : SystemTitles()) {
        // Compares IDs only, so a system set that the user has changed keeps his version. One that
        // is absent comes back at the end of the list.
        if (!GetTitle(title.GetID()))
            m_titles.push_back(std::move(title));
    }
}

void CVELTitleMgr::Store()
{
    // A failed save is not reported to the caller. The edit stays in memory, and Update reads
    // nothing until a later Store succeeds or Init runs again.
    m_isUnsaved = !WriteTitles(m_titles).SaveSettingsFile(File());
}

const CVELTitle* CVELTitleMgr::GetTitle(int index) const
{
    return index >= 0 && index < GetCount() ? &m_titles[index] : nullptr;
}

const CVELTitle* CVELTitleMgr::GetTitle(cstr id) const
{
    const auto found = std::ranges::find(m_titles, id, &CVELTitle::GetID);
    return found == m_titles.end() ? nullptr : &*found;
}

Result<> CVELTitleMgr::AddTitles(std::vector<CVELTitle> titles)
{
    if (titles.empty())
        return {};
    // The present sets go in front, so the limits apply to the total and imported sets come last.
    // `m_titles` is not touched until the check has passed, which leaves it whole on failure.
    titles.insert(titles.begin(), m_titles.begin(), m_titles.end());
    if (!IsWithinImportLimits(WriteTitles(titles).GetRoot()))
        return Error{IDS_TOO_MUCH_IMPORTED, {}};
    m_titles = std::move(titles);
    Store();
    return {};
}

void CVELTitleMgr::SetTitle(const CVELTitle& title)
{
    if (const auto found = std::ranges::find(m_titles, title.GetID(), &CVELTitle::GetID); found != m_titles.end())
        *found = title;
    else
        m_titles.push_back(title);
    Store();
}

void CVELTitleMgr::SetTitleList(std::vector<CVELTitle> titles)
{
    m_titles = std::move(titles);
    // Comes before Store, so that system sets absent from `titles` are in the file as well.
    AddMissingSystemTitles();
    Store();
}

void CVELTitleMgr::AnnounceChange()
{
    VELSCall("", -1, VelsCall::ColumnSetsChanged, "");
}

int CVELTitleMgr::GetFieldCount()
{
    // The highest field number serves as the count, so numbers without a name are included.
    return Field::OddState;
}

CString CVELTitleMgr::GetFieldName(int field)
{
    constexpr int lastPlain = 229, firstOdd = 847;  // fields in between have no name: their string IDs are other texts
    // Field 48 loads string 22048. Field 500 lies in the gap and gives an empty text without
    // loading anything.
    const bool canHaveName = (field >= 1 && field <= lastPlain) || (field >= firstOdd && field <= GetFieldCount());
    return canHaveName ? LoadString(FIELD_NAME_STRINGS + field) : CString();
}

std::vector<int> CVELTitleMgr::GetNamedFields()
{
    std::vector<int> fields;
    for (int field = 1; field <= GetFieldCount(); ++field) {
        // An empty name is the sign that a column cannot show the field. The result is in
        // ascending order.
        if (!GetFieldName(field).empty())
            fields.push_back(field);
    }
    return fields;
}
