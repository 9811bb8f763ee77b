// Turns the trade proxy's orders into the rows that the plug-in sends.
#pragma once

#include "protocol/broker/OrderRecords.h"
#include "protocol/plugin/TSObj.h"

#include <span>

// The broker's numbers for trade types. Futures and options have a table of their own.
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

// Makes a request from rows of one account. Only new orders and cancels can have several rows. nullopt when a value
// cannot be converted exactly, such as shares that are no whole lots.
std::optional<PluginOrders> ToPluginOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows);

// The text that the user signs for those rows.
CString SignedTextOf(OrderAction action, std::span<const NyTP_ORDER_ROW> rows);

std::optional<int> LotSizeOf(cstr tradeCode);
