// Format of the list file: <SymbolLists Version="1" Default="ID"><List ID="" Name=""
// System="0">2330.TW,2317.TW,separator:</List></SymbolLists>
#include "modules/lists/SymbolListMgr.h"

#include "modules/lists/ImportLimits.h"
#include "modules/lists/Title.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/login/TradeBoard.h"
#include "modules/quotes/Directory.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <random>

namespace {

constexpr UINT IDS_ALL_HOLDINGS = 21000;    // 全部庫存
constexpr UINT IDS_OLD_LIST = 46850;        // 舊版自選股%d
constexpr UINT IDS_TOO_MANY_LISTS = 21722;  // 自選股組合最多 %d 個，匯入後會超過，因此沒有匯入。

// Compares IDs without regard to case and returns the first match, or null. The pointer refers
// into `items`, so it must not be used after the container has been changed.
template <class Items>
auto* FindById(Items& items, cstr id)
{
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return EqualsNoCase(item.id, id); });
    return found == items.end() ? nullptr : &*found;
}

// Drops blank parts and keeps duplicates and order. Separators are built anew, which removes
// colons within their text: "A:B:" becomes "AB:".
std::vector<CString> ParseEntries(cstr text)
{
    std::vector<CString> entries;
    for (CString entry : Split(text, ',')) {
        if (!entry.Trim().empty())
            entries.push_back(CSymbolList::IsSeparator(entry) ? CSymbolList::MakeSeparator(entry) : entry);
    }
    return entries;
}

std::vector<CSymbolList> ReadLists(pugi::xml_node root)
{
    std::vector<CSymbolList> lists;
    std::set<CString, LessNoCase> ids;
    for (const pugi::xml_node element : root.children("List")) {
        CSymbolList list = CSymbolList::FromTexts(element.attribute("ID").value(), element.attribute("Name").value(),
                                                  element.child_value());
        list.isSystem = element.attribute("System").as_bool();
        // Lists without an ID are dropped, as are repeated IDs: after "a1", a list "A1" is
        // ignored. FindById could never reach the second one anyway.
        if (!list.id.empty() && ids.insert(list.id).second)
            lists.push_back(std::move(list));
    }
    return lists;
}

CXmlDoc WriteLists(const std::vector<CSymbolList>& lists, cstr defaultId)
{
    CXmlDoc document("SymbolLists");
    pugi::xml_node root = document.GetRoot();
    root.append_attribute("Version") = 1;
    root.append_attribute("Default") = defaultId.c_str();
    for (const CSymbolList& list : lists) {
        pugi::xml_node element = root.append_child("List");
        element.append_attribute("ID") = list.id.c_str();
        element.append_attribute("Name") = list.name.c_str();
        // As an int, the flag is written as "1" or "0", the form shown in the format above, and
        // not as "true" or "false".
        element.append_attribute("System") = int(list.isSystem);
        element.text() = Join(list.entries, ",").c_str();
    }
    return document;
}

// Keeps the order of first appearance: 2330.TW plus "2317.TW,2330.TW" gives 2330.TW, 2317.TW.
void AppendNew(std::vector<CString>& symbols, cstr more)
{
    for (CString& symbol : Split(more, ',', EmptyParts::Skip)) {
        if (std::ranges::count(symbols, symbol) == 0)
            symbols.push_back(std::move(symbol));
    }
}

bool IsPosition(const std::vector<CString>& entries, int position)
{
    return position >= 0 && position < std::ssize(entries);
}

// Adds the lists that the set-up program has written to `file`, such as <WuzelUserList><List Index="0"
// IDs="2330.TW,2317.TW"/></WuzelUserList>. False: there is no such file.
bool AddListsOfOlderProgram(CVELSymbolListMgr& lists, const Path& file)
{
    CXmlDoc document;
    if (!document.LoadFile(file))
        return false;
    int number = 0;
    for (const pugi::xml_node element : document.GetRoot().children("List")) {
        // Counts each element, even one whose list is refused, so the third element gets the ID
        // "OldHVMList3" in any case.
        ++number;
        lists.AddSymbolList(fmt::format("OldHVMList{}", number), Format(LoadString(IDS_OLD_LIST), number),
                            element.attribute("IDs").value());
    }
    return true;
}

}  // namespace

// A list without a name shows its ID instead. The name is cut here, so lists from the settings
// file and from AddSymbolList obey the same limit.
CSymbolList CSymbolList::FromTexts(cstr id, cstr name, cstr entries)
{
    return {id, CutToBig5Length(name.empty() ? id : name, MAX_NAME_LENGTH), ParseEntries(entries)};
}

