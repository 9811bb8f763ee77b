/*
 * Turns orders into stored XML attributes and back, and turns the broker's query records into
 * orders. Loading and importing both begin with a default COrder, so a value that the source lacks
 * becomes a default instead of a leftover. Save and Load walk the same two tables, which keeps
 * both directions in step. Every import runs StartImport first, because the product IDs depend on
 * the deal type that it works out. The small queries about legs, sides and trade type are the
 * common ground for the order checks and the confirmation window.
 */
#include "modules/trade/logic/Order.h"

#include "modules/quotes/Directory.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"

namespace {

// A new row here is enough to store another number or text. The side and condition letters have a
// table of their own, since each is checked against its valid values. The CID and trade date are
// missing because Save writes them for an unanswered order only.
const SettingsTable<COrder> storedNumbersAndTexts{
    {"Deal", &COrder::dealType, Required},
    {"TT", &COrder::tradeType, Required},
    {"OT", &COrder::orderType},
    {"PT", &COrder::priceType},
    {"Price", &COrder::price},
    {"Vol", &COrder::vol},
    {"Offset", &COrder::offset},
    {"Prod", &COrder::prodId, Required},
    {"Name", &COrder::prodName},
    {"Tick", &COrder::isTicked},
    {"LimitFollowsSide", &COrder::limitFollowsSide, Optional, WriteIfChanged},
    {"Day", &COrder::readyDay, Optional, WriteIfChanged},
    {"Service", &COrder::serviceId},
    {"Account", &COrder::accountId},
    {"Broker", &COrder::brokerId},
    {"Pay", &COrder::payType},
    {"Price2", &COrder::price2, Optional, WriteIfChanged},
    {"Prod2", &COrder::prodId2, Optional, WriteIfChanged},
    {"Name2", &COrder::prodName2, Optional, WriteIfChanged},
    {"Offset2", &COrder::offset2, Optional, WriteIfChanged},
    {"UserPrice", &COrder::userPrice, Optional, WriteIfChanged},
    {"BrokerName", &COrder::brokerName, Optional, WriteIfChanged},
    {"Source", &COrder::sourceCode, Optional, WriteIfChanged},
    {"ETT", &COrder::emergingType, Optional, WriteIfChanged},
    {"Exchange", &COrder::exchangeCode, Optional, WriteIfChanged},
    {"Currency", &COrder::currencyCode, Optional, WriteIfChanged},
};

// The order of the letters in `allowed` matters, since the first is the fallback: for "BS" the
// texts "X", "" and "BS" all give 'N', and for "Cond" they give 'R'.
const struct {
    const char* name;
    char COrder::*member;
    std::string_view allowed;  // letters that are valid in the file; any other text is read as the first of them
} storedLetters[] = {
    {"BS", &COrder::bs, "NBS"},
    {"BS2", &COrder::bs2, "NBS"},
    {"ComboBS", &COrder::combinationSide, "NBS"},
    {"Cond", &COrder::cond, "RIF"},
};

// Names of the attributes that store the CID and trade date of an order that may be live or still come. With them it is
// looked up after a restart, and stays locked until then.
constexpr const char* unansweredCid = "UnansweredCID";
constexpr const char* unansweredDate = "UnansweredDate";

// Replaces the whole order, so anything set before this call is lost except `serviceId`, which is
// moved out first. The steps depend on each other: the trade type gives the deal type, and that
// gives the account kind needed to translate the product.
void StartImport(COrder& order, int proxyTradeType, cstr product, cstr name)
{
    COrder fresh;
    fresh.serviceId = std::move(order.serviceId);
    fresh.tradeType = COrderUtil::Transform(proxyTradeType);
    fresh.dealType = COrderUtil::Convert(fresh.tradeType);
    // Whatever trade type came from the record, a sub-brokerage order gets the single one that the
    // order checks accept for foreign stocks.
    if (fresh.dealType == NyT_DEAL::SubBrokerage)
        fresh.tradeType = NyT_TT::SubBrokerage;
    fresh.prodId = COrderUtil::QuoteIdOf(product, COrderUtil::AccountKindOf(fresh.dealType));
    fresh.prodName = name;
    order = std::move(fresh);
}

// Fills what order and fill records have in common, so both record types must use the same field
// names. Callers add their own values afterwards and may overwrite some of these, as
// ImportMatchResData does with the price.
template <class Record>
void ImportTerms(COrder& order, const Record& record)
{
    StartImport(order, record.tradeType, record.product, record.productName);
    order.prodId2 = COrderUtil::QuoteIdOf(record.product2, COrderUtil::AccountKindOf(order.dealType));
    order.prodName2 = record.productName2;
    order.bs = COrderUtil::SideOf(record.side);
    order.combinationSide = order.bs2 = COrderUtil::SideOf(record.side2);
    order.orderType = record.orderType;
    order.priceType = record.priceType;
    order.price = record.price;
    order.offset = record.offset;
    order.cond = record.cond;
    order.tradeDate = record.tradeDate;
    order.isPreOrder = record.isPreOrder;
    order.accountId = record.accountId;
    order.brokerId = record.brokerId;
    order.payType = record.payType;
    order.currencyCode = record.currency;
    order.sourceCode = record.source;
    order.orderNo = record.orderNo;
    order.oid = record.oid;
    order.cid = record.cid;
    order.orderKey = record.Key();
    order.amount = record.amount;
}

}  // namespace

