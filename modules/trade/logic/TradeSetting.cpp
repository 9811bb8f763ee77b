/*
 * Checks stock orders against the user's own limits, answers questions about the settings of each
 * market, and moves all settings to and from an XML file. FindBreach works on facts collected by
 * the helpers above it, which compare expected prices and product lists. Three tables tie names in
 * the file to members, and Load and Save share them, so both directions stay in step. Load starts
 * from the defaults and overwrites only what it finds.
 */
#include "modules/trade/logic/TradeSetting.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

#include <utility>

namespace {

constexpr UINT IDS_MOST_LOTS = 21145;           // 每筆委託股票張數不大於 %d 張
constexpr UINT IDS_MOST_AMOUNT = 21146;         // 每筆委託股票金額不大於 %d 萬元
constexpr UINT IDS_NO_LIMIT_UP = 21147;         // 不用漲停價委託
constexpr UINT IDS_NO_LIMIT_DOWN = 21148;       // 不用跌停價委託
constexpr UINT IDS_NO_MARGIN_PURCHASE = 21149;  // 不用融資委託
constexpr UINT IDS_NO_SHORT_SALE = 21150;       // 不用融券委託
constexpr UINT IDS_EXCLUDED = 21151;            // 此商品在「我不會委託」之列
constexpr UINT IDS_NOT_LISTED = 21152;          // 此商品不在「我只會委託」之列

// The names are those in the user's files: after a renaming, values stored under the old name are
// no longer found. The ranges end at the last enumerator of EntrySurface and OddSurface, so a new
// enumerator needs a wider range.
const SettingsTable<CTradePriceSetting> generalSettings{
    {"EntrySurface", &CTradePriceSetting::entrySurface, Optional, Range{0, 3}},
    {"OddSurface", &CTradePriceSetting::oddSurface, Optional, Range{0, 2}},
    {"AfterSecurities", &CTradePriceSetting::afterSecurities},
    {"AfterFutures", &CTradePriceSetting::afterFutures},
    {"AfterOptions", &CTradePriceSetting::afterOptions},
    {"AfterSubBrokerage", &CTradePriceSetting::afterSubBrokerage},
    {"LoginAlert", &CTradePriceSetting::showsLoginAlert},
    {"PriceToOrder", &CTradePriceSetting::priceToOrder},
    {"SplitOdd", &CTradePriceSetting::splitsOddLots},
    {"TradeBarPaneType", &CTradePriceSetting::tradeBarPaneType},
};

const SettingsTable<CTradeSafeSetting> safetySettings{
    {"StockMask", &CTradeSafeSetting::stockMask},
    {"FuturesMask", &CTradeSafeSetting::futuresMask},
    {"SubBrokerageMask", &CTradeSafeSetting::subBrokerageMask},
    {"WarningMask", &CTradeSafeSetting::warningMask},
    {"MaxUnits", &CTradeSafeSetting::maxUnits},
    {"MaxContracts", &CTradeSafeSetting::maxContracts},
    {"MaxAmount", &CTradeSafeSetting::maxAmount},
    {"Currency", &CTradeSafeSetting::settlementCurrency},
    {"MarginQuota", &CTradeSafeSetting::marginQuota},
    {"ShortQuota", &CTradeSafeSetting::shortQuota},
    {"Bans", &CTradeSafeSetting::bans},
    {"FuturesCondition", &CTradeSafeSetting::futuresCondition},
    {"NoProd", &CTradeSafeSetting::excludedProducts},
    {"UseProd", &CTradeSafeSetting::onlyProducts},
};

// The ranges of clickDirection and barPrice follow their enums, too. The default quantities may be
// 0 but not negative.
const SettingsTable<CTPSettingType> marketSettings{
    {"RTBSType", &CTPSettingType::clickDirection, Optional, Range{0, 2}},
    {"DefBuySell", &CTPSettingType::defaultSide},
    {"DefPieces", &CTPSettingType::defaultPieces, Optional, Range{0, INT32_MAX}},
    {"DefShares", &CTPSettingType::defaultShares, Optional, Range{0, INT32_MAX}},
    {"BarPrice", &CTPSettingType::barPrice, Optional, Range{0, 2}},
};

// Combinations have no entry in `markets`, so they are mapped to the market of their legs. Other
// deal types pass through unchanged.
int MarketOf(int dealType)
{
    if (dealType == NyT_DEAL::FuturesCombination)
        return NyT_DEAL::Futures;
    return dealType == NyT_DEAL::OptionCombination ? NyT_DEAL::Options : dealType;
}

bool Lists(const std::vector<CString>& products, cstr id)
{
    // Case is ignored, so "aapl" matches "AAPL". An empty list contains nothing, which means that
    // OnlyList with an empty list stops every stock order.
    return std::ranges::any_of(products, [&](cstr listed) { return EqualsNoCase(listed, id); });
}

// True when the order has the day's limit price, whether the user typed that price or chose the price type.
bool IsAt(int priceType, const COrder& order)
{
    // The copy differs only in its price type, so both prices are computed for the same product.
    // If the order already has this price type, the two are equal even without a quote.
    COrder atLimit = order;
    atLimit.priceType = priceType;
    // Market and fixed-price orders name no price of their own, so they never count as placed at a
    // limit.
    const bool hasPrice = !order.IsMarket() && order.tradeType != NyT_TT::FixedPrice;
    return hasPrice && std::abs(COrderUtil::GetExpectedPrice(order) - COrderUtil::GetExpectedPrice(atLimit)) < 1e-6;
}

// The price with which the user's limits are checked. Market and fixed-price orders count with the day's upper limit,
// if there is one.
double HighestPriceOf(const COrder& order)
{
    const bool isOpen = order.IsMarket() || order.tradeType == NyT_TT::FixedPrice;
    const double limit =
        isOpen ? COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitUp, .prodId = order.prodId}) : 0;
    // Without an upper limit, the order's own expected price is used. It may be 0, and FindBreach
    // then treats the amount as too high.
    return limit > 0 ? limit : COrderUtil::GetExpectedPrice(order);
}

