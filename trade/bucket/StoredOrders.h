// Prepared orders in files: in the buckets' own, and in those that the user exports and imports.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Files.h"

namespace pugi {
class xml_node;
}

// Returns nullopt if the element's codes or numbers are invalid.
std::optional<COrder> ReadStoredOrder(pugi::xml_node element);
void AppendStoredOrder(pugi::xml_node parent, const COrder& order);

// Copies only the terms of an order. What became of it, and the numbers that it was sent with, belong to it alone.
COrder AsNewOrder(const COrder& given);

// True when the order's account is logged in and the market's list of products is there. Other orders stay stored but
// hidden. An order whose contract has left the list is shown: without it, the rest of a strategy would be sent alone.
bool IsUsable(const COrder& order);

// True when the order can never be sent again.
bool IsWithdrawn(const COrder& order);

// Fills in names, markets and account texts from the order's codes, because those in a file may be wrong.
void CompleteFromCodes(COrder& order);

struct OrdersFile {
    std::vector<COrder> orders;     // orders that the user can see and send now
    std::vector<CString> unlisted;  // descriptions of orders whose product is no longer listed
};

// Reads a file with orders of one BucketType. The whole file is refused if it has no usable order, too many orders, or
// an order of an account that is not logged in.
Result<OrdersFile> ReadOrdersFile(const Path& file, int bucketType);
Result<> WriteOrdersFile(const Path& file, const std::vector<COrder>& orders);