int COrder::GetTradeType() const
{
    return tradeType == NyT_TT::None ? COrderUtil::TradeTypeOf(dealType) : tradeType;
}

bool COrder::HasTwoLegs() const
{
    return GetTradeType() == NyT_TT::OptionCombination || GetTradeType() == NyT_TT::FuturesSpread;
}

bool COrder::IsOddLot() const
{
    return tradeType == NyT_TT::OddAfterHours || tradeType == NyT_TT::OddInSession;
}

bool COrder::IsMarket() const
{
    return priceType == NyT_PT::Market || priceType == NyT_PT::MarketWithRange;
}

bool COrder::MatchesAfterClose() const
{
    return tradeType == NyT_TT::FixedPrice || tradeType == NyT_TT::OddAfterHours;
}

bool COrder::HasEnded() const
{
    // An order that is filled after the close is judged by the expiry of its symbol, any other by
    // COrderUtil::HasEnded. With two legs, the end of either one ends the order.
    const auto hasEnded = [&](cstr id) {
        return MatchesAfterClose() ? CStaticKey(id).HasExpired() : COrderUtil::HasEnded(id);
    };
    return hasEnded(prodId) || (HasTwoLegs() && hasEnded(prodId2));
}

std::pair<char, char> COrder::GetLegSides() const
{
    // A spread traded as a whole has only `bs`, the side of its second leg. Bought as a whole, it
    // gives {Sell, Buy}, and GetNetSide then returns Buy.
    if (GetTradeType() == NyT_TT::FuturesSpread && bs2 == NyT_BS::None)
        return {COrderUtil::Opposite(bs), bs};
    // With a single leg the second side is None, even if `bs2` still holds a value.
    return {bs, HasTwoLegs() ? bs2 : static_cast<char>(NyT_BS::None)};
}

double COrder::CalcPricePT4HK() const
{
    return COrderUtil::GetFitPrice(prodId, bs, tradeType);
}

CString COrder::FormatSymbolString() const
{
    return HasTwoLegs() ? CTradeFormatUtil::FormatFutOpt2FootToOne(*this)
                        : COrderUtil::FormatSymbolString(prodId, prodName);
}

// Clears the last answer only. `sendState` and `cid` stay, so an order without an answer remains
// locked. Other status bits stay too: 0x93 becomes 0x12.
void COrder::ResetNewOrderResData()
{
    status &= ~(OrderStatus::Accepted | OrderStatus::Refused);
    actionFlags &= ~ActionFlag::Failed;
    resultCode = 0;
    resultText.clear();
}

CString COrder::GetXML() const
{
    CXmlDoc document("Order");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    Save(*set);
    return set->GetXml();
}

bool COrder::ReadXML(cstr xml)
{
    CXmlDoc document;
    // Stops at the first failure, so unparsable text or another root element never reaches Load,
    // which replaces this order only as its last step.
    return document.LoadString(xml) && document.GetRootNodeName() == "Order"
           && Load(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read));
}

void COrder::Save(IAttrSet& set) const
{
    storedNumbersAndTexts.Save(*this, set);
    for (const auto& letter : storedLetters)
        set.SetText(letter.name, CString(1, this->*letter.member));
    // Load does not read this back, since the account kind follows from the stored deal type.
    set.Set("Kind", COrderUtil::AccountKindOf(dealType));
    if (IsUnanswered(sendState)) {
        set.SetText(unansweredCid, cid);
        set.Set(unansweredDate, tradeDate);
    }
}

