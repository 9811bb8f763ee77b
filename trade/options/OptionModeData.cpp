/*
 * Holds the settings of an option table and works out from the stored values what applies now. The
 * settings table ties names in the file to members, Validate repairs values that are out of range,
 * and the Load methods replace choices that the catalogue or the table doesn't offer. The active
 * item and the scroll position are texts that begin with what they belong to, so a value saved for
 * another list is ignored, not misread. The display and the kind of list must be set before an
 * item is stored, because its prefix comes from them.
 */
#include "trade/options/OptionModeData.h"

#include "app/StockMgrUtil.h"
#include "market/RelatedSymbols.h"
#include "market/StockList.h"
#include "modules/utility/TextUtil.h"
#include "trade/options/OptionProducts.h"

namespace {

using Data = COptionModeData;

// OptionDisplay and GridAlign, for example, start at 1, so a stored 0 is out of range.
// OptionSortState starts at 0 and therefore has its own range in the table below.
constexpr Range ONE_OF_TWO{1, 2};
constexpr Range ONE_OF_FOUR{1, 4};

// The comma belongs to the prefix: it ends the number, so that kind 1 can't match a text that
// starts with 12.
CString KindPrefix(OptionListKind kind)
{
    return fmt::format("{},", static_cast<int>(kind));
}

}  // namespace

const SettingsTable<Data> COptionModeData::s_settings{
    {"SymbolID", &Data::m_symbolID},
    {"Type", &Data::m_type, Optional, ONE_OF_TWO, WriteIfChanged},
    {"CycleMode", &Data::m_cycleMode, Optional, WriteIfChanged},
    {"CycleSec", &Data::m_cycleSec, Optional, WriteIfChanged},
    {"TitleID", &Data::m_titleID},
    {"CallGridColWidth", &Data::m_callGridColWidth},
    {"PutGridColWidth", &Data::m_putGridColWidth},
    {"SpreadQuoteGridColWidth", &Data::m_spreadQuoteGridColWidth},
    {"ActiveItem", &Data::m_activeItem, Optional, WriteIfChanged},
    {"ScrollPosInfo", &Data::m_scrollPosInfo, Optional, WriteIfChanged},
    {"SortColumn", &Data::m_sortColumn, Optional, WriteIfChanged},
    {"Call", &Data::m_call, Optional, WriteIfChanged},
    {"Ascending", &Data::m_ascending, Optional, Range{0, 2}, WriteIfChanged},
    {"FirstCol", &Data::m_firstCol, Optional, WriteIfChanged},
    {"GridAlign", &Data::m_gridAlign, Optional, ONE_OF_TWO, WriteIfChanged},
    {"FitColumnWidth", &Data::m_fitColumnWidth, Optional, WriteIfChanged},
    {"ShowType", &Data::m_showType, Optional, ONE_OF_FOUR, WriteIfChanged},
    {"SpreadQuoteType", &Data::m_spreadQuoteType, Optional, ONE_OF_FOUR, WriteIfChanged},
    {"PriceSortType", &Data::m_priceSortType, Optional, ONE_OF_TWO, WriteIfChanged},
    {"FieldType", &Data::m_fieldType, Optional, ONE_OF_TWO, WriteIfChanged},
    {"ShowQuote", &Data::m_showQuote, Optional, WriteIfChanged},
    {"ShowArbitrage", &Data::m_showArbitrage, Optional, WriteIfChanged},
    {"CallProdID", &Data::m_callProdID, Optional, WriteIfChanged},
    {"PutProdID", &Data::m_putProdID, Optional, WriteIfChanged},
    {"Separator", &Data::m_separator, Optional, WriteIfChanged},
    {"SymbolGroupInfo", &Data::m_symbolGroupInfo, Optional, WriteIfChanged},
    {"PriceGapInfo", &Data::m_priceGapInfo},
};

// Spreads match neither comparison, so both sides count as hidden while spreads are shown.
bool COptionModeData::Shows(OptionSide side) const
{
    return m_showType == OptionDisplay::Both
           || m_showType == (side == OptionSide::Call ? OptionDisplay::Calls : OptionDisplay::Puts);
}

