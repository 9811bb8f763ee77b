/*
 * Keeps one order consistent while a form edits it. Setters change a term in m_order, or the
 * separate m_price and m_units, where an empty value means that the field is blank. Settle then
 * replaces terms that no longer fit with the first value of the matching Get...Types, GetOffsets
 * or GetConditions list, and writes price and vol into m_order. Load copies terms from another
 * order and flags those that came with it, so that DropGivenTerms can take them back when the
 * product changes or an order was sent. Prices that the user has not typed come from SuggestPrice.
 */
#include "ui/trade/bars/OrderDraft.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/Events.h"
#include "ui/trade/OrderQuote.h"
#include "ui/trade/PriceEntry.h"

#include <utility>

namespace {

// Returns a copy, default-constructed if there are no settings or none for this market, so callers
// need no null check.
CTPSettingType SettingsOf(int dealType)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CTPSettingType* market = settings ? settings->GetTPSettingType(dealType) : nullptr;
    return market ? *market : CTPSettingType();
}

bool IsDerivative(const COrder& order)
{
    return COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
}

// Falls back to the first choice, which is why the lists of choices put the usual value first. An
// empty list leaves the code as it is.
template <class Code>
void KeepAmong(Code& code, const std::vector<int>& choices)
{
    if (!choices.empty() && std::ranges::count(choices, code) == 0)
        code = static_cast<Code>(choices.front());
}

// Tries the readings of a text in a fixed order: an id of any exchange, the text as it stands, a
// futures root with a month suffix, a code plus one of the configured markets, a name, and at last
// a code followed by a name. The first hit wins, so moving a step changes what an ambiguous text
// means.
CString FindId(cstr text)
{
    if (const CString id = NyDGetKeloID(Exchange::Any, ToUpper(text)); !id.empty())
        return id;
    if (NyDGetBaseAttr(text))
        return text;
    // A name like "FITX" means the contract that is traded most.
    for (const char* nearMonth : {"N*1.TF", "*1.TF", "00.TF"}) {
        if (NyDGetBaseAttr(ToUpper(text) + nearMonth))
            return ToUpper(text) + nearMonth;
    }
    for (cstr market : DealMgr()->GetConfigObject().markets) {
        if (const CString id = text + "." + market; COrderUtil::IsValidSymbol(id))
            return id;
    }
    // Names are searched only if the text has a byte outside ASCII. The whole name must match,
    // because a partial hit could put the wrong product into an order.
    const bool mayBeName = std::ranges::any_of(text, [](unsigned char byte) { return byte > 0x7F; });
    for (const SymbolInfo& found : mayBeName ? NyDFindSymbol(text) : std::vector<SymbolInfo>()) {
        if (ToSearchText(found.name) == ToSearchText(text) && COrderUtil::IsValidSymbol(found.id))
            return found.id;
    }
    // Lists and questions write the code before the name: "2412 中華電".
    const CString code = GetSubstringBefore(text, " ");
    // The comparison with `text` ends the recursion as soon as cutting at a space changes nothing.
    // The name must also match the product found by the code, otherwise the result is empty.
    const SharedAttr symbol = code != text ? NyDGetBaseAttr(FindId(code)) : nullptr;
    return symbol && ToSearchText(symbol->name) == ToSearchText(GetSubstringAfter(text, " ")) ? symbol->id : CString();
}

}  // namespace

COrderDraft::COrderDraft(int tradeType)
    : m_usualTradeType(tradeType)
{
    Clear();
}

SharedAttr COrderDraft::FindSymbol(cstr text)
{
    const CString wanted = Trimmed(WithHalfWidth(text));
    const CString id = wanted.empty() ? CString() : FindId(wanted);
    return COrderUtil::IsValidSymbol(id) ? NyDGetBaseAttr(COrderUtil::FindMonth(id)) : nullptr;
}

// Futures spreads get a deal type of their own by subtype, but an option is always a single one
// here. Takes therefore has to admit options to a form for combinations.
int COrderDraft::DealTypeOf(const BaseAttr& symbol)
{
    switch (symbol.type) {
    case SymbolType::Stock: return NyT_DEAL::Securities;
    case SymbolType::EmergingStock: return NyT_DEAL::Emerging;
    case SymbolType::ForeignStock: return NyT_DEAL::SubBrokerage;
    case SymbolType::Option: return NyT_DEAL::Options;
    case SymbolType::Futures:
        return symbol.subType == SubType::Spread ? NyT_DEAL::FuturesCombination : NyT_DEAL::Futures;
    default: return NyT_DEAL::NotTradable;
    }
}

