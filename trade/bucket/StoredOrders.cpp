/*
 * Converts orders between COrder and XML, for the bucket store and for the files that users
 * exchange. Both ways in pass through ReadStoredOrder, which refuses orders with unsound codes.
 * ReadOrdersFile adds stricter conditions and turns what it accepts into new orders, while a
 * bucket tab also keeps orders that IsUsable rejects. Accounts and products are checked against
 * the current session, so the answer for the same order can change.
 */
#include "trade/bucket/StoredOrders.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "services/Session.h"
#include "trade/bucket/BucketTabItem.h"
#include "trade/frame/ActReportConfig.h"

#include <cmath>

namespace {

constexpr UINT IDS_TOO_MANY_ORDERS = 38875;   // 委託數不可以超過500筆
constexpr UINT IDS_BAD_FILE = 51688;          // 匯入格式不合
constexpr UINT IDS_ACCOUNT_IS_OUT = 48861;    // 檔案中有未登入帳號的委託，未匯入任何委託
constexpr UINT IDS_NOTHING_SUITS = 48862;     // 檔案中沒有適用於此畫面的委託
constexpr UINT IDS_FILE_NOT_WRITTEN = 48863;  // 無法寫入檔案

constexpr const char *rootName = "QrnOrdersFile", *listName = "Orders";
constexpr std::size_t mostFileBytes = 4 << 20;

bool IsAmong(int code, std::initializer_list<int> codes)
{
    return std::ranges::count(codes, code) > 0;
}

// True if all codes of the order are valid. Quantity and price only have to be possible numbers, because the user can
// correct them in the order's row.
bool HasSoundCodes(const COrder& order)
{
    constexpr double largestPrice = 1e9;
    constexpr int longestMakerCode = 10;
    const bool hasOrderType =
        (order.orderType >= NyT_OT::Cash && order.orderType <= NyT_OT::Short)
        || IsAmong(order.orderType, {NyT_OT::SellFirst, OverseasOrderType::Auction, OverseasOrderType::Limit});
    const bool hasPriceType = (order.priceType >= NyT_PT::Limit && order.priceType <= NyT_PT::LongLivedLimit)
                              || order.priceType == NyT_PT::MarketWithRange;
    // The trade type has to lead back to the stored deal type, so codes that contradict each other
    // fail even if each is valid alone. A volume of 0 passes, and so does a price of -5; NaN fails
    // both price comparisons.
    return BucketTypeOf(order.dealType) != BucketType::None
           && COrderUtil::Convert(order.GetTradeType()) == order.dealType && hasOrderType && hasPriceType
           && order.offset >= NyT_OFFSET::Open && order.offset <= NyT_OFFSET::DayTrade && order.vol >= 0
           && order.brokerId.GetLength() <= longestMakerCode
           && (order.price == NO_DOUBLE || std::abs(order.price) < largestPrice);
}

std::optional<AccInfo> FindAccount(const COrder& order)
{
    for (const AccInfo& account : DealMgr()->GetAccounts()) {
        // The number alone is not enough: the account must also be of the kind that the deal type
        // needs.
        if (account.accountId == order.accountId && account.kind == COrderUtil::AccountKindOf(order.dealType))
            return account;
    }
    return std::nullopt;
}

bool AreProductsListed(const COrder& order)
{
    return NyDGetTradeSymbolInfo2(order.prodId) && (!order.HasTwoLegs() || NyDGetTradeSymbolInfo2(order.prodId2));
}

void CompleteProduct(CString& id, CString& name, int dealType)
{
    // The conversion comes first, because the name is looked up by the new id. If nothing is
    // found, the stored id or name stays.
    if (const CString month = COrderUtil::ConvertSymbol(id, dealType).id; !month.empty())
        id = month;
    if (const SharedAttr product = NyDGetBaseAttr(id))
        name = product->name;
}

}  // namespace

std::optional<COrder> ReadStoredOrder(pugi::xml_node element)
{
    COrder order;
    if (!order.Load(*CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read)) || !HasSoundCodes(order))
        return std::nullopt;
    order.userPrice = 0;  // no touch order is sent from a list, but the question would name this price as the order's
    // The order had no answer when it was saved. Its row says so, whatever text was stored.
    if (order.sendState == SendState::Unknown)
        order.resultText = COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED);
    return order;
}

void AppendStoredOrder(pugi::xml_node parent, const COrder& order)
{
    order.Save(*CXmlAttrSet::Create(parent.append_child("Order"), CXmlAttrSet::Access::Write));
}

