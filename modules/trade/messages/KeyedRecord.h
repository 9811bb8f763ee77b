// How a pushed record is written: a head and a body of numbered fields.
#pragma once

namespace KeyedRecord {

constexpr char endOfHead = '\x05', endOfNumber = '\x06', endOfField = '\x07';

enum HeadTag : int { Kind = 1, MessageId = 3, MessageKey = 4, ContentType = 5 };

// The numbers of the fields in the body of an order or fill report.
enum Tag : int {
    Code = 1,
    Account = 4,
    TradeType = 5,
    OrderType = 6,
    PriceType = 7,
    Side = 8,
    Symbol = 9,
    Leg1 = 10,
    Leg2 = 11,
    ProductClass = 12,
    Condition = 13,
    Offset = 14,
    Leg1Side = 15,
    Leg2Side = 16,
    Price = 18,
    Leg1Price = 19,
    Leg2Price = 20,
    SecondPrice = 21,
    Quantity1 = 22,
    Quantity2 = 23,
    Changed = 24,
    Filled = 25,
    Further = 26,
    OrderNo = 27,
    Date = 30,
    Time = 31,
    Reason = 32,
    Unit = 33,
    Silence = 35,
    Remark = 37,
    Currency = 42,
    PreciseTime = 59,
    EmergingType = 1001,
};

}  // namespace KeyedRecord