std::vector<int> COptionModeData::GetFields(OptionSide side) const
{
    std::vector<int> fields = m_titleID;
    // The arbitrage fields go to the end, so that the columns before them have the same numbers
    // for calls and puts.
    if (side == OptionSide::Put && ShowsArbitrage())
        std::ranges::copy(OptionField::ARBITRAGE, std::back_inserter(fields));
    return fields;
}

int COptionModeData::GetStrikeGap() const
{
    const int gap = ToInt(m_priceGapInfo);
    // A gap outside the range becomes 1, not the nearest limit: 3 stays 3, but 7 gives 1.
    return gap >= 1 && gap <= MAX_STRIKE_GAP ? gap : 1;
}

std::optional<OptionSortKey> COptionModeData::GetSortKey() const
{
    const OptionSide side = m_call ? OptionSide::Call : OptionSide::Put;
    // The stored column is kept even when it can't be used now. It sorts the rows again once its
    // side and field are shown.
    if (m_ascending == OptionSortState::Natural || IsTransposed() || !Shows(side)
        || std::ranges::count(GetFields(side), m_sortColumn) == 0)
        return std::nullopt;
    return OptionSortKey{side, m_sortColumn, m_ascending == OptionSortState::Ascending};
}

// Starts from the key that applies, not from the stored one, so a sort by a hidden column counts
// as none. Three clicks on one heading give descending, ascending and natural order; a click on
// another heading begins with descending.
void COptionModeData::StepSortState(OptionSide side, int field)
{
    const std::optional<OptionSortKey> before = GetSortKey();
    const bool isSameColumn = before && before->side == side && before->field == field;
    if (isSameColumn && before->isAscending)
        return ResetSort();
    m_call = side == OptionSide::Call;
    m_sortColumn = field;
    m_ascending = isSameColumn ? OptionSortState::Ascending : OptionSortState::Descending;
}

void COptionModeData::ResetSort()
{
    m_sortColumn = NO_SORT;
    m_ascending = OptionSortState::Natural;
}

CString COptionModeData::GetActiveItemText() const
{
    // With "2,22000" stored, the list of strikes gets "22000" and the list of months gets an empty
    // text.
    return m_activeItem.starts_with(KindPrefix(GetListKind())) ? GetSubstringAfter(m_activeItem, ",") : CString();
}

void COptionModeData::SetActiveItem(cstr item)
{
    m_activeItem = KindPrefix(GetListKind()) + item;
}

int COptionModeData::GetScrollPosition() const
{
    // The comma keeps similar items apart: without it, the item "2,2200" would match the saved
    // text "2,22000,7". If the text belongs to another item, the table starts at row 0.
    const CString prefix = m_activeItem + ",";
    return m_scrollPosInfo.starts_with(prefix) ? ToInt(m_scrollPosInfo.substr(prefix.size())) : 0;
}

void COptionModeData::SaveScrollPosition(int topRow)
{
    // In a transposed table the rows are fields, so their position would be wrong for the strikes
    // or months.
    if (!IsTransposed())
        m_scrollPosInfo = fmt::format("{},{}", m_activeItem, topRow);
}

void COptionModeData::LoadProductChoice()
{
    const std::vector<OptionProduct> products = GetAllowedProducts();
    // The symbol itself is looked up first; the group text is consulted only if that fails. If
    // neither leads to a product, both members stay as they are.
    const auto own = std::ranges::find(products, ToUpper(m_symbolID), &OptionProduct::symbol);
    if (const OptionProduct* product =
            own != products.end() ? &*own : NormaliseProductText(products, m_symbolGroupInfo)) {
        m_symbolID = product->symbol;
        m_symbolGroupInfo = FormatProductText(*product);
    }
}

void COptionModeData::LoadItemChoice(const COptionTable& table)
{
    const std::vector<CString> items = table.GetItems(GetListKind());
    const auto isStored = [stored = GetActiveItemText()](cstr item) { return EqualsNoCase(item, stored); };
    // An empty list may only mean that the table has no data yet, so the choice survives until
    // there is something to compare it with.
    if (!items.empty() && std::ranges::none_of(items, isStored))
        SetActiveItem(table.GetChain().GetDefaultItem(GetListKind()));
}

