// Prepared orders in files: in the buckets' own, and in those that the user exports and imports.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Files.h"

namespace pugi {
class xml_node;
}

// nullopt for an element whose codes or numbers no order can have.
std::optional<COrder> ReadStoredOrder(pugi::xml_node element);
void AppendStoredOrder(pugi::xml_node parent, const COrder& order);

// True: the order's account is logged in and its products are listed. Other orders are kept, and not shown until then.
bool IsUsable(const COrder& order);

// True: the order will never be usable again, as with a contract that has expired.
bool IsWithdrawn(const COrder& order);

// Names, markets and account texts are taken from the codes: what a file says of them might mislead.
void CompleteFromCodes(COrder& order);

struct OrdersFile {
    std::vector<COrder> orders;     // usable orders
    std::vector<CString> unlisted;  // texts of those whose product is gone
};

// Reads orders of that BucketType. A file without a usable one, with too many, or with one of an account that is not
// logged in is refused as a whole.
Result<OrdersFile> ReadOrdersFile(const Path& file, int bucketType);
Result<> WriteOrdersFile(const Path& file, const std::vector<COrder>& orders);