CString CSymbolList::MakeSeparator(cstr text)
{
    // The colon at the end marks a separator among the symbols. Because SeparatorText removes
    // colons first, a finished separator such as "Tech:" passes through unchanged.
    return SeparatorText(text) + ":";
}

// A comma would split the entry in two when the saved list is read again, so it becomes a space:
// "A,B:" gives "A B".
CString CSymbolList::SeparatorText(cstr entry)
{
    CString text = entry;
    text.Remove(':');
    text.Replace(',', ' ');
    return text;
}

CString CSymbolList::GetDispName() const
{
    return isSystem ? WithSystemMark(name) : name;
}

std::vector<CString> CSymbolList::GetSymbols() const
{
    std::vector<CString> symbols = entries;
    std::erase_if(symbols, IsSeparator);
    return symbols;
}

void CVELSymbolListMgr::Init(const Path& userDataFolder, std::vector<CString> firstSymbols)
{
    m_folder = userDataFolder;
    m_firstSymbols = std::move(firstSymbols);
    // Must be reset before UpdateVELSymbolList, which does nothing while changes are unsaved and
    // would leave the lists of an earlier Init in place. The first symbols must be set by then
    // too.
    m_isUnsaved = false;
    m_groups.clear();
    UpdateVELSymbolList();
    ReLoadDefaultExch();

    // The file of old lists is renamed once its lists are added, or each login would add them again. Its new name also
    // keeps the set-up from writing the file a second time.
    const Path oldLists = m_folder / "OldHVMList.xml";
    // The lists are added first, because this sets m_isUnsaved. If the last save failed, the old
    // file keeps its name and a later Init can read it again.
    if (std::error_code ignored; AddListsOfOlderProgram(*this, oldLists) && !m_isUnsaved)
        std::filesystem::rename(oldLists, m_folder / "Added_OldHVMList.xml", ignored);
}

void CVELSymbolListMgr::UpdateVELSymbolList()
{
    // Reading the file now would replace changes that exist only in memory.
    if (m_isUnsaved)
        return;
    CXmlDoc document;
    // If the user's file does not load, the built-in lists are used. If those fail too, the lists
    // in memory stay as they are. Nothing is saved here.
    const bool isNewUser = !document.LoadSettingsFile(File());
    if (isNewUser && !document.LoadString(LoadRawResource("SymbolList.xml")))
        return;
    m_lists = ReadLists(document.GetRoot());
    m_defaultId = document.GetRoot().attribute("Default").value();
    // Only the first built-in list gets the given symbols, which replace its entries.
    if (isNewUser && !m_lists.empty() && !m_firstSymbols.empty())
        m_lists.front().entries = m_firstSymbols;
}

// Remembers a failed save instead of reporting it. The editing methods therefore return true once
// the change is in memory, and SaveSymbolList tries the file again.
void CVELSymbolListMgr::Store()
{
    m_isUnsaved = !WriteLists(m_lists, m_defaultId).SaveSettingsFile(File());
}

// Edits have already been stored one by one, so this writes only after a failed save. The notice
// about changed lists goes out in either case, even if the second attempt fails.
void CVELSymbolListMgr::SaveSymbolList(Changed changed)
{
    if (m_isUnsaved)
        Store();
    VELSCall("", -1, VelsCall::SymbolListsChanged, changed == Changed::Lists ? LIST_COUNT_CHANGED : "");
}

// The own exchanges are kept, so that each later ReLoadDefaultExch uses them instead of those from
// the login. With `useOwn`, an empty list still counts as the user's choice.
void CVELSymbolListMgr::SetUseUserDefExch(bool useOwn, std::vector<int> own)
{
    m_ownDefaultExchanges = useOwn ? std::optional(std::move(own)) : std::nullopt;
    ReLoadDefaultExch();
}

void CVELSymbolListMgr::ReLoadDefaultExch()
{
    m_table.SetDefaultExchanges(
        m_ownDefaultExchanges.value_or(ParseExchangeList(VELSGetUserInfo(LoginItem::DefaultExchanges))));
}

const std::vector<CSymbolList>& CVELSymbolListMgr::GetLists(ListType type) const
{
    // The function returns a reference, so the empty result needs an object that outlives the
    // call.
    static const std::vector<CSymbolList> none;
    return type == ListType::Holdings                            ? m_holdings
           : type == ListType::User || type == ListType::Default ? m_lists
                                                                 : none;
}

// For ListType::Default the ID is ignored. The result points into the manager's own vector, so
// adding or replacing lists makes it invalid. The check for an empty vector keeps the index -1
// from being used.
const CSymbolList* CVELSymbolListMgr::FindList(cstr id, ListType type) const
{
    if (type == ListType::Default)
        return m_lists.empty() ? nullptr : &m_lists[GetDefaultListIdx()];
    return FindById(GetLists(type), id);
}

