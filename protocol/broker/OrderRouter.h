#pragma once

#include "platform/core/String.h"

#include <functional>

struct AccountUpdate;

struct TORParamVerify {
    CString account;
    CString userId, password;
};

namespace TORStatus {
enum : int {
    Unknown = 0,
    Good = 6,
    UnknownAccount = 7,
    WrongPassword = 8,
    NoRight = 9,
    Locked = 10,
    NoRightToAccount = 12
};
}

// Lets a sales user follow the orders of his customers.
class IOrderRouter {
public:
    // Receives the customers' reports, beginning with the whole day of each account. Called on any thread, one call at
    // a time; must not call the IOrderRouter back.
    using Follower = std::function<void(cstr accountNumber, const AccountUpdate& update)>;

    virtual ~IOrderRouter() = default;  // the Follower is not called after the destructor

    virtual std::vector<CString> AccountNumbers() const = 0;      // seven digits each
    virtual int Verify(const TORParamVerify& request) const = 0;  // a TORStatus
};