int BansHitBy(const COrder& order)
{
    // Several bits can be set at once, such as LimitUp and MarginPurchase for a margin purchase at
    // the upper limit. The parentheses are needed because ?: binds more weakly than |.
    return (IsAt(NyT_PT::LimitUp, order) ? CTradeSafeSetting::LimitUp : 0)
           | (IsAt(NyT_PT::LimitDown, order) ? CTradeSafeSetting::LimitDown : 0)
           | (COrderUtil::IsMarginPurchase(order) ? CTradeSafeSetting::MarginPurchase : 0)
           | (COrderUtil::IsShortSale(order) ? CTradeSafeSetting::ShortSale : 0);
}

}  // namespace

CString CTradeSafeSetting::FindBreach(const COrder& order, int ofRules) const
{
    if (COrderUtil::AccountKindOf(order.dealType) != AccountKind::Securities)
        return {};
    // PriceBan and CreditBan each cover two bans. This leaves only those that the user has chosen,
    // so a purchase at the upper limit passes if he has banned only the lower one.
    const int bansHit = bans & BansHitBy(order);
    // Without a quote the price is 0. The order then breaks the limit for amounts, because nobody knows how much it
    // would cost.
    const double price = HighestPriceOf(order);
    // The size of a whole lot is asked for explicitly, because maxUnits counts whole lots whatever
    // the order's trade type.
    const int lot = COrderUtil::GetVolUnit(order.dealType, NyT_TT::WholeLots, order.prodId);
    // All conditions are computed before the masks are applied. Lots are rounded down: with 1,000
    // shares per lot and maxUnits 4, 4,999 shares pass and 5,000 do not. A maxAmount of 50 allows
    // 500,000, so 1,000 shares at 600 break it. The cast to double comes before the
    // multiplication, which would overflow an int from a maxAmount of 214,749 on.
    const struct {
        StockRule rule;
        bool isBroken;
        UINT textId;
        int value = 0;
    } rules[] = {
        {MaxUnits, !order.IsOddLot() && order.vol / lot > maxUnits, IDS_MOST_LOTS, maxUnits},
        {MaxAmount, price <= 0 || price * order.vol > static_cast<double>(maxAmount) * amountUnit, IDS_MOST_AMOUNT,
         maxAmount},
        {PriceBan, (bansHit & LimitUp) != 0, IDS_NO_LIMIT_UP},
        {PriceBan, (bansHit & LimitDown) != 0, IDS_NO_LIMIT_DOWN},
        {CreditBan, (bansHit & MarginPurchase) != 0, IDS_NO_MARGIN_PURCHASE},
        {CreditBan, (bansHit & ShortSale) != 0, IDS_NO_SHORT_SALE},
        {ExcludedList, Lists(excludedProducts, order.prodId), IDS_EXCLUDED},
        {OnlyList, !Lists(onlyProducts, order.prodId), IDS_NOT_LISTED},
    };
    for (const auto& rule : rules) {
        // A rule counts only if the user has switched it on and the caller asks for it. The first
        // broken one in table order supplies the text.
        if ((stockMask & ofRules & rule.rule) && rule.isBroken)
            return Format(LoadString(rule.textId), rule.value);
    }
    return {};
}