bool COrder::Load(const IAttrSet& set)
{
    // Refuses an order with an unreadable price or quantity, which must not be replaced by a default.
    const auto isReadable = [&](const char* name) {
        // A missing attribute counts as 0 and is accepted. Text such as "abc" becomes NAN, which
        // isfinite rejects along with infinity.
        return std::isfinite(ParseNumber<double>(set.GetText(name).value_or("0")).value_or(NAN));
    };
    COrder loaded;
    if (!storedNumbersAndTexts.Load(loaded, set) || !isReadable("Price") || !isReadable("Price2")
        || !ParseNumber<int>(set.GetText("Vol").value_or("0")))
        return false;
    for (const auto& letter : storedLetters) {
        const CString text = set.GetText(letter.name).value_or("");
        const bool isAllowed = text.size() == 1 && letter.allowed.find(text[0]) != std::string_view::npos;
        loaded.*letter.member = isAllowed ? text[0] : letter.allowed[0];
    }
    // The mere presence of this attribute marks the order as unanswered. It comes back as Unknown
    // whatever its exact state was, and IsValid then refuses to send it as a new order.
    if (const auto unanswered = set.GetText(unansweredCid)) {
        loaded.cid = *unanswered;
        loaded.sendState = SendState::Unknown;
        loaded.tradeDate = set.Get<int>(unansweredDate).value_or(0);
    }
    *this = std::move(loaded);
    return true;
}

bool COrder::ImportQueryResData(const NyTP_QUERYORDER_RECORD& record)
{
    ImportTerms(*this, record);
    vol = record.qtyOrdered;
    matchVol = record.qtyMatched;
    cancelVol = record.qtyCancelled;
    // The quantity still in force, including what is filled: 5000 ordered and 2000 cancelled give
    // 3000. IsValid compares it with `matchVol` to see whether anything is left.
    curVol = record.qtyOrdered - record.qtyCancelled;
    matchPrice = record.averagePrice;
    actionFlags = record.actionFlags;
    state = record.state;
    const bool isRefused = StageOf(record) == OrderStage::Refused;
    stateClass = isRefused ? StateClass::Failed : StateClass::Sound;
    stateText = record.stateText;
    code = record.code;
    codeText = record.codeText;
    createTime = COrderUtil::ConvertTime(record.createDate, record.createTime);
    updateTime = COrderUtil::ConvertTime(record.updateDate, record.updateTime);
    // Stays unset for an order that has no number yet, was refused or still waits as a pre-order.
    if (!orderNo.empty() && !isRefused && state != OrderState::PreOrder)
        confirmTime = createTime;
    // False means that the product has no quote ID. The order has been overwritten all the same.
    return !prodId.empty();
}

bool COrder::ImportMatchResData(const NyTP_QUERYMATCH_RECORD& record)
{
    ImportTerms(*this, record);
    matchId = record.matchId;
    vol = matchVol = record.quantity;
    matchPrice = record.price;
    // Replaces the price set by ImportTerms: here `price` and `price2` are those of the legs, and
    // the price of the fill itself is in `matchPrice`.
    price = record.legPrices[0];
    price2 = record.legPrices[1];
    fee = record.fee;
    tax = record.tax;
    createTime = updateTime = COrderUtil::ConvertTime(record.matchDate, record.matchTime);
    return !prodId.empty();
}

// A holding has neither side nor `vol`; its quantities are in `holdings`, by group.
bool COrder::ImportStockHoldingRec(const NyTP_HOLDING& record)
{
    StartImport(*this, record.tradeType, record.product, record.productName);
    holdings = record.groups;
    currencyCode = record.currency;
    cost = record.cost;
    realPrice = record.price;
    amount = record.amount;
    gain = amount - cost;
    return !prodId.empty();
}

// Takes a copy of the record, so the trade type can be overridden before StartImport derives the
// deal type from it, without changing the caller's data.
bool COrder::ImportHKHoldingRec(NyTP_HOLDING record)
{
    record.tradeType = NyTP_TTType::SubBrokerage;
    return ImportStockHoldingRec(record);
}

// Gain and deposit are totals of both legs, while the average prices stay separate for each leg.
bool COrder::ImportFutOptQueryOIData(const NyTP_TFX_QUERYOI_REC& record)
{
    StartImport(*this, record.tradeType, record.product, record.productName);
    bs = COrderUtil::SideOf(record.side);
    prodId2 = COrderUtil::QuoteIdOf(record.product2, COrderUtil::AccountKindOf(dealType));
    prodName2 = record.productName2;
    bs2 = COrderUtil::SideOf(record.side2);
    vol = record.quantity;
    price = matchPrice = record.averagePrice;
    price2 = record.averagePrice2;
    realPrice = record.price;
    gain = record.gain + record.gain2;
    deposit = record.deposit + record.deposit2;
    return !prodId.empty();
}