COrder AsNewOrder(const COrder& given)
{
    // The way through XML carries over only what GetXML writes. Everything else in `order` keeps
    // its default. The state is reset in a copy, since `given` must stay as it is.
    COrder terms = given, order;
    terms.sendState = SendState::NotSent;
    order.ReadXML(terms.GetXML());
    return order;
}

bool IsUsable(const COrder& order)
{
    // While quote data flows, a product that isn't found has left the list, and its order still
    // counts. Without the data, finding the products shows that the list is there.
    return FindAccount(order) && (IsQuoteDataFlowing() || AreProductsListed(order));
}

bool IsWithdrawn(const COrder& order)
{
    return order.priceType == NyT_PT::Market && DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated);
}

void CompleteFromCodes(COrder& order)
{
    // Set first, because the report configuration below is chosen by it.
    order.serviceId = DealMgr()->GetActServiceTSID();
    if (const std::optional<AccInfo> account = FindAccount(order))
        order.accountText = account->displayText;
    CompleteProduct(order.prodId, order.prodName, order.dealType);
    if (order.HasTwoLegs())
        CompleteProduct(order.prodId2, order.prodName2, order.dealType);
    if (order.cond == ' ')
        order.cond = NyT_COND::RestOfDay;
    // If the unit is 1000, a volume of 300 gives true and 2000 gives false. A volume of 0 says
    // nothing, so the stored value stays.
    if (order.dealType == NyT_DEAL::Emerging && order.vol > 0)
        order.emergingType = order.vol < COrderUtil::GetVolUnit(order.dealType, order.tradeType, order.prodId);

    const CActReportConfig* config = GetActReportConfig(order.serviceId);
    // Uses the product id as CompleteProduct has left it. Without a configuration or a product,
    // the stored currency and exchange stay.
    if (const SharedAttr product = NyDGetBaseAttr(order.prodId);
        config && product && order.dealType == NyT_DEAL::SubBrokerage) {
        order.currencyCode = product->currency;
        config->ResolveExchange(order, true);
        config->ResolveCurrencyName(order);
    }
}

Result<OrdersFile> ReadOrdersFile(const Path& file, int bucketType)
{
    CXmlDoc document;
    if (!document.LoadFile(file, mostFileBytes) || document.GetRootNodeName() != rootName)
        return Error{IDS_BAD_FILE};

    OrdersFile read;
    for (const pugi::xml_node element : document.GetRoot().child(listName).children("Order")) {
        std::optional<COrder> order = ReadStoredOrder(element);
        if (!order)
            return Error{IDS_BAD_FILE};
        // The order of the checks matters. Orders of another type or with an unlisted product are
        // passed over before the account check, so they can't cause the whole file to be refused
        // for their account.
        if (BucketTypeOf(order->dealType) != bucketType)
            continue;
        if (!AreProductsListed(*order)) {
            read.unlisted.push_back(CTradeFormatUtil::Describe(*order));
            continue;
        }
        if (!FindAccount(*order))
            return Error{IDS_ACCOUNT_IS_OUT};
        // Counts only accepted orders: the 500th is still added, the next one refuses the file.
        if (std::ssize(read.orders) == CBucketTabItem::mostOrders)
            return Error{IDS_TOO_MANY_ORDERS};
        // AsNewOrder drops the stored CID. With it the broker would count this order and the one sent before as one.
        COrder& added = read.orders.emplace_back(AsNewOrder(*order));
        added.sourceCode.clear();
        // An order that had no answer may be live: the user must tick it again.
        added.isTicked &= !IsUnanswered(order->sendState);
    }
    // Also reached when all orders of the right type are unlisted; their descriptions are then not
    // returned.
    if (read.orders.empty())
        return Error{IDS_NOTHING_SUITS};
    return read;
}

// Writes the element names that ReadOrdersFile expects. An empty list still makes a file, but
// importing it ends with IDS_NOTHING_SUITS.
Result<> WriteOrdersFile(const Path& file, const std::vector<COrder>& orders)
{
    CXmlDoc document(rootName);
    const pugi::xml_node list = document.GetRoot().append_child(listName);
    for (const COrder& order : orders)
        AppendStoredOrder(list, order);
    if (const Result<> saved = document.SaveFile(file); !saved)
        return Error{IDS_FILE_NOT_WRITTEN, saved.error().detail};
    return {};
}
