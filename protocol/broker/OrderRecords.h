// Orders, fills and positions as the trade proxy takes and gives them. Products are trade codes ("2330"),
// quantities shares or contracts, trade types NyTP_TTType, sides NyTP_Side, dates yyyymmdd and times hhmmss.
#pragma once

#include "protocol/broker/LoginRecords.h"

// The terms of an order. With two legs, `price` is the sum of both prices when the sides are equal, else the second
// price minus the first. The buyer of the second leg pays `price`, its seller receives it.
struct NyTP_ORDER_TERMS {
    int tradeType = NyT_TT::WholeLots;
    int orderType = NyT_OT::Cash;
    CString product, product2;
    int side = NyTP_Side::None, side2 = NyTP_Side::None;
    int priceType = NyT_PT::Limit;
    double price = 0;
    int offset = NyT_OFFSET::Automatic;
    char cond = NyT_COND::RestOfDay;
    int tradeDate = 0;
    bool isPreOrder = false;
    CString orderNo, oid, cid;
    CString brokerId;  // the market maker that the order goes to; for emerging stocks only
    // for emerging stocks how they are paid for; for sub-brokerage the currency of payment, a NyT_PAY
    int payType = 0;
    CString currency;  // for sub-brokerage only
    int session = 0;   // for futures and options: 1 in the evening

    bool operator==(const NyTP_ORDER_TERMS&) const = default;
};

// The keys of an order: one by its order number and one by its OID, each only if the broker has given it. Records that
// have a key in common are the same order. A number or OID alone is not enough: brokers use them again for another
// product, day or session.
std::vector<CString> OrderKeysOf(cstr accountId, const NyTP_ORDER_TERMS& order);

// True if `named` has the OID of the order or, without an OID, its order number. If `named` has a product, it must be the
// order's, too.
bool IsNamed(const NyTP_ORDER_TERMS& order, const NyTP_ORDER_TERMS& named);

struct NyTP_ORDER_ROW : NyTP_ORDER_TERMS {
    NyTP_ACCOUNT_INFO account;
    int qtyShares = 0;
    int qtyCurrent = 0, qtyMatched = 0;  // open and filled quantity of the order that is to be changed
    int newQty = 0;                      // the order's new total quantity, including what is already filled
    double newPrice = 0;
    int qtyOrdered = 0;  // the order's original quantity
};

enum class OrderAction { New = 0, Cancel = 1, Quantity = 2, Price = 3 };

struct NyTP_ORDER_INFO {
    OrderAction action = OrderAction::New;
    std::vector<NyTP_ORDER_ROW> rows;
};

struct NyTP_ORDER_DETAIL {
    int action = DetailAction::New;
    int date = 0, time = 0;
    int quantity = 0;  // ordered, filled or cancelled, depending on `action`
    int qtyCurrent = 0;
    double price = 0;
    std::array<double, 2> legPrices{};  // price of each leg; set only for fills, like the members below
    double amount = 0, fee = 0, tax = 0;
    CString matchId;

    bool operator==(const NyTP_ORDER_DETAIL&) const = default;
};

struct NyTP_QUERYORDER_RECORD : NyTP_ORDER_TERMS {
    CString accountId, source;
    CString productName, productName2;
    int lotSize = 1;
    int qtyOrdered = 0, qtyCancelled = 0, qtyMatched = 0;
    double averagePrice = 0, amount = 0;
    int state = OrderState::Received;
    CString stateText;
    int code = 0;  // the broker's error code, if the order was refused
    CString codeText;
    int actionFlags = 0;
    int createDate = 0, createTime = 0, updateDate = 0, updateTime = 0;
    std::vector<NyTP_ORDER_DETAIL> details;

    // By this key the client's lists know the order. The trade proxy gives it, and it stays when more of the keys that
    // OrderKeysOf makes become known.
    CString key;

    cstr Key() const { return key; }
    bool operator==(const NyTP_QUERYORDER_RECORD&) const = default;
};

struct NyTP_ORDER_RESULT {
    SendState state = SendState::NotSent;
    int code = 0;
    CString text, orderNo, oid;
    std::optional<NyTP_QUERYORDER_RECORD> order = {};  // the order as the broker has told it, if he has accepted
};

// NyTP_QUERYMATCH_RECORD: a fill, with the price of the fill.
struct NyTP_QUERYMATCH_RECORD : NyTP_ORDER_TERMS {
    CString key;  // the key of its order, and behind it the fill's own number or place
    CString accountId, source;
    CString productName, productName2;
    CString matchId;
    int quantity = 0;
    std::array<double, 2> legPrices{};
    double amount = 0, fee = 0, tax = 0;
    int matchDate = 0, matchTime = 0;

    cstr Key() const { return key; }
};

// How far an order has come. Done: it has been filled or cancelled, so nothing of it is open.
enum class OrderStage { Open, Done, Refused };
OrderStage StageOf(int state);  // the stage that the broker's state of an order stands for
OrderStage StageOf(const NyTP_QUERYORDER_RECORD& order);

std::vector<NyTP_QUERYMATCH_RECORD> FillsOf(const NyTP_QUERYORDER_RECORD& order);

struct HoldingSlots {
    int yesterday = 0, today = 0, buyOrdered = 0, bought = 0, sellOrdered = 0, sold = 0, extra = 0;

    bool operator==(const HoldingSlots&) const = default;
};

namespace HoldingGroup {
enum : int { Custody, Margin, Short, Odd, Count };
}

struct NyTP_HOLDING {
    int tradeType = NyT_TT::WholeLots;
    CString product, productName;
    std::array<HoldingSlots, HoldingGroup::Count> groups;
    double cost = 0, price = 0, amount = 0;
    CString currency;  // for sub-brokerage only

    bool operator==(const NyTP_HOLDING&) const = default;
};

// An open position in one contract, or in a pair of contracts that were opened together. Both legs of a pair have the
// same quantity.
struct NyTP_TFX_QUERYOI_REC {
    int tradeType = NyT_TT::Futures;
    CString product, productName;
    int side = NyTP_Side::None;
    int quantity = 0;
    double averagePrice = 0, price = 0, gain = 0, deposit = 0;

    CString product2, productName2;
    int side2 = NyTP_Side::None;
    double averagePrice2 = 0, price2 = 0, gain2 = 0, deposit2 = 0;

    bool operator==(const NyTP_TFX_QUERYOI_REC&) const = default;
};

// Splits each pair of contracts into two positions.
std::vector<NyTP_TFX_QUERYOI_REC> LegsOf(const std::vector<NyTP_TFX_QUERYOI_REC>& positions);
