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

// A sales user's connection to the orders of customers.
class IOrderRouter {
public:
    // Gets the whole day first. One call at a time, on any thread; it must not call back.
    using Follower = std::function<void(cstr accountNumber, const AccountUpdate& update)>;

    virtual ~IOrderRouter() = default;  // the follower is not called after it

    virtual std::vector<CString> AccountNumbers() const = 0;      // seven digits each
    virtual int Verify(const TORParamVerify& request) const = 0;  // a TORStatus
};