int CVELSymbolListMgr::GetDefaultListIdx() const
{
    // The distance from the start of m_lists is the index. This works only for a pointer into that
    // vector, not for one into the holdings.
    if (const CSymbolList* marked = FindList(m_defaultId))
        return static_cast<int>(marked - m_lists.data());
    // If the marked list is gone, the first one takes its place; -1 means that there are no lists.
    return m_lists.empty() ? -1 : 0;
}

// Separators are left out. An unknown list gives the same empty text as a list without symbols.
CString CVELSymbolListMgr::GetSymbolListIDs(cstr id, ListType type) const
{
    const CSymbolList* list = FindList(id, type);
    return list ? Join(list->GetSymbols(), ",") : CString();
}

// Refuses an empty ID or one that is taken, without regard to case. True does not mean that the
// file was written.
bool CVELSymbolListMgr::AddSymbolList(cstr id, cstr name, cstr entries)
{
    if (id.empty() || FindList(id))
        return false;
    m_lists.push_back(CSymbolList::FromTexts(id, name, entries));
    Store();
    return true;
}

// Adds either all lists or none: the work is done on a copy, which replaces m_lists only after
// both limits are passed.
Result<> CVELSymbolListMgr::AddLists(std::vector<CSymbolList> lists)
{
    if (lists.empty())
        return {};
    if (m_lists.size() + lists.size() > MAX_IMPORTED_LISTS)
        return Error{0, Format(LoadString(IDS_TOO_MANY_LISTS), MAX_IMPORTED_LISTS)};
    std::vector<CSymbolList> all = m_lists;
    for (CSymbolList& list : lists) {
        // The search covers `all`, which already holds the lists added in earlier rounds. So two
        // imported lists with the same ID are both kept, the second under a new one.
        if (list.id.empty() || FindById(all, list.id))
            list.id = NewListID();
        all.push_back(std::move(list));
    }
    // Measures the whole document as it would be saved, with the present lists and not just the
    // new ones.
    if (!IsWithinImportLimits(WriteLists(all, m_defaultId).GetRoot()))
        return Error{IDS_TOO_MUCH_IMPORTED, {}};
    m_lists = std::move(all);
    Store();
    return {};
}

// Takes the lists as they are, without checking IDs. If no list has `defaultId`, GetDefaultListIdx
// falls back to the first.
void CVELSymbolListMgr::SetLists(std::vector<CSymbolList> lists, cstr defaultId)
{
    m_defaultId = defaultId;
    m_lists = std::move(lists);
    Store();
}

// `edit` changes the entries in place and returns whether it did. It must check before it changes
// anything, because false skips the save but undoes nothing. Other windows hear of the change only
// through SaveSymbolList.
template <class Edit>
bool CVELSymbolListMgr::EditEntries(cstr id, Edit edit)
{
    CSymbolList* list = FindById(m_lists, id);
    if (!list || !edit(list->entries))
        return false;
    Store();
    return true;
}

// Unlike insertion and replacement, this does not go through ParseEntries, so the caller must pass
// finished entries, with separators already in their final form.
bool CVELSymbolListMgr::SetEntries(cstr id, std::vector<CString> entries)
{
    return EditEntries(id, [&](std::vector<CString>& held) {
        held = std::move(entries);
        return true;
    });
}

bool CVELSymbolListMgr::InsertSymbolList(cstr id, int position, cstr entry)
{
    return EditEntries(id, [&](std::vector<CString>& entries) {
        const std::vector<CString> added = ParseEntries(entry);
        // A position equal to the size appends: with 3 entries, 0 to 3 are valid. The text may
        // hold several entries, which go in together and in order.
        if (added.empty() || (!IsPosition(entries, position) && position != std::ssize(entries)))
            return false;
        entries.insert(entries.begin() + position, added.begin(), added.end());
        return true;
    });
}

bool CVELSymbolListMgr::ReplaceSymbolList(cstr id, int position, cstr entry)
{
    return EditEntries(id, [&](std::vector<CString>& entries) {
        const std::vector<CString> added = ParseEntries(entry);
        // Exactly one entry must remain after parsing, so "2330.TW,2317.TW" and a blank text are
        // both refused.
        if (added.size() != 1 || !IsPosition(entries, position))
            return false;
        entries[position] = added.front();
        return true;
    });
}

bool CVELSymbolListMgr::DeleteSymbolList(cstr id, int position)
{
    return EditEntries(id, [&](std::vector<CString>& entries) {
        if (!IsPosition(entries, position))
            return false;
        entries.erase(entries.begin() + position);
        return true;
    });
}

