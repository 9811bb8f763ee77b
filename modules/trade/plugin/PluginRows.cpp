/*
 * Converts orders to the rows of text cells that the plug-in sends, and to the text that the user
 * signs. ToPluginOrders takes the market from the first order and the command from the action and
 * the number of orders, then has StockRow or FuturesRow build one row for each order. The helpers
 * that look up codes throw when a value has none, and ToPluginOrders turns that into nullopt, so a
 * request is made whole or not at all. SignedTextOf works from the same orders but takes their
 * values directly, without those codes.
 */
#include "modules/trade/plugin/PluginRows.h"

#include "modules/quotes/Directory.h"
#include "protocol/signing/SignedText.h"

namespace {

// One value in a row, written as text.
struct Cell : CString {
    Cell() = default;
    Cell(CString text)
        : CString(std::move(text))
    {
    }
    Cell(int number)
        : CString(std::to_string(number))
    {
    }
    Cell(double price)
        : CString(fmt::format("{:.4f}", price))
    {
        // The zeros go first and stop at the point, which protects the digits before it: 100
        // becomes "100.0000", then "100." and "100", while 27.35 ends as "27.35".
        TrimRight("0").TrimRight(".");
    }
};

using Cells = std::vector<Cell>;
using Order = const NyTP_ORDER_ROW&;

// Functions that convert an order's values to the broker's codes. They throw std::bad_optional_access for a value
// without a code.

int PageNumberOf(int tradeType, std::span<const std::pair<int, int>> numbers)
{
    const auto found = std::ranges::find(numbers, tradeType, &std::pair<int, int>::first);
    return found != numbers.end() ? found->second : throw std::bad_optional_access();
}

int ConditionCodeOf(Order order)
{
    // The code is the letter's position in conditionsByCode, so F gives 1. Reordering that string
    // would change the codes that are sent.
    const std::size_t code = conditionsByCode.find(order.cond);
    return code != conditionsByCode.npos ? static_cast<int>(code) : throw std::bad_optional_access();
}

bool IsInLots(Order order)
{
    return order.tradeType == NyT_TT::WholeLots || order.tradeType == NyT_TT::FixedPrice;
}

int UnitsOf(Order order, int shares)
{
    // Only trade types counted in lots need a lot size; for the others the unit of 1 divides any
    // number. With lots of 1,000, 3,000 shares give 3, and 3,500 throw instead of being rounded.
    const int unit = IsInLots(order) ? LotSizeOf(order.product).value() : 1;
    return shares % unit == 0 ? shares / unit : throw std::bad_optional_access();
}

int ChangeKindOf(OrderAction action)
{
    // Cancel gives 0, and the other numbers follow from the order of the enumerators in
    // OrderAction, so reordering those changes what the plug-in is told.
    return static_cast<int>(action) - static_cast<int>(OrderAction::Cancel);
}

bool IsOverseas(Order order)
{
    return order.account.kind == AccountKind::SubBrokerage;
}

// A row carries no column names, so a value that does not apply leaves an empty cell instead of
// moving the later ones. New orders, single changes and cancels among several have different
// columns.
Cells StockRow(Order order, OrderAction action, bool isOneOfSeveral)
{
    // Leaves the trade type empty for foreign stocks: the broker finds the market by the stock's code.
    const Cell tradeType = IsOverseas(order) ? Cell() : Cell(PageNumberOf(order.tradeType, pageTradeTypes));
    if (action == OrderAction::New) {
        // Names the settlement only if it is needed. Without it, foreign shares are paid for in their own currency.
        const bool namesPayment =
            IsOverseas(order) ? order.payType != NyT_PAY::ForeignMoney : order.tradeType == NyT_TT::Emerging;
        // For a single order in the home market the plug-in expects the condition as a number, for all others as a
        // letter.
        const Cell condition = isOneOfSeveral || IsOverseas(order)
                                   ? Cell(CString(1, conditionsByCode[ConditionCodeOf(order)]))
                                   : Cell(ConditionCodeOf(order));
        return {order.account.accountId,
                tradeType,
                order.orderType,
                order.side,
                order.product,
                UnitsOf(order, order.qtyShares),
                order.priceType,
                order.price,
                int{order.isPreOrder},
                order.cid,
                order.brokerId,
                namesPayment ? Cell(order.payType) : Cell(),
                condition};
    }
    if (isOneOfSeveral && IsOverseas(order))
        return {order.account.accountId, order.tradeDate, tradeType, order.oid,
                order.orderNo,           order.product,   order.side};
    Cells row{order.account.accountId, order.tradeDate, tradeType, order.orderType, order.oid,
              order.orderNo,           order.product,   order.side};
    // A cancel among several ends here. Its command already says that it is a cancel, so the row
    // needs no kind of change.
    if (isOneOfSeveral) {
        row.emplace_back(int{order.isPreOrder});
        return row;
    }
    // An unknown lot size must not prevent a cancel: the old quantities need not be exact.
    const int unit = IsInLots(order) ? LotSizeOf(order.product).value_or(1) : 1;
    // The old quantities are rounded down: with lots of 1,000, 2,500 shares become 2. A new
    // quantity must be exact, so it goes through UnitsOf, which throws if the lot size is unknown.
    row.insert(row.end(),
               {order.qtyShares / unit, order.qtyCurrent / unit, order.qtyMatched / unit, int{order.isPreOrder},
                ChangeKindOf(action), action == OrderAction::Quantity ? UnitsOf(order, order.newQty) : 0,
                order.newPrice, ConditionCodeOf(order)});
    return row;
}

// Quantities go out as they are, since no lot size applies here.
Cells FuturesRow(Order order, OrderAction action, bool isOneOfSeveral)
{
    const int productType = PageNumberOf(order.tradeType, pageProductTypes);
    if (action == OrderAction::New) {
        // The second side is written only along with a second product; otherwise its cell stays
        // empty, so that the default of side2 is not sent as a real side.
        return {order.account.accountId,
                productType,
                order.product,
                order.side,
                order.priceType,
                order.price,
                order.qtyShares,
                order.offset,
                ConditionCodeOf(order),
                order.product2,
                order.product2.empty() ? Cell() : Cell(order.side2),
                {},
                order.cid};
    }
    if (isOneOfSeveral)
        return {order.account.accountId, order.tradeDate, order.oid, order.orderNo, {},
                int{order.isPreOrder},   productType};
    // Unlike the other futures rows, this one begins with the kind of change and has no cell for
    // the account.
    return {ChangeKindOf(action),
            order.tradeDate,
            order.oid,
            order.orderNo,
            order.qtyShares,
            productType,
            order.qtyCurrent,
            order.qtyMatched,
            int{order.isPreOrder},
            order.newQty,
            {},
            order.priceType,
            order.newPrice,
            ConditionCodeOf(order)};
}

int CommandOf(OrderAction action, int marketType, bool areSeveral)
{
    // Within this function the enumerator Order hides the type alias of the same name.
    enum { Order = 1, Modify = 2, MultiOrder = 10, MultiCancel = 11, StockMultiCancel = 12 };
    if (action == OrderAction::New)
        return areSeveral ? MultiOrder : Order;
    // A single cancel is a Modify too; the kind of change in its row tells it from a new price or
    // quantity.
    if (!areSeveral)
        return Modify;
    return marketType == Ts::Market::Securities ? StockMultiCancel : MultiCancel;
}

CString SignedLineOf(Order order, OrderAction action)
{
    cstr account = order.account.accountId;
    // Changes name the order by its OID, as a number. Quantities are signed in shares, even where
    // the row states lots.
    switch (action) {
    case OrderAction::Cancel: return SignedCancel(account, ToInt(order.oid));
    case OrderAction::Quantity: return SignedQuantityChange(account, ToInt(order.oid), order.newQty);
    case OrderAction::Price: return SignedPriceChange(account, ToInt(order.oid), order.newPrice);
    case OrderAction::New: break;
    }
    // The signed text has a trade type for foreign stocks too, although their row leaves that cell
    // empty.
    const int tradeType = IsOverseas(order) ? NyTP_TTType::SubBrokerage : order.tradeType;
    const int creditOrOffset = order.account.kind == AccountKind::Futures ? order.offset : order.orderType;
    return SignedOrder{account,   order.cid,      order.product,   order.product2, order.side,      order.side2,
                       tradeType, creditOrOffset, order.priceType, order.price,    order.qtyShares, order.cond}
        .ToLine();
}

}  // namespace

