// The products to which the user has subscribed, and when they expire.
#pragma once

#include "protocol/login/LoginGrant.h"

// A product from the list that the login brings, or one of its options with a price of its own.
struct CECOrder {
    CString ID, IDList, Display, SubIDList, Cost, SubDisplay, StartDate, EndDate;
    std::vector<CECOrder> options;
};

// Reads the list of products. Returns an empty one if the XML is damaged.
std::vector<CECOrder> ParseProductList(cstr xml);

// Returns the name of the product that a right belongs to, as "name(option)", or an empty text. `id` and `subId` are
// those of the right; an empty `subId` fits all options.
CString GetProductDisplayName(const std::vector<CECOrder>& products, cstr id, cstr subId);

// Returns the first moment at which the right is no longer valid. The right's date is "yyyymmdd" or "yyyymmddhhmm".
std::optional<CTime> ExpiryOf(const LoginRight& right);

// Returns the products that expire within a day, with the number of seconds left.
std::map<CString, std::int64_t> GetSecondsToExpiry(const std::vector<CECOrder>& products,
                                                   const std::vector<LoginRight>& rights, CTime now);
std::vector<CString> GetExpiredNames(const std::vector<CECOrder>& products, const std::vector<LoginRight>& rights,
                                     CTime now);