bool CVELSymbolListMgr::SwapSymbolList(cstr id, int position, int other)
{
    return EditEntries(id, [&](std::vector<CString>& entries) {
        if (!IsPosition(entries, position) || !IsPosition(entries, other))
            return false;
        std::swap(entries[position], entries[other]);
        return true;
    });
}

// Joins 32 + 4 × 16 + 32 = 128 random bits as hex digits in groups of 8-4-4-4-12.
CString CVELSymbolListMgr::NewListID()
{
    std::random_device random;
    return fmt::format("{:08X}-{:04X}-{:04x}-{:04X}-{:04X}{:08X}", random(), LOWORD(random()), LOWORD(random()),
                       LOWORD(random()), LOWORD(random()), random());
}

// Rebuilds all holdings lists from the services that are still logged in, so a logout also removes
// its symbols from the combined list.
void CVELSymbolListMgr::UpdateTSLogin(cstr tsid, bool isLoggedIn)
{
    if (isLoggedIn)
        m_tradeServices.insert(tsid);
    else
        m_tradeServices.erase(tsid);
    LoadTSList();
}

// Makes one list for each account and a combined list that holds each symbol once. The vector is
// refilled, so earlier pointers to holdings lists become invalid.
void CVELSymbolListMgr::LoadTSList()
{
    m_holdings.clear();
    CSymbolList all{ALL_HOLDINGS_LIST_ID, LoadString(IDS_ALL_HOLDINGS)};
    for (cstr tsid : m_tradeServices) {
        for (const VELS_ACCOUNTINFO& account : VELSGetTSAccounts(tsid)) {
            m_holdings.push_back({HoldingsListID(account.kind, account.accountId),
                                  account.text.empty() ? account.accountId : account.text,
                                  ParseEntries(account.holdings)});
            AppendNew(all.entries, account.holdings);
        }
    }
    // The combined list goes to the front, and exists only if there is at least one account.
    if (!m_holdings.empty())
        m_holdings.insert(m_holdings.begin(), std::move(all));
}

// The kind in front keeps equal account numbers apart: account "555" gives "1555" for kind 1 and
// "2555" for kind 2.
CString CVELSymbolListMgr::HoldingsListID(int accountKind, cstr accountId)
{
    return std::to_string(accountKind) + accountId;
}

// An empty `accountId` joins all accounts of this kind. The accounts are asked for directly, so
// the result does not depend on m_holdings.
CString CVELSymbolListMgr::GetTSSymbolLists(cstr tsid, int accountKind, cstr accountId)
{
    std::vector<CString> symbols;
    for (const VELS_ACCOUNTINFO& account : VELSGetTSAccounts(tsid)) {
        if (account.kind == accountKind && (accountId.empty() || account.accountId == accountId))
            AppendNew(symbols, account.holdings);
    }
    return Join(symbols, ",");
}

const std::vector<SymbolGroup>& CVELSymbolListMgr::GetGroups(int groupClass) const
{
    std::vector<SymbolGroup>& categories = m_groups[groupClass];
    // Groups are fetched on first use and kept until Init clears them. An empty answer is not
    // remembered, so the next call asks again.
    if (categories.empty())
        categories = NyDGetGroups(groupClass);
    return categories;
}

// The ID is a path: "A,B" finds A among the groups of the class and then B within A. The result
// points into the groups that GetGroups keeps.
const SymbolGroup* CVELSymbolListMgr::FindGroup(int groupClass, cstr id) const
{
    const SymbolGroup* group = nullptr;
    for (cstr step : Split(id, ',')) {
        group = FindById(group ? group->groups : GetGroups(groupClass), Trimmed(step));
        // Without this break, the next step would start again at the top level, because null also
        // stands for the start of the path.
        if (!group)
            break;
    }
    return group;
}

std::optional<CString> CVELSymbolListMgr::GetGroupName(int groupClass, cstr id) const
{
    const SymbolGroup* group = FindGroup(groupClass, id);
    return group ? std::optional(group->name) : std::nullopt;
}

// Changes the ID only if it has the old suffix, the table no longer knows it, and the same code
// exists under the new suffix. "1234.TW" thus stays as it is while it can still be found.
CString CVELSymbolListMgr::ReplaceSymbolListExchID(cstr id, cstr oldSuffix, cstr newSuffix) const
{
    const auto [code, suffix] = CSymbolTableMgr::GetSymbolAndExchID(id);
    if (!EqualsNoCase(suffix, oldSuffix) || m_table.LookUpSymbol(id))
        return id;
    const SharedAttr moved = m_table.LookUpSymbol(code, newSuffix);
    return moved ? moved->id : id;
}