// Needs at least one order, because the first decides the market for all. The handler covers the
// whole body, so one value without a code also discards the rows made before it.
std::optional<PluginOrders> ToPluginOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows)
try {
    const bool isFutures = rows.front().account.kind == AccountKind::Futures, areSeveral = rows.size() > 1;
    const int sharesMarket = IsOverseas(rows.front()) ? Ts::Market::SubBrokerage : Ts::Market::Securities;
    const int marketType = isFutures ? Ts::Market::Futures : sharesMarket;
    PluginOrders orders{marketType, CommandOf(action, marketType, areSeveral)};
    for (Order order : rows) {
        Cells cells = (isFutures ? FuturesRow : StockRow)(order, action, areSeveral);
        // Several new orders have an empty cell after the account, which moves all later columns
        // one place to the right.
        if (areSeveral && action == OrderAction::New)
            cells.emplace(cells.begin() + 1);
        orders.rows.emplace_back(cells.begin(), cells.end());
        // Tags and rows are added together, so a tag has the same index as its row.
        orders.tags.push_back({order.product, order.product2});
    }
    return orders;
} catch (const std::bad_optional_access&) {
    return std::nullopt;
}

CString SignedTextOf(OrderAction action, std::span<const NyTP_ORDER_ROW> rows)
{
    CString text;
    for (Order order : rows)
        text += SignedLineOf(order, action);
    return text;
}

std::optional<int> LotSizeOf(cstr tradeCode)
{
    const SharedAttr attr = NyDGetBaseAttr(NyDGetKeloID(Exchange::Any, tradeCode));
    // A trading unit of 0 counts as unknown, because callers divide by the result.
    return attr && attr->tradingUnit > 0 ? std::optional(attr->tradingUnit) : std::nullopt;
}
