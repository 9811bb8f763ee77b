/*
 * Pairs each reason for a refusal with a fixed number, and builds the Answer that carries the
 * number and its text.
 */
#pragma once

#include "simulator/broker/Order.h"

namespace Broker {

// Refusal: why the broker refuses a request. The client gets these numbers.
enum class Refusal {
    // Zero is also the code that Subscribe and CancelSubscription return on success, so no real
    // refusal may use it.
    None = 0,
    NotLoggedIn = 1001,
    UnknownAccount = 1002,
    UnknownProduct = 1003,
    Halted = 1004,
    WrongTradeType = 1005,
    NoSide = 1006,
    BadQuantity = 1007,
    OffGrid = 1008,
    OutsideLimits = 1009,
    BadPriceType = 1010,
    BadCondition = 1011,
    BadCredit = 1012,
    NotEnoughCash = 1013,
    NotEnoughMargin = 1014,
    NotEnoughHeld = 1015,
    UnknownOrder = 1016,
    NothingLeft = 1017,
    QuantityMustFall = 1018,
    OutOfService = 1019,
    TakenWithOtherTerms = 1020,
    Expired = 1021,
    BadTrigger = 1022,
    NotOnOffer = 1023,
    AlreadySubscribed = 1024,
    BadAmount = 1025,
    TooLate = 1026,
    NotInHomeMoney = 1027,
};

const char* RefusalText(Refusal refusal);

// Leaves the other fields of the Answer at their defaults, so a refusal carries no id.
inline Answer AnswerOf(Refusal refusal)
{
    Answer answer;
    answer.code = static_cast<int>(refusal);
    answer.text = RefusalText(refusal);
    return answer;
}

}  // namespace Broker
