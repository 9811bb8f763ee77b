/*
 * Turns the definition of a symbol list into rows that a pane can show, and keeps quotes and edits
 * in step with them. Load reads the definition through ReadSource, drops the separators, looks up
 * each symbol's attributes and rebuilds m_positions, which leads from a symbol handle to its rows.
 * RequestQuotes and LoadQuotes then work on rows with known attributes, and OnDataNotify maps
 * events back to rows. The editing functions translate a row into its index in the definition,
 * change the shared list in m_lists and load again. Setup has to run first, because the other
 * functions work on what it loaded.
 */
#include "market/StockList.h"

#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "modules/quotes/Quotes.h"
#include "platform/resources/Resources.h"

#include <numeric>

namespace {

constexpr UINT IDS_ALL_SYMBOLS = 46003;  // 全部商品

template <class Symbols, class TextOf>
std::vector<CString> TextsOf(const Symbols& symbols, TextOf textOf)
{
    std::vector<CString> texts;
    for (const auto& symbol : symbols)
        texts.push_back(std::invoke(textOf, symbol));
    return texts;
}

}  // namespace

CStockList::CStockList(CVELSymbolListMgr& lists)
    : m_lists(lists)
{
}

CStockList::~CStockList()
{
    // The subscription number is 0 while there is none, so only a list that has subscribed gives
    // one back.
    if (m_subscription)
        NyDRemoveQuote(m_subscription);
}

bool CStockList::Setup(const CListID& id)
{
    m_id = id;
    return Load();
}

// Asks the list manager first, whatever the type, and builds a definition itself only if no list
// is found there. The ID is taken from the found list, since m_id may name it differently: the
// default list is also found by an empty ID. The editing functions therefore use m_source.id and
// not m_id.
std::optional<CStockList::Source> CStockList::ReadSource() const
{
    if (const CSymbolList* list = m_lists.FindList(m_id.GetID(), m_id.GetType()))
        return Source{list->id, list->name, list->entries};
    switch (m_id.GetType()) {
    case ListType::AllSymbols:
        return Source{"", LoadString(IDS_ALL_SYMBOLS), TextsOf(NyDGetAllBaseAttrs(), &BaseAttr::id)};
    case ListType::Symbols: return Source{"", "", TextsOf(NyDGetSymbolInfos(m_id.GetID()), &SymbolInfo::id)};
    // the list stays empty until the trade service has sent the user's holdings
    case ListType::Holdings: return Source();
    default: return std::nullopt;
    }
}

// Compares ID, name and entries with a fresh reading. If the list no longer exists, ReadSource
// gives nullopt, which equals no Source, so the result is false.
bool CStockList::IsCurrent() const
{
    return ReadSource() == m_source;
}

// Rebuilds the rows from the definition and moves the existing records over to them. Records whose
// symbol has left the list are destroyed on return, so pointers from GetStockKey to them end here.
// The quote subscription is not touched: after a change of symbols it covers the old ones until
// RequestQuotes is called.
bool CStockList::Load()
{
    const std::optional<Source> source = ReadSource();
    m_source = source.value_or(Source());

    // A multimap, since a list may hold the same symbol twice and each row owns a record. Each
    // extract below takes out one record, so two rows never share one.
    std::unordered_multimap<CString, std::unique_ptr<CStockKey>> keys;
    for (Item& item : std::exchange(m_items, {})) {
        if (item.symbol)
            keys.emplace(item.id, std::move(item.symbol));
    }
    // Counts entries and not rows, because Item::entry must also count separators. With the
    // entries A, separator, B, the row of B is position 1 with entry 2.
    for (int entry = 0; entry < std::ssize(m_source.entries); ++entry) {
        cstr text = m_source.entries[entry];
        if (CSymbolList::IsSeparator(text))
            continue;
        SharedAttr attr = m_lists.GetSymbolTableMgr().LookUpSymbol(text);
        // A symbol that the look-up does not find keeps its text from the list as its ID. It still
        // gets a row, so positions match what the user sees.
        const CString id = attr ? attr->id : text;
        auto kept = keys.extract(id);
        m_items.push_back({id, entry, std::move(attr), kept ? std::move(kept.mapped()) : nullptr});
    }
    BuildSymbolTable();
    return source.has_value();
}

// Must run after each change of rows or attributes, as m_positions would otherwise hold outdated
// handles. Rows are visited in ascending order, so the first number of each vector is the symbol's
// first position. Symbols without attributes are left out.
void CStockList::BuildSymbolTable()
{
    m_positions.clear();
    for (int position = 0; position < GetCount(); ++position) {
        if (const SharedAttr& attr = m_items[position].attr)
            m_positions[attr->handle].push_back(position);
    }
}

