// CStockMgr: finds symbols and lists, and replaces invalid IDs by defaults.
#include "market/StockMgr.h"

#include "market/GroupList.h"
#include "modules/log/Log.h"

namespace {

// Returned by GetValidSymbolID if none of the lists it tries holds a known symbol.
constexpr const char* LAST_RESORT_SYMBOL = "TSE.TW";

// Picks the class that can read this type of list. Types outside the range from Default to
// Group105 give null, so the check depends on the order of the ListType values.
std::unique_ptr<CStockList> MakeList(ListType type, CVELSymbolListMgr& lists)
{
    if (type < ListType::Default || type > ListType::Group105)
        return nullptr;
    if (type == ListType::Special)
        return std::make_unique<CSpecialList>(lists);
    if (GroupClassOf(type) != 0)
        return std::make_unique<CGroupList>(lists);
    return std::make_unique<CStockList>(lists);
}

}  // namespace

bool CStockMgr::LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const
{
    return Table().LookUpSymbolGetString(field, symbol, exchange, out);
}

bool CStockMgr::LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const
{
    return Table().LookUpSymbolGetInt(field, symbol, exchange, out);
}

CString CStockMgr::HandleDefaultExchangeSymbol(cstr id) const
{
    return Table().HandleDefaultExchangeSymbol(id);
}

// A symbol that the table does not find counts as not authorized.
bool CStockMgr::IsSymbolExchAuthorized(cstr symbol) const
{
    const SharedAttr attr = Table().LookUpSymbol(symbol);
    return attr && m_rights.IsExchAuthorized(attr->exchange);
}

std::unique_ptr<CStockKey> CStockMgr::CreateStockKey(cstr symbol) const
{
    auto key = std::make_unique<CStockKey>();
    // Setup decides first: if it fails, for example for a symbol it cannot use, the new record is
    // destroyed and the caller gets null.
    return key->Setup(Table().LookUpSymbol(symbol)) ? std::move(key) : nullptr;
}

// Tries the caller's list, then the default list, then the first sector group with symbols, and
// returns the first known symbol.
CString CStockMgr::GetValidSymbolID(CListID* list)
{
    std::vector<CListID> attempts;
    if (list)
        attempts.push_back(*list);
    if (CListID id; GetDefaultListID(id))
        attempts.push_back(id);
    if (CListID id; GetDefaultGroupListID(id))
        attempts.push_back(id);

    for (CListID& id : attempts) {
        const std::unique_ptr<CStockList> symbols = CreateStockList(id);
        // Writes back the first list that could be created, even if it holds no known symbol.
        // Setting `list` to null keeps later attempts from overwriting it, so the symbol may come
        // from a later list than the one reported.
        if (symbols && list)
            *std::exchange(list, nullptr) = id;
        for (int position = 0; symbols && position < symbols->GetCount(); ++position) {
            if (symbols->GetStockAttr(position).IsKnown())
                return symbols->GetSymbolID(position);
        }
    }
    return LAST_RESORT_SYMBOL;
}

// May change `id`, so the caller must go by its value after the call. Missing holdings are
// replaced by the first holdings list, or give null if there is none. With another value of
// `missing`, Setup succeeds with an empty list that can be filled once the holdings arrive.
std::unique_ptr<CStockList> CStockMgr::CreateStockList(CListID& id, MissingHoldings missing)
{
    const bool isMissingHoldings =
        id.GetType() == ListType::Holdings && !m_lists.FindList(id.GetID(), ListType::Holdings);
    if (isMissingHoldings && missing == MissingHoldings::TakeFirst) {
        if (m_lists.GetLists(ListType::Holdings).empty())
            return nullptr;
        GetValidListID(id);
    }

    std::unique_ptr<CStockList> list = MakeList(id.GetType(), m_lists);
    // Setup fails if the ID names no list. The first sector group with symbols then takes its
    // place, in a new CGroupList because the type has changed. Without such a group the result is
    // null.
    if (list && !list->Setup(id)) {
        MainLog().Info("CStockList::Setup GetDefaultGroupListID, Type={}, ID={}", static_cast<int>(id.GetType()),
                       id.GetID());
        list = std::make_unique<CGroupList>(m_lists);
        if (!GetDefaultGroupListID(id) || !list->Setup(id))
            return nullptr;
    }
    if (list && id.GetType() != ListType::AllSymbols)
        id.SetNameAndList(m_lists);
    return list;
}

std::unique_ptr<CStockList> CStockMgr::CreateListByNumber(int number)
{
    // For 1 the ID is "ID_1". If the user has no such list, CreateStockList puts a group in its
    // place, which shows only in the returned list's GetListID.
    CListID id(ListType::User, fmt::format("ID_{}", number));
    return CreateStockList(id);
}

// Checks the ID and replaces it where a substitute exists. Holdings return true even if there are
// none, with `id` unchanged, as they may arrive later. Types without a case return false whether
// or not the list exists.
bool CStockMgr::GetValidListID(CListID& id) const
{
    const bool exists = m_lists.FindList(id.GetID(), id.GetType()) != nullptr;
    switch (id.GetType()) {
    case ListType::Symbols: return true;
    case ListType::Holdings:
        if (const std::vector<CSymbolList>& holdings = m_lists.GetLists(ListType::Holdings);
            !exists && !holdings.empty())
            id.SetData(ListType::Holdings, holdings.front().id);
        return true;
    case ListType::Default:
    case ListType::User: return exists || GetDefaultListID(id) || GetDefaultGroupListID(id);
    default: return false;
    }
}

bool CStockMgr::GetDefaultListID(CListID& id) const
{
    const CSymbolList* list = m_lists.FindList("", ListType::Default);
    // The type becomes User and the ID that of the list found, so later look-ups name this list
    // directly. Without a default list `id` stays as it was.
    if (list)
        id.SetData(ListType::User, list->id);
    return list != nullptr;
}

bool CStockMgr::GetDefaultGroupListID(CListID& id) const
{
    for (const SymbolGroup& category : m_lists.GetGroups(GroupClass::Sectors)) {
        for (const SymbolGroup& group : category.groups) {
            if (!group.symbols.empty()) {
                // Joins both IDs with a comma, the form that CStockList::IsMyGroup splits again.
                // Groups without symbols are passed over.
                id.SetData(ListType::Group, category.id + "," + group.id);
                return true;
            }
        }
    }
    return false;
}

bool CStockMgr::AddSymbolList(const CListID& list)
{
    return list.GetType() == ListType::User
           && m_lists.AddSymbolList(list.GetID(), list.GetName(), list.GetSymbolList());
}

std::unique_ptr<CVELTitle> CStockMgr::CreateTitleList(cstr id) const
{
    // An unknown ID leads to the default set. The caller gets a copy of its own, so m_titles keeps
    // ownership of the original; null means that there is no default either.
    const CVELTitle* title = IsValidTitleID(id) ? m_titles.GetTitle(id) : m_titles.GetDefault();
    return title ? std::make_unique<CVELTitle>(*title) : nullptr;
}

bool CStockMgr::IsValidTitleID(cstr id) const
{
    return m_titles.GetTitle(id) != nullptr;
}

CString CStockMgr::GetDefaultTitleID() const
{
    return CVELTitleMgr::DEFAULT_TITLE_ID;
}
