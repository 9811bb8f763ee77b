/*
 * Keeps one map from page numbers to addresses and titles, in which menu and user numbers are told
 * apart only by their range. Load and Save exchange the user's range with an XML file, while the
 * menu entries are set and cleared separately. Lookups try this map first and the fallbacks after
 * it. Companion pages are stored under a shortened address, and the same shortening is applied
 * when they are looked up.
 */
#include "pages/config/PageNoTable.h"

#include "app/UrlMacros.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

bool CPageNoTable::IsReserved(int number)
{
    return number == 891 || number == 893 || number == 895 || number == 981 || number == 983 || number == 985;
}

CString CPageNoTable::GetPageTitle(cstr path)
{
    // Cuts at the first dot of the name, so a path ending in "\a.b.page" gives "a". A path without
    // a separator is returned whole, extension included.
    const size_t separator = path.find_last_of("\\/");
    if (separator == CString::npos)
        return path;
    const CString name = path.substr(separator + 1);
    return name.substr(0, name.find('.'));
}

bool CPageNoTable::Load(const Path& folder)
{
    // Save writes to this path later, so it is set even when the file cannot be read. The erase
    // starts at 500 and leaves the menu entries alone.
    m_file = folder / "PageNo.xml";
    m_entries.erase(m_entries.lower_bound(FIRST_USER_NUMBER), m_entries.end());
    CXmlDoc document;
    if (!document.LoadSettingsFile(m_file))
        return false;
    // A missing ID reads as -1, which SetUserEntry ignores. An empty URL leaves the number free.
    for (const pugi::xml_node page : document.GetRoot().children("Page"))
        SetUserEntry(page.attribute("ID").as_int(-1), page.attribute("URL").value());
    return true;
}

// Saves the user's page numbers. Addresses get macros for folders, so that they still hold after the data folder was
// moved.
bool CPageNoTable::Save() const
{
    CXmlDoc document("Configuration");
    // Writes all 500 user numbers, the free ones with an empty URL.
    for (int number = FIRST_USER_NUMBER; number <= LAST_NUMBER; ++number) {
        pugi::xml_node page = document.GetRoot().append_child("Page");
        page.append_attribute("ID") = number;
        page.append_attribute("URL") = HasUserEntry(number) ? MacroizeUrl(m_entries.at(number).url).c_str() : "";
    }
    return document.SaveSettingsFile(m_file);
}

std::optional<CPageNoTable::Entry> CPageNoTable::GetEntry(int number) const
{
    for (const auto* layer : {&m_entries, &m_fallbacks}) {
        if (const auto found = layer->find(number); found != layer->end())
            return found->second;
    }
    return std::nullopt;
}

int CPageNoTable::FindFreeNumber() const
{
    for (int number = FIRST_USER_NUMBER; number <= LAST_NUMBER; ++number) {
        if (!HasUserEntry(number) && !IsReserved(number))
            return number;
    }
    return -1;
}

void CPageNoTable::SetUserEntry(int number, cstr url)
{
    if (!IsUserNumber(number))
        return;
    if (url.empty())
        m_entries.erase(number);
    else
        m_entries[number] = {url, GetPageTitle(url)};
}

void CPageNoTable::SetMenuEntry(int number, Entry entry)
{
    // An empty address is ignored here, whereas SetUserEntry takes it as a removal.
    if (IsMenuNumber(number) && !entry.url.empty())
        m_entries[number] = std::move(entry);
}

void CPageNoTable::SetFallbackEntry(int number, Entry entry)
{
    if ((IsMenuNumber(number) || IsUserNumber(number)) && !entry.url.empty())
        m_fallbacks[number] = std::move(entry);
}

void CPageNoTable::ClearMenuEntries()
{
    m_entries.erase(m_entries.begin(), m_entries.lower_bound(FIRST_USER_NUMBER));
    m_companionPages.clear();
}

CString CPageNoTable::LookupCompanionPage(cstr url) const
{
    const auto found = m_companionPages.find(CompanionKeyOf(url));
    return found == m_companionPages.end() ? CString() : found->second;
}

// Returns the address without its symbol. Under this text the companion program's page is stored.
CString CPageNoTable::CompanionKeyOf(cstr url)
{
    const CString scheme = ToLower(url.Left(6));
    CString key = url;
    if (scheme == "page:/") {
        key = GetSubstringBefore(url, ";");
        key.erase(key.find_last_not_of('?') + 1);
    } else if (scheme == "http:/") {
        key = url.substr(url.find('?') + 1);
        key.Replace(";KeloHELP", "");
        key.Replace("&b=[PELM.MENUSYMBOL]", "");
        if (const std::size_t symbol = key.find("&b="); symbol != CString::npos) {
            // The search starts behind the "&" of the parameter itself, which would match
            // otherwise: "a=1&b=2330&c=3" becomes "a=1&c=3".
            if (const std::size_t next = key.find('&', symbol + 1); next != CString::npos)
                key.erase(symbol, next - symbol);
        }
    }
    return key;
}

CPageNoTable& GetPageNoTable()
{
    static CPageNoTable table;
    return table;
}