CString COptionModeData::LoadContractChoice(const COptionTable& table, OptionSide side)
{
    // The check for rows must come first, because the code below reads the row at the money.
    if (!ShowsLowerArea() || !Shows(side) || table.GetRowCount() == 0)
        return {};
    // This is a reference, so a replacement goes into the settings as well as to the caller.
    CString& stored = side == OptionSide::Call ? m_callProdID : m_putProdID;
    if (table.FindRow(stored) == COptionTable::NONE)
        stored = table.GetRow(table.GetAtTheMoneyRow()).GetSymbol(side);
    // The row at the money may have no contract on this side.
    if (stored.empty())
        stored = table.GetFirstSymbol(side);
    return stored;
}

void COptionModeData::Validate()
{
    CModeData::Validate();
    // A value outside 3 to 180 becomes 3, not the default of 5; 600 seconds also become 3.
    if (!CYCLE_SECS.Holds(m_cycleSec))
        m_cycleSec = CYCLE_SECS.min;
    // Older settings name products of the emerging board by the suffix ".TE", which is no longer used.
    if (EndsWithNoCase(m_symbolID, ".TE"))
        m_symbolID.back() = 'W';
    // Fields from SyntheticLong upwards can't be chosen as titles. If nothing remains, the six
    // default fields return, so that the table has columns.
    std::erase_if(m_titleID, [](int field) { return field <= 0 || field >= OptionField::SyntheticLong; });
    if (m_titleID.empty())
        m_titleID = COptionModeData().m_titleID;
}

// Switches to the symbol that `head` names, or to the first symbol of a group that it names.
void COptionModeData::SetInitSymbolParam(cstr head)
{
    CString symbol = GetSubstringBefore(head, "|");
    // A comma marks a group. The list is used only if `group` is still the one asked for after the
    // call; otherwise the symbol becomes empty, and the check below keeps the stored one.
    if (CListID group; symbol.Contains(",") && group.FromString(symbol) && GetStockMgr()) {
        const CListID asked = group;
        const std::unique_ptr<CStockList> list = GetStockMgr()->CreateStockList(group);
        symbol = list && group == asked ? list->GetSymbolID(0) : CString();
    }
    if (!SetSymbol(symbol) && !symbol.empty())
        m_symbolID = symbol;  // the symbol is kept although it is unknown: the list of symbols may not have arrived yet
}

BOOL COptionModeData::GetSymbol(CString& id) const
{
    id = m_symbolID;
    if (id.empty()) {
        // The first product only stands in for the answer; m_symbolID stays empty.
        const std::vector<OptionProduct> firsts = COptionCatalog().GetOptionProductCategories();
        id = firsts.empty() ? CString() : firsts.front().symbol;
    }
    return !id.empty();
}

BOOL COptionModeData::GetSyncSymbol(CString& id) const
{
    const std::vector<CString> underlyings = GetRelatedSymbolIDs(m_symbolID, Relation::Underlying);
    // Without an underlying, `id` keeps its value and the result is false.
    if (!underlyings.empty())
        id = underlyings.front();
    return !underlyings.empty();
}

// Switches to the product `id`, or to one whose underlying `id` is. If there are several, the product already shown
// stays.
BOOL COptionModeData::SetSymbol(cstr id, BOOL /*force*/, BOOL testOnly)
{
    if (HasUnderlying(m_symbolID, id))
        return TRUE;
    const CString product = IsOptionProduct(id) ? ToUpper(id) : FindProductOfUnderlying(id);
    // A test reports whether a product exists but changes nothing. Otherwise LoadProductChoice
    // follows, because the product must also be an allowed one and m_symbolGroupInfo must match
    // it.
    if (!product.empty() && !testOnly) {
        m_symbolID = product;
        LoadProductChoice();
    }
    return !product.empty();
}

void COptionModeData::ResetUnpinned()
{
    CModeData::ResetUnpinned();
    // The widths are in pixels and so fit only one font.
    if (!m_useUserFont)
        m_callGridColWidth = m_putGridColWidth = m_spreadQuoteGridColWidth = {};
}