std::optional<int> CTradeSafeSetting::GetDefaultOffset() const
{
    // The rule must be switched on and at least one of the two conditions set. If both are,
    // Automatic wins.
    if (!(futuresMask & DefaultOffset) || !(futuresCondition & (Automatic | DayTrade)))
        return std::nullopt;
    return futuresCondition & Automatic ? NyT_OFFSET::Automatic : NyT_OFFSET::DayTrade;
}

CTPSettingType* CTradePriceSetting::GetTPSettingType(int dealType)
{
    // Removing const is allowed here because the object itself is not const. The pointer leads
    // into `markets`, so it should not be kept across Init or TakePersonal, which assign the whole
    // map.
    return const_cast<CTPSettingType*>(std::as_const(*this).GetTPSettingType(dealType));
}

const CTPSettingType* CTradePriceSetting::GetTPSettingType(int dealType) const
{
    // find is used because operator[] would add an entry for an unknown deal type, and Save would
    // then write it.
    const auto found = markets.find(MarketOf(dealType));
    return found != markets.end() ? &found->second : nullptr;
}

int CTradePriceSetting::GetAfterOrderWord(int dealType) const
{
    switch (MarketOf(dealType)) {
    case NyT_DEAL::Futures: return afterFutures;
    case NyT_DEAL::Options: return afterOptions;
    case NyT_DEAL::SubBrokerage: return afterSubBrokerage;
    // Emerging stocks and unknown deal types share the word for securities.
    default: return afterSecurities;
    }
}

void CTradePriceSetting::SetSkipsConfirmation(bool skips)
{
    // Switching on sets only 0x0400, but switching off must also clear the older bit 0x0001, or
    // SkipsConfirmation would stay true. The other bits remain: 0x0101 becomes 0x0501 when
    // switched on and 0x0100 when switched off.
    for (int* word : {&afterSecurities, &afterFutures, &afterOptions, &afterSubBrokerage})
        *word = skips ? *word | AfterOrder::NoConfirmation : *word & ~AfterOrder::AnyNoConfirmation;
}

void CTradePriceSetting::TakePersonal(const CTradePriceSetting& person)
{
    using Setting = CTradePriceSetting;
    // Only the confirmation bits come from `person`; what is cleared after an order stays as it is
    // here. For example, 0x0100 here and 0x0402 there give 0x0500.
    for (int Setting::*word :
         {&Setting::afterSecurities, &Setting::afterFutures, &Setting::afterOptions, &Setting::afterSubBrokerage})
        this->*word = (this->*word & ~AfterOrder::AnyNoConfirmation) | (person.*word & AfterOrder::AnyNoConfirmation);
    safety = person.safety;
    markets = person.markets;
    oddSurface = person.oddSurface;
    splitsOddLots = person.splitsOddLots;
}

CTradePriceSetting CTradePriceSetting::Load(const Path& file)
{
    CTradePriceSetting settings;
    CXmlDoc document;
    if (!document.LoadSettingsFile(file))
        return settings;
    const auto root = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read);
    generalSettings.Load(settings, *root);
    // A file without this element leaves the safety settings at their defaults, with all masks 0,
    // so no limit applies.
    if (const auto stored = root->GetChild("Safety"))
        safetySettings.Load(settings.safety, *stored);
    // The loop runs over the default markets, so entries in the file for other deal types are
    // ignored and markets missing there keep their defaults.
    for (auto& [dealType, market] : settings.markets) {
        if (const auto stored = root->GetKeyedChild("Market", "Deal", dealType))
            marketSettings.Load(market, *stored);
    }
    return settings;
}

bool CTradePriceSetting::Save(const Path& file) const
{
    const CXmlDoc document("TradeSetting");
    const auto root = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    generalSettings.Save(*this, *root);
    safetySettings.Save(safety, *root->GetChild("Safety"));
    // The deal type is written as the key "Deal", by which Load finds each market again.
    for (const auto& [dealType, market] : markets)
        marketSettings.Save(market, *root->GetKeyedChild("Market", "Deal", dealType));
    return document.SaveSettingsFile(file);
}
