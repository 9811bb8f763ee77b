// Turns the trade proxy's orders into the rows that the plug-in sends.
#pragma once

#include "protocol/broker/OrderRecords.h"
#include "protocol/plugin/TSObj.h"

#include <span>

// The pages number trade types in their own way; futures and options have a product type.
constexpr std::pair<int, int> pageTradeTypes[] = {{NyT_TT::WholeLots, 0},
                                                  {NyT_TT::OddAfterHours, 1},
                                                  {NyT_TT::FixedPrice, 2},
                                                  {NyT_TT::Emerging, 5},
                                                  {NyT_TT::OddInSession, 7}};
constexpr std::pair<int, int> pageProductTypes[] = {
    {NyT_TT::Futures, 0}, {NyT_TT::Options, 1}, {NyTP_TTType::OptionCombination, 2}, {NyT_TT::FuturesSpread, 3}};
constexpr std::string_view conditionsByCode = "RFI";

struct PluginOrders {
    int marketType = 0, command = 0;
    Ts::RowList rows;
    Ts::RowTagList tags;
};

// PluginOrders: a request. All rows are of one account, and only new orders and cancels may be several. Empty when a
// row can't be put exactly, such as shares that make no whole lots.
std::optional<PluginOrders> ToPluginOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows);

// The text that the user signs for those rows.
CString SignedTextOf(OrderAction action, std::span<const NyTP_ORDER_ROW> rows);

std::optional<int> LotSizeOf(cstr tradeCode);