const CStockList::Item* CStockList::ItemAt(int position) const
{
    return position >= 0 && position < GetCount() ? &m_items[position] : nullptr;
}

cstr CStockList::GetSymbolID(int position) const
{
    // Static, so that the empty result does not refer to a string that ends with the call.
    static const CString none;
    return ItemAt(position) ? m_items[position].id : none;
}

CString CStockList::GetSymbolCode(int position) const
{
    return CSymbolTableMgr::GetSymbolAndExchID(GetSymbolID(position)).code;
}

CString CStockList::GetSymbolListIDs() const
{
    return Join(TextsOf(m_items, &Item::id), ",");
}

// Searches the rows in order and ignores case.
int CStockList::FindSymbol(cstr id) const
{
    const auto found = std::ranges::find_if(m_items, [&](const Item& item) { return EqualsNoCase(item.id, id); });
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

std::vector<CStockList::Separator> CStockList::GetSeparators() const
{
    std::vector<Separator> separators;
    for (int entry = 0; entry < std::ssize(m_source.entries); ++entry) {
        // The index counts separators too: with A, separator, B the result is 1, which is not a
        // row position.
        if (CSymbolList::IsSeparator(m_source.entries[entry]))
            separators.push_back({entry, CSymbolList::SeparatorText(m_source.entries[entry])});
    }
    return separators;
}

CStockAttr CStockList::GetStockAttr(int position) const
{
    return CStockAttr(ItemAt(position) ? m_items[position].attr : nullptr);
}

CStockKey* CStockList::GetStockKey(int position) const
{
    return ItemAt(position) ? m_items[position].symbol.get() : nullptr;
}

std::vector<CString> CStockList::GetExtendAttrs(int field, const CUIntArray& positions) const
{
    // Gives one text for each requested position, in the same order. A position outside the list
    // yields empty attributes, so the results still line up with the request.
    return TextsOf(positions, [&](int position) {
        const CStockAttr symbol = GetStockAttr(position);
        return symbol.FormatField(field, symbol.GetDoubleFieldValue(field));
    });
}

// PositionsOf returns the positions in `subset`, or all positions if `subset` is null. Symbols that the market does not
// know are left out.
std::vector<int> CStockList::PositionsOf(const CUIntArray* subset) const
{
    std::vector<int> positions(m_items.size());
    if (subset)
        positions.assign(subset->begin(), subset->end());
    else
        std::iota(positions.begin(), positions.end(), 0);
    // After this step every position is a valid row with attributes, so callers index m_items
    // without a check. Order and duplicates of the subset stay.
    std::erase_if(positions, [&](int position) { return !ItemAt(position) || !m_items[position].attr; });
    return positions;
}

bool CStockList::RequestQuotes(const CUIntArray* subset)
{
    const CString symbols = Join(TextsOf(PositionsOf(subset), [&](int position) { return m_items[position].id; }), ",");
    // Also true if the subset holds only unknown symbols. The former subscription ends then, and
    // its number is set to 0 so that the destructor does not remove it a second time.
    if (symbols.empty()) {
        if (m_subscription)
            NyDRemoveQuote(std::exchange(m_subscription, 0));
        return false;
    }
    if (m_subscription)
        return NyDUpdateQuote(m_subscription, symbols);
    m_subscription = NyDAddQuote(symbols);
    return m_subscription != 0;
}

// Reads the quotes of the symbols in `subset`. Also reads quotes again that were read before: they may be old if the
// symbol was not subscribed for a while.
void CStockList::LoadQuotes(const CUIntArray* subset)
{
    for (const int position : PositionsOf(subset)) {
        Item& item = m_items[position];
        // Records are made on the first read, not in Load, so rows that were never read cost none.
        if (!item.symbol) {
            item.symbol = std::make_unique<CStockKey>();
            item.symbol->Setup(item.attr);
        }
        item.symbol->LoadQuote();
    }
}

void CStockList::UpdateData() const
{
    NyDUpdateData(GetSymbolListIDs());
}

void CStockList::ClearBuffer() const
{
    for (const Item& item : m_items) {
        if (item.attr)
            NyDClearBuffer(item.attr->handle);
    }
}

int CStockList::OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows)
{
    if (!notice)
        return 0;
    switch (event) {
    case NyDEvent::Sunrise:
    case NyDEvent::SymbolChange:
    case NyDEvent::SymbolTick:
    case NyDEvent::SymbolTickListChange: return OnSymbolEvent(*notice, rows);
    case NyDEvent::ExchChange:
    case NyDEvent::ExchSymbolChange: return OnAttributesChanged(event, *notice, rows);
    case NyDEvent::GroupTypeChange:
        return m_id.IsGroup() && notice->As<GroupDetail>().groupClass == GroupClassOf(m_id.GetType());
    case NyDEvent::GroupChange: return IsMyGroup(notice->As<GroupDetail>());
    case NyDEvent::KeloTradeInfoChange:
    case NyDEvent::KeloExtendDataChange:
        return std::ranges::any_of(m_items, [&](const Item& item) {
            return item.attr && item.attr->exchange == notice->As<ExchangeDetail>().exchange;
        });
    case NyDEvent::ExtendDataChange: return 1;
    default: return 0;
    }
}

