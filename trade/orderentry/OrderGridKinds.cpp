/*
 * Describes the eight multi-order views as constant data: four markets, each in two editions, with
 * the columns of each view from left to right. COrderRow makes one cell per column in the same
 * order, so a position in a column list is also the index of the cell in the row. Code that needs
 * a certain term asks FindItem for its position, since the lists differ.
 */
#include "trade/orderentry/OrderGridKinds.h"

#include "trade/bucket/BucketTabItem.h"

namespace {

using enum OrderField;

constexpr UINT IDD_ORDER_LIST = 402, IDD_ORDER_LIST_BY_ACCOUNT = 422, IDD_OVERSEAS_LIST_BY_ACCOUNT = 423;

// clang-format off
constexpr OrderColumn TradeColumnsM[] = {
    {Tick, 37500}, {Delete, 37508}, {Account, 37502}, {TradeType, 37517}, {OrderType, 37503}, {Side, 37504},
    {Product, 37505}, {Last, 37519}, {Volume, 37506}, {Price, 37520}, {Send, 37518}};

constexpr OrderColumn TradeColumnsMFutOpt[] = {
    {Tick, 37500}, {Delete, 37508}, {Account, 37502}, {Side, 37504}, {Product, 37515}, {ChangeProduct, 38124},
    {Last, 37519}, {Volume, 37512}, {Price, 37520}, {Offset, 37513}, {Condition, 37514}, {Send, 37518}};

// Has no column for condition, settlement or long-lived orders; COrderRow::GetProductTexts adds
// such terms to the product's text instead.
constexpr OrderColumn TradeColumnsMHK[] = {
    {Tick, 37500}, {DeleteAndSend, 37508}, {Account, 37502}, {Side, 37504}, {OrderType, 37579}, {Product, 37515},
    {Last, 37509}, {Volume, 37553}, {Price, 37507}, {Currency, 37511}};

constexpr OrderColumn TradeColumnsMEmerge[] = {
    {Tick, 37500}, {Delete, 37508}, {Account, 37502}, {UnitKind, 37517}, {OrderTypeText, 37525}, {Side, 37504},
    {Product, 37515}, {Last, 37509}, {Volume, 37523}, {Price, 37524}, {MarketMaker, 51167}, {Send, 37518}};

// The trade type is plain text here, so it can't be edited in this view, unlike in TradeColumnsM.
constexpr OrderColumn TradeColumnsHVM[] = {
    {Tick, 37500}, {DeleteAndSend, 37508}, {Account, 37502}, {TradeTypeText, 37517}, {OrderType, 37503},
    {SellFirst, 51323}, {Side, 37504}, {Product, 37505}, {Last, 37519}, {Volume, 51387}, {Price, 37507},
    {Condition, 51107}};

constexpr OrderColumn TradeColumnsHVMFutOpt[] = {
    {Tick, 37500}, {DeleteAndSend, 37508}, {Account, 37502}, {Side, 37504}, {Product, 39016}, {Last, 51157},
    {Volume, 39014}, {Price, 51128}, {Offset, 37513}, {Condition, 37514}};

constexpr OrderColumn TradeColumnsHVMHK[] = {
    {Tick, 37500}, {DeleteAndSend, 51124}, {Account, 51125}, {Side, 37504}, {Market, 51212}, {Product, 51166},
    {Last, 51138}, {Volume, 37553}, {Price, 51128}, {Currency, 51154}, {Settlement, 37521}, {LongLived, 37516}};

constexpr OrderColumn TradeColumnsHVMEmerge[] = {
    {Tick, 37500}, {DeleteAndSend, 37508}, {Account, 37502}, {UnitKind, 37517}, {OrderTypeText, 37525}, {Side, 37504},
    {Product, 37515}, {Last, 37509}, {Volume, 37523}, {Price, 37524}, {MarketMaker, 51167}};

// Each view needs the columns Tick and Last, because COrderRow uses their positions without
// testing for -1. The spans point to the arrays above, which exist as long as the program runs.
constexpr OrderGridKind kinds[] = {
    {"CViewTradeM",          IDD_ORDER_LIST,               TRADE_TYPE::Securities,   BucketType::Securities,   ViewEdition::First,  TradeColumnsM},
    {"CViewTradeMFutOpt",    IDD_ORDER_LIST,               TRADE_TYPE::Futures,      BucketType::Derivatives,  ViewEdition::First,  TradeColumnsMFutOpt},
    {"CViewTradeMHK",        IDD_ORDER_LIST,               TRADE_TYPE::SubBrokerage, BucketType::SubBrokerage, ViewEdition::First,  TradeColumnsMHK},
    {"CViewTradeMEmerge",    IDD_ORDER_LIST_BY_ACCOUNT,    TRADE_TYPE::Emerging,     BucketType::Emerging,     ViewEdition::First,  TradeColumnsMEmerge},
    {"CViewHVMTradeM",       IDD_ORDER_LIST_BY_ACCOUNT,    TRADE_TYPE::Securities,   BucketType::Securities,   ViewEdition::Second, TradeColumnsHVM},
    {"CViewHVMTradeMFutOpt", IDD_ORDER_LIST_BY_ACCOUNT,    TRADE_TYPE::Futures,      BucketType::Derivatives,  ViewEdition::Second, TradeColumnsHVMFutOpt},
    {"CViewHVMHKTradeM",     IDD_OVERSEAS_LIST_BY_ACCOUNT, TRADE_TYPE::SubBrokerage, BucketType::SubBrokerage, ViewEdition::Second, TradeColumnsHVMHK},
    {"CViewHVMTradeMEmerge", IDD_ORDER_LIST_BY_ACCOUNT,    TRADE_TYPE::Emerging,     BucketType::Emerging,     ViewEdition::Second, TradeColumnsHVMEmerge},
};
// clang-format on

}  // namespace

int OrderGridKind::FindItem(OrderField field) const
{
    // Price, for example, is item 9 in TradeColumnsM but 10 in TradeColumnsHVM.
    const auto found = std::ranges::find(columns, field, &OrderColumn::field);
    return found != columns.end() ? static_cast<int>(found - columns.begin()) : -1;
}

std::span<const OrderGridKind, orderGridKindCount> GetOrderGridKinds()
{
    // The span has a fixed size, so adding a view without raising orderGridKindCount doesn't
    // compile.
    return kinds;
}