// A fixed-price order has the price type Limit too, so the trade type must be tested as well. If
// 50 was typed and the user switches to FixedPrice, m_order.price becomes 0 while m_price stays
// 50, and switching back shows 50 again.
bool COrderDraft::HasOwnPrice() const
{
    return m_order.priceType == NyT_PT::Limit && m_order.tradeType != NyT_TT::FixedPrice;
}

std::optional<double> COrderDraft::GetPrice() const
{
    return HasOwnPrice() ? m_price : std::nullopt;
}

// Equal sides also include the case that neither leg has a side yet.
bool COrderDraft::AddsLegs() const
{
    return m_order.tradeType == NyT_TT::OptionCombination && m_order.bs == m_order.bs2;
}

std::vector<int> COrderDraft::GetTradeTypes() const
{
    switch (m_usualTradeType) {
    case NyT_TT::WholeLots: return {NyT_TT::WholeLots, NyT_TT::FixedPrice};
    case NyT_TT::OddInSession: return {NyT_TT::OddInSession, NyT_TT::OddAfterHours};
    default: return {m_usualTradeType};
    }
}

std::vector<int> COrderDraft::GetOrderTypes() const
{
    std::vector<int> types{COrderUtil::GetTradeSetOT(m_order.dealType)};
    if (m_usualTradeType != NyT_TT::WholeLots)
        return types;
    if (m_rights.hasCredit)
        types.insert(types.end(), {NyT_OT::Margin, NyT_OT::Short});
    // SellFirst depends on the side. If the user switches such an order to buying, it is no longer
    // in the list, and Settle returns to the usual type.
    if (m_order.bs == NyT_BS::Sell && CDealMgr::CanHedge(m_order.prodId, m_rights) == CDealMgr::AlsoSellFirst)
        types.push_back(NyT_OT::SellFirst);
    return types;
}

// Automatic is moved to the front because KeepAmong falls back to the first entry. The others keep
// the order of GetOffSetAry.
std::vector<int> COrderDraft::GetOffsets() const
{
    std::vector<int> offsets;
    for (const auto& [offset, word] : CDealMgr::GetOffSetAry(m_order.dealType))
        offsets.insert(offset == NyT_OFFSET::Automatic ? offsets.begin() : offsets.end(), offset);
    return offsets;
}

std::vector<int> COrderDraft::GetConditions() const
{
    using namespace NyT_COND;
    // RestOfDay is missing for market orders of derivatives, so choosing Market turns it into
    // ImmediateOrCancel in Settle.
    if (IsDerivative(m_order) && m_order.IsMarket())
        return {ImmediateOrCancel, FillOrKill};
    if (IsDerivative(m_order) || m_order.tradeType == NyT_TT::WholeLots)
        return {RestOfDay, ImmediateOrCancel, FillOrKill};
    return {RestOfDay};
}

std::vector<int> COrderDraft::GetPriceTypes() const
{
    using namespace NyT_PT;
    // Must come before the test for derivatives, which would offer a combination the longer list.
    // Limit is in each of these lists, so the fallback in Settle is valid for all of them.
    if (m_order.HasTwoLegs())
        return {Limit, Market};
    if (IsDerivative(m_order))
        return {Limit, Market, MarketWithRange, LimitUp, Flat, LimitDown};
    if (m_order.tradeType == NyT_TT::WholeLots)
        return {Limit, Market, LimitUp, Flat, LimitDown};
    if (m_order.IsOddLot())
        return {Limit, LimitUp, Flat, LimitDown};
    return {Limit};
}

// A form for combinations also takes the single contracts that make up its legs. The reverse does
// not hold: a form for single futures refuses a spread.
bool COrderDraft::Takes(const BaseAttr& symbol) const
{
    const int dealType = DealTypeOf(symbol);
    return dealType == m_order.dealType
           || (dealType == NyT_DEAL::Futures && m_order.dealType == NyT_DEAL::FuturesCombination)
           || (dealType == NyT_DEAL::Options && m_order.dealType == NyT_DEAL::OptionCombination);
}

