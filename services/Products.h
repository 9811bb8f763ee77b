// The products to which the user has subscribed, and which of them run out.
#pragma once

#include "protocol/login/LoginGrant.h"

// A product of the list that the login brings, or one of its price options.
struct CECOrder {
    CString ID, IDList, Display, SubIDList, Cost, SubDisplay, StartDate, EndDate;
    std::vector<CECOrder> options;
};

// The products in the list's order, up to the first entry that can't be read.
std::vector<CECOrder> ParseProductList(cstr xml);

// "name(option)"; empty for a right that belongs to no product. An empty sub-id fits all options.
CString GetProductDisplayName(const std::vector<CECOrder>& products, cstr id, cstr subId);

// The first moment at which the right no longer holds, from "yyyymmdd" or "yyyymmddhhmm".
std::optional<CTime> ExpiryOf(const LoginRight& right);

// The seconds to expiry by the products' names. "Soon" is within a day.
std::map<CString, std::int64_t> GetSecondsToExpiry(const std::vector<CECOrder>& products,
                                                   const std::vector<LoginRight>& rights, CTime now);
std::vector<CString> GetExpiredNames(const std::vector<CECOrder>& products, const std::vector<LoginRight>& rights,
                                     CTime now);