int CStockList::OnSymbolEvent(const NyDNotify& notice, CUIntArray* rows) const
{
    // A notice may carry no handle; the symbol's text is then used to find it.
    const auto found = m_positions.find(notice.handle ? notice.handle : NyDGetSymbol(notice.symbol));
    if (found == m_positions.end())
        return 0;
    if (rows)
        rows->insert(rows->end(), found->second.begin(), found->second.end());
    // The low word is 1, so the result is not 0 even for position 0. Position 3 gives 3 * 65536 +
    // 1 = 196609.
    return static_cast<int>(MAKELONG(1, found->second.front()));
}

// Gives the symbols of the changed exchange their new attributes. Keeps the CStockKey objects, since charts may hold
// pointers to them.
int CStockList::OnAttributesChanged(int event, const NyDNotify& notice, CUIntArray* rows)
{
    const ExchangeDetail& changed = notice.As<ExchangeDetail>();
    bool isConcerned = false;
    for (int position = 0; position < GetCount(); ++position) {
        Item& item = m_items[position];
        if (event == NyDEvent::ExchSymbolChange && std::ranges::count(changed.symbols, item.id) == 0)
            continue;
        // Attributes are renewed before the exchange is compared, so a symbol that has just become
        // known counts as well. If the market returns none, the old ones stay.
        if (SharedAttr attr = NyDGetBaseAttr(item.id))
            item.attr = std::move(attr);
        if (!item.attr || item.attr->exchange != changed.exchange)
            continue;
        if (item.symbol)
            item.symbol->OnNyDSDataNotify(event, &notice);
        if (rows)
            rows->Add(position);
        isConcerned = true;
    }
    // The new attributes may have other handles, so the table is built again.
    BuildSymbolTable();
    return isConcerned;
}

// A group list's ID is a text such as "category,group"; a match with any of its parts is enough.
bool CStockList::IsMyGroup(const GroupDetail& changed) const
{
    return m_id.IsGroup() && changed.groupClass == GroupClassOf(m_id.GetType())
           && std::ranges::count(Split(m_id.GetID(), ','), changed.group) > 0;
}

// The editing functions pass entry indexes to m_lists. If another pane has changed the list, these
// would point to other symbols, hence the check by IsCurrent.
bool CStockList::CanEdit() const
{
    return (m_id.GetType() == ListType::User || m_id.GetType() == ListType::Default) && IsCurrent();
}

// In a list without symbols, `position` is ignored and the symbol goes behind any separators.
// Otherwise it goes next to the row's entry: for a row with entry 2, Before inserts at 2 and After
// at 3. Load must follow a successful edit, since it renews the entry indexes and lets CanEdit
// succeed again.
bool CStockList::InsertSymbol(int position, Place place, cstr symbol)
{
    if (!CanEdit() || (!m_items.empty() && !ItemAt(position)))
        return false;
    const int entry =
        m_items.empty() ? static_cast<int>(m_source.entries.size()) : m_items[position].entry + (place == Place::After);
    return m_lists.InsertSymbolList(m_source.id, entry, symbol) && Load();
}

bool CStockList::ReplaceSymbol(int position, cstr symbol)
{
    return CanEdit() && ItemAt(position) && m_lists.ReplaceSymbolList(m_source.id, m_items[position].entry, symbol)
           && Load();
}

bool CStockList::DeleteSymbol(int position)
{
    return CanEdit() && ItemAt(position) && m_lists.DeleteSymbolList(m_source.id, m_items[position].entry) && Load();
}

// Swaps the two entries and leaves separators between them in place. Equal positions return false
// without a change.
bool CStockList::SwapSymbols(int position, int other)
{
    return CanEdit() && ItemAt(position) && ItemAt(other) && position != other
           && m_lists.SwapSymbolList(m_source.id, m_items[position].entry, m_items[other].entry) && Load();
}

void CStockList::SaveSymbolList()
{
    m_lists.SaveSymbolList();
}