// Takes over the terms of `order`, but not its ids. Otherwise an order from a report would be sent as that same order.
bool COrderDraft::Load(const COrder& order)
{
    if (std::ranges::count(GetTradeTypes(), order.GetTradeType()) == 0)
        return false;
    // A term counts as given only if `order` changes it. Otherwise it is the user's own choice, which is kept for
    // further orders.
    const bool isOrderTypeGiven = m_isOrderTypeGiven || order.orderType != m_order.orderType;
    const bool isOffsetGiven = m_isOffsetGiven || order.offset != m_order.offset;
    // While the form has no side, the side is left out of the comparison. An order to buy 2 then
    // does not count as given if the form already shows 2 of the same product and offset.
    const bool isFirstSide = m_order.GetNetSide() == NyT_BS::None;
    const auto quantityOf = [&](const COrder& of) {
        return std::tuple(of.prodId, isFirstSide ? char{NyT_BS::None} : of.GetNetSide(), of.offset, of.vol);
    };
    // The quantity of a clicked holding always counts as given, even if the form still shows the same one from the last
    // sale.
    const bool isOfHolding = !order.accountId.empty();
    const bool isQuantityGiven = m_isQuantityGiven || isOfHolding || quantityOf(order) != quantityOf(m_order);
    // A symbol alone, or an order for odd shares, does not change the form's kind of trade, such as trading after the
    // session.
    const bool isForAnySession = IsMereSymbol(order) || order.tradeType == NyT_TT::OddInSession;
    const int tradeType = isForAnySession ? m_order.tradeType : order.GetTradeType(), countedUnit = m_countedUnit;
    // Clear resets m_order and the flags, so the comparisons with the former order had to be made
    // above. m_countedUnit is put back so that Settle can still compare the unit of the new
    // product with that of the former one.
    Clear();
    m_order.tradeType = tradeType;
    m_countedUnit = countedUnit;
    // The symbols come before the other terms because SetSymbol resets the quantity, the price and
    // the price type when the product changes.
    SetSymbol(0, FindSymbol(order.prodId));
    if (order.HasTwoLegs() && !order.prodId2.empty())
        SetSymbol(1, FindSymbol(order.prodId2));
    const bool isCombination = m_order.tradeType == NyT_TT::OptionCombination;
    m_order.bs = isCombination ? order.bs : order.GetNetSide();
    m_order.bs2 = isCombination ? order.bs2 : static_cast<char>(NyT_BS::None);
    m_order.orderType = order.orderType;
    m_order.offset = order.offset;
    m_order.emergingType = order.emergingType;
    m_isOrderTypeGiven = isOrderTypeGiven;
    m_isOffsetGiven = isOffsetGiven;
    // Without a quantity and a side there is nothing that DropGivenTerms would have to take back.
    m_isQuantityGiven = isQuantityGiven && order.vol > 0 && (order.bs != NyT_BS::None || order.bs2 != NyT_BS::None);
    m_order.cond = order.cond;
    m_order.priceType = order.priceType;

    // Price 0 is valid for two legs, but without a quantity it only means that there is no price yet.
    const bool hasPrice = order.price != 0 || (order.HasTwoLegs() && order.vol > 0 && !order.IsMarket());
    m_price = hasPrice && !m_order.prodId.empty() ? std::optional(order.price) : std::nullopt;
    m_isPriceSuggested = false;
    m_isPriceGiven = isOfHolding && m_price;
    // A holding without a price leaves the field blank. Other orders get a suggested price.
    if (!m_price && !isOfHolding)
        SuggestPrice();
    // Converts shares into the unit of the form. With a unit of 1000, 3000 becomes 3, while 500 is
    // no whole number of units and leaves the quantity blank. A vol of 0 keeps the usual quantity
    // set before.
    if (const int unit = m_order.GetVolUnit(); order.vol != 0)
        m_units = order.vol > 0 && order.vol % unit == 0 ? std::optional(order.vol / unit) : std::nullopt;
    // The terms above were copied without their setters, so only this call makes them fit each
    // other and fills in price and vol.
    Settle();
    return true;
}

// The account fields are read from the old m_order before the new one replaces it, and m_rights is
// not touched. The usual offset and quantity are looked up afterwards, since they depend on the
// deal type and trade type of the new order.
void COrderDraft::Clear()
{
    const int dealType = COrderUtil::Convert(m_usualTradeType);
    m_order = {.dealType = dealType,
               .tradeType = m_usualTradeType,
               .bs = static_cast<char>(SettingsOf(dealType).defaultSide),
               .orderType = COrderUtil::GetTradeSetOT(dealType),
               .serviceId = m_order.serviceId,
               .accountId = m_order.accountId,
               .accountText = m_order.accountText};
    m_order.offset = GetUsualOffset();
    m_isOrderTypeGiven = m_isOffsetGiven = m_isQuantityGiven = false;
    m_countedUnit = 0;
    m_units = GetUsualUnits();
    StartPriceAfresh();
}

