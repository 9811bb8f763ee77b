/*
 * Computes row orders as plain vectors of list positions and keeps no state. SortedOrder first
 * fetches one value per position through ValueAt and then compares only those.
 */
#include "panes/quotes/RowOrder.h"

#include "market/StockList.h"
#include "ui/grid/QuoteCell.h"
#include "ui/numbers/FieldTexts.h"

#include <numeric>
#include <variant>

namespace {

using SortValue = std::optional<std::variant<double, CString>>;

// Returns a number or a text, or nullopt if there is nothing to show. In a variant, a number sorts
// before a text.
SortValue ValueAt(const CStockList& list, int position, int field)
{
    const CStockKey* symbol = list.GetStockKey(position);
    // Comes before the null check, since the list knows the ID even without a symbol object.
    if (field == Field::ID)
        return list.GetSymbolID(position);
    if (!symbol)
        return std::nullopt;
    if (const std::optional<CString> text = symbol->GetTextField(field))
        return text->empty() ? SortValue() : *text;

    const int shown = GetShownField(*symbol, field);
    CString text;
    // The text tells whether there is a value at all; the number alone would not.
    const double value = symbol->GetDoubleFieldString(shown, text);
    if (text == NO_VALUE_TEXT)
        return std::nullopt;
    if (IsVolumeField(shown))  // sorts by the volume as it is shown, which may be in shares instead of lots
        return ParseNumber<double>(FormatFieldNumber(*symbol, shown)).value_or(value);
    // Prices are compared after scaling, as symbols may differ in their decimals.
    return CStockAttr::IsScaledByDecimals(shown) ? symbol->PriceToDouble(ToFieldValue(value)) : value;
}

}  // namespace

RowOrder ListOrder(int count)
{
    RowOrder order(count);
    std::iota(order.begin(), order.end(), 0);
    return order;
}

RowOrder SortedOrder(const CStockList& list, SortKey key)
{
    RowOrder order = ListOrder(list.GetCount());
    std::vector<SortValue> values;
    for (const int position : order)
        values.push_back(ValueAt(list, position, key.field));

    std::ranges::stable_sort(order, [&](int first, int second) {
        const SortValue& a = values[first];
        const SortValue& b = values[second];
        // Two missing values count as equal, which a valid sort order requires.
        if (!a || !b)
            return a && !b;
        // Descending swaps the operands instead of negating the result, so equal values stay equal
        // and keep the list's order.
        return key.ascending ? *a < *b : *b < *a;
    });
    return order;
}

// The second pass adds what `given` lacks: 3, 1, 3, 9 with a count of 5 gives 3, 1, 0, 2, 4.
RowOrder CompletedOrder(const std::vector<int>& given, int count)
{
    RowOrder order;
    std::vector<char> isPlaced(count);
    for (const std::vector<int>& positions : {given, ListOrder(count)}) {
        for (const int position : positions) {
            if (position >= 0 && position < count && !std::exchange(isPlaced[position], true))
                order.push_back(position);
        }
    }
    return order;
}

// `row` counts in the finished order: moving position 3 to row 1 turns 0, 1, 2, 3 into 0, 3, 1, 2.
void PinToRow(RowOrder& order, int position, int row)
{
    std::erase(order, position);
    order.insert(order.begin() + row, position);
}