// `symbols` is a copy, so a caller can even pass the draft's own order, which Clear empties before
// the symbols are read. The trade type chosen by the user is kept, but the default side is not.
void COrderDraft::StartWith(COrder symbols)
{
    const int tradeType = m_order.tradeType;
    Clear();
    SetTradeType(tradeType);
    m_order.bs = NyT_BS::None;
    for (const auto& [leg, id] : {std::pair(0, symbols.prodId), {1, symbols.prodId2}})
        SetSymbol(leg, FindSymbol(id));
}

void COrderDraft::NoteDay(bool hasBegun)
{
    if (hasBegun)
        DealMgr()->NoteBegun(m_order);
    else
        m_order.readyDay = 0;
}

// One bit for each group of markets decides whether everything is cleared. Otherwise the given
// terms are dropped first, because that restores the usual quantity, which the ClearQuantity bit
// may then have to remove.
void COrderDraft::ClearAfterOrder(int afterOrderWord)
{
    const int clearsAll = m_order.dealType == NyT_DEAL::SubBrokerage ? AfterOrder::ClearAllSubBrokerage
                          : IsDerivative(m_order)                    ? AfterOrder::ClearAllDerivatives
                                                                     : AfterOrder::ClearAllSecurities;
    if (afterOrderWord & clearsAll)
        return Clear();
    m_order.readyDay = 0;
    DropGivenTerms();
    if (afterOrderWord & AfterOrder::ClearSide)
        m_order.bs = m_order.bs2 = NyT_BS::None;
    if (afterOrderWord & AfterOrder::ClearQuantity)
        m_units.reset();
    // The price of a combination depends on its sides, so it means nothing after the sides were cleared.
    const bool lostMeaning = m_order.tradeType == NyT_TT::OptionCombination && m_order.bs == NyT_BS::None;
    if ((afterOrderWord & AfterOrder::ClearPrice) || lostMeaning)
        SetPrice(std::nullopt);
    if (afterOrderWord & AfterOrder::ResetCondition)
        m_order.cond = NyT_COND::RestOfDay;
    if (afterOrderWord & AfterOrder::ResetOffset)
        m_order.offset = GetUsualOffset();
    Settle();
}

// Drops the terms that came with a clicked holding. They are no choice for further orders, and the quantity could open
// a new position.
void COrderDraft::DropGivenTerms()
{
    // Does not call Settle, so price and vol in m_order are out of date until the caller does.
    m_order.emergingType = 0;
    if (std::exchange(m_isQuantityGiven, false)) {
        m_order.bs = m_order.bs2 = NyT_BS::None;
        m_units = GetUsualUnits();
    }
    // Runs after the side was reset, so that the suggestion fits the new side. SuggestPrice clears
    // m_isPriceGiven itself.
    if (m_isPriceGiven)
        SuggestPrice();
    if (std::exchange(m_isOrderTypeGiven, false))
        m_order.orderType = COrderUtil::GetTradeSetOT(m_order.dealType);
    if (std::exchange(m_isOffsetGiven, false))
        m_order.offset = GetUsualOffset();
}

void COrderDraft::SetAccount(cstr tsid, const AccInfo* account)
{
    m_order.serviceId = tsid;
    m_order.accountId = account ? account->accountId : CString();
    m_order.accountText = account ? account->displayText : CString();
    // Without an account, as after a logout, the rights stay as they were. Otherwise a margin order would become a cash
    // order.
    if (account) {
        m_rights.hasCredit = account->hasCredit;
        m_rights.mayOrderSecurities = account->mayOrderSecurities;
    }
    // An account without credit no longer offers Margin or Short, so an order of that type falls
    // back to the first choice here.
    Settle();
}

void COrderDraft::SetSymbol(int leg, const SharedAttr& symbol)
{
    const std::array before = {m_order.prodId, m_order.prodId2};
    CString nearId, farId;
    // The id of a spread names two months, which fill both legs whatever `leg` is.
    if (symbol && Takes(*symbol) && COrderUtil::FutureMID2TwoID(symbol->id, nearId, farId)) {
        PutSymbol(0, FindSymbol(nearId));
        PutSymbol(1, FindSymbol(farId));
    } else {
        PutSymbol(leg, symbol && Takes(*symbol) ? symbol : nullptr);
    }
    // Entering the same product again must not discard the quantity and price that the user has
    // typed.
    if (before == std::array{m_order.prodId, m_order.prodId2})
        return;
    m_order.readyDay = 0;
    DropGivenTerms();
    m_units = GetUsualUnits();
    StartPriceAfresh();
}

// If the change turns the price from a sum of the legs into a difference, or back, even a typed
// price loses its meaning and is replaced. Buy and Buy changed to Buy and Sell is such a case.
// Otherwise only a suggested price follows the side.
void COrderDraft::SetSide(int leg, char side)
{
    const bool addedLegs = AddsLegs();
    (leg == 0 ? m_order.bs : m_order.bs2) = side;
    if (addedLegs != AddsLegs())
        return StartPriceAfresh();
    if (m_isPriceSuggested)
        SuggestPrice();
    Settle();
}

void COrderDraft::SetTradeType(int tradeType)
{
    m_order.tradeType = tradeType;
    KeepAmong(m_order.tradeType, GetTradeTypes());
    if (!m_price)
        SuggestPrice();
    Settle();
}

void COrderDraft::SetOrderType(int orderType)
{
    m_order.orderType = orderType;
    m_isOrderTypeGiven = false;
    Settle();
}

void COrderDraft::SetOffset(int offset)
{
    m_order.offset = offset;
    m_isOffsetGiven = false;
    Settle();
}

void COrderDraft::SetCondition(int condition)
{
    m_order.cond = static_cast<char>(condition);
    Settle();
}

void COrderDraft::SetPriceType(int priceType)
{
    // SetPrice and StartPriceAfresh call this for orders that may be limit orders already. Without
    // this return, the typed price would be replaced by a suggestion.
    if (priceType == m_order.priceType)
        return;
    const TradeBarSetting broker = DealMgr()->GetTradeBarSetting(m_order.serviceId, m_order.dealType);
    // A market order of derivatives can't have RestOfDay, so its condition may have been forced by
    // Settle. This setting of the broker decides whether going back to Limit also undoes that.
    const bool resets = m_order.cond == NyT_COND::FillOrKill ? broker.limitResetsFok : broker.limitResetsIoc;
    if (IsDerivative(m_order) && m_order.IsMarket() && resets && priceType == NyT_PT::Limit)
        m_order.cond = NyT_COND::RestOfDay;
    m_order.priceType = priceType;
    SuggestPrice();
    Settle();
}

void COrderDraft::SetPrice(std::optional<double> price)
{
    // Must come first, because a change of the price type suggests a price and marks it as
    // suggested. The lines below overwrite both.
    SetPriceType(NyT_PT::Limit);
    m_price = price;
    m_isPriceSuggested = m_isPriceGiven = false;
    Settle();
}

void COrderDraft::SetUnits(std::optional<int> units)
{
    // m_isQuantityGiven stays set, unlike the flags in SetOrderType and SetOffset. A holding's
    // quantity that the user has corrected is thus still dropped together with its side.
    m_units = units;
    Settle();
}

// Steps the price up or down. If the order has no price in figures, the first step shows the one expected for its price
// type, or the market price.
void COrderDraft::StepPrice(bool up)
{
    if (m_price)
        return SetPrice(FindNextPrice(m_order, *m_price, up).value_or(*m_price));
    // The expected price is computed before SetPrice makes this a limit order, so GetExpectedPrice
    // still sees the former price type.
    const bool isNamed = m_order.priceType != NyT_PT::Limit && !m_order.IsMarket() && !m_order.prodId.empty();
    SetPrice(isNamed ? COrderUtil::GetExpectedPrice(m_order) : FindMarketPrice(m_order, m_order.GetNetSide()));
}

void COrderDraft::StepUnits(int step)
{
    // A blank quantity counts as 0, so a step of -1 from there gives 1. std::clamp requires that
    // GetMaxVol is at least 1.
    SetUnits(std::clamp(m_units.value_or(0) + step, 1, m_order.GetMaxVol()));
}

void COrderDraft::PutSymbol(int leg, const SharedAttr& symbol)
{
    (leg == 0 ? m_order.prodId : m_order.prodId2) = symbol ? symbol->id : CString();
    (leg == 0 ? m_order.prodName : m_order.prodName2) = symbol ? symbol->name : CString();
}

void COrderDraft::StartPriceAfresh()
{
    SetPriceType(NyT_PT::Limit);
    // Needed although SetPriceType suggests a price, too: it returns early if the order was a
    // limit order already.
    SuggestPrice();
    Settle();
}

// Changes only m_price and its flags, so callers must run Settle afterwards to update
// m_order.price. If the last price is wanted but the order has no market of its own, the price for
// the order's side is used instead.
void COrderDraft::SuggestPrice()
{
    const char side = m_order.GetNetSide();
    const int wanted = SettingsOf(m_order.dealType).barPrice;
    if (wanted == CTPSettingType::Last && HasMarketOfItsOwn(m_order))
        m_price = FindMarketPrice(m_order, NyT_BS::None);
    else
        m_price = FindMarketPrice(m_order, wanted == CTPSettingType::OwnSide ? COrderUtil::Opposite(side) : side);
    m_isPriceSuggested = true;
    m_isPriceGiven = false;
}

int COrderDraft::GetUsualOffset() const
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const auto offset = settings && IsDerivative(m_order) ? settings->safety.GetDefaultOffset() : std::nullopt;
    return offset.value_or(NyT_OFFSET::Automatic);
}

// A setting of 0 or less means no default, and the quantity starts blank.
std::optional<int> COrderDraft::GetUsualUnits() const
{
    const CTPSettingType settings = SettingsOf(m_order.dealType);
    const int units = m_order.IsOddLot() ? settings.defaultShares : settings.defaultPieces;
    return units > 0 ? std::optional(units) : std::nullopt;
}

void COrderDraft::Settle()
{
    // If the new order can't have this price type, its price must not become that of a limit order.
    if (std::ranges::count(GetPriceTypes(), m_order.priceType) == 0) {
        m_order.priceType = NyT_PT::Limit;
        m_price.reset();
    }
    // Only limit orders have a price in figures, so a suggestion made for another price type is
    // removed here.
    if (m_order.priceType != NyT_PT::Limit)
        m_price.reset();
    // The price type has to be settled before this, because the possible conditions depend on
    // whether this is a market order.
    KeepAmong(m_order.cond, GetConditions());
    KeepAmong(m_order.orderType, GetOrderTypes());
    KeepAmong(m_order.offset, GetOffsets());
    m_order.price = GetPrice().value_or(0);
    // 100 shares must not become 100 lots: some foreign stocks are ordered in shares, others in lots.
    if (!m_order.prodId.empty()) {
        const int unit = m_order.GetVolUnit();
        // Remembers the new unit and tests the former one in a single step. For the first product
        // the former unit is 0, so the default quantity stays.
        if (std::exchange(m_countedUnit, unit) == 1 && unit > 1)
            m_units.reset();
    }
    // Multiplied in 64 bits, since the product may not fit into an int. 3,000,000 units of 1000
    // shares make 3,000,000,000, which is too large, so vol becomes 0 like a missing quantity.
    const std::int64_t shares = std::int64_t{m_units.value_or(0)} * m_order.GetVolUnit();
    m_order.vol = std::in_range<int>(shares) ? static_cast<int>(shares) : 0;
}

// The quantity is not looked at: an order with a vol but neither side nor price still counts.
bool IsMereSymbol(const COrder& order)
{
    return order.GetNetSide() == NyT_BS::None && order.price == 0 && !order.IsMarket();
}

// Compares leg by leg, so the same two products in reverse order are not the same.
bool HasSameSymbols(const COrder& first, const COrder& second)
{
    return EqualsNoCase(first.prodId, second.prodId) && EqualsNoCase(first.prodId2, second.prodId2);
}

bool HasSameTerms(const COrder& first, const COrder& second)
{
    // std::tie holds references, so no strings are copied. Prices must be exactly equal, and
    // readyDay and the product names play no part.
    const auto termsOf = [](const COrder& order) {
        return std::tie(order.accountId, order.prodId, order.prodId2, order.bs, order.bs2, order.tradeType,
                        order.orderType, order.offset, order.cond, order.priceType, order.price, order.vol);
    };
    return termsOf(first) == termsOf(second);
}

bool MayBeginDay(int quoteEvent)
{
    return quoteEvent == NyDEvent::ServerTime || quoteEvent == NyDEvent::Sunrise
           || quoteEvent == NyDEvent::SystemStatus;
}
