#pragma once

#include "platform/core/Array.h"
#include "platform/windows/Cursor.h"
#include "protocol/broker/OrderRecords.h"

class IAttrSet;

// AUTH_OPTION: what SendOrder does with the orders.
namespace AUTH_OPTION {
enum : int {
    New = 0,
    Cancel = 1,
    ChangeQuantity = 2,
    Subscribe = 3,
    CancelOne = 5,
    CancelOverseas = 6,
    ChangePrice = 13,
    ChangeStockPrice = 14
};
}

namespace OrderStatus {
enum : int { Accepted = 0x01, ReadAfterSend = 0x02, TradingPause = 0x08, BeingChecked = 0x10, Refused = 0x80 };
}

enum ORDER_CHECK_ERROR : int {
    ORDER_VALID = 1,
    ORDER_NO_SIDE = -1,
    ORDER_BAD_PRODUCT = -2,
    ORDER_NO_PRICE = -3,
    ORDER_OFF_GRID = -4,
    ORDER_OUTSIDE_LIMITS = -5,
    ORDER_NO_ACCOUNT = -6,
    ORDER_BAD_TRADE_TYPE = -7,
    ORDER_BAD_CONDITION = -8,
    ORDER_UNSAFE = -9,
    ORDER_BAD_QUANTITY = -11,
    ORDER_BROKEN_UNIT = -12,
    ORDER_UNANSWERED = -13,  // the order was sent without an answer, and may be live
    ORDER_NOT_CHANGEABLE = -14,
    ORDER_WRONG_SIGN = -15,  // the sign of a difference of two options is wrong
    ORDER_ENDED = -16,       // the contract has had its last trading day
};

namespace StateClass {
enum : int { Sound = 1, Failed = -1 };
}

// OrderReportData: what a report that the broker has pushed says beyond the order itself, such as its code.
struct OrderReportData {
    int code = 0;   // a ReportCode
    int flags = 0;  // ReportFlag bits
    CString codeText, link;
    CString account;  // the account, as the report writes it
    std::array<CString, 3> texts;
    int quantityChange = 0, furtherQuantity = 0;
    CTime displayUntil;
    bool isMarked = false;
};

// An order, fill, holding or report, as the trade windows use it. Products are symbol IDs ("2330.TW"). Quantities count
// shares or contracts, never lots.
struct COrder {
    static constexpr int miniTradeTag = 1002;

    // What is ordered
    int dealType = NyT_DEAL::Securities;
    int tradeType = NyT_TT::WholeLots;
    char bs = NyT_BS::None;
    int orderType = NyT_OT::Cash;
    int priceType = NyT_PT::Limit;
    int offset = NyT_OFFSET::Automatic;
    char cond = NyT_COND::RestOfDay;
    // For two legs: the sum of both prices if the sides are equal, else the second price minus the first
    double price = 0;
    double userPrice = 0;  // price at which a touch order fires
    double realPrice = 0;  // the market's price
    int vol = 0;
    CString prodId, prodName;

    // The order's exchange and currency, with the names and numbers that the broker's configuration gives them
    CString exchangeCode, exchangeName;
    int marketNumber = -1, marketSubNumber = 0, marketClass = 0;
    CString currencyCode, currencyName;
    int emergingType = 0;  // 1: less than one lot of an emerging stock, counted in shares

    // The second leg of a combination. A futures spread without `bs2` is bought or sold as a whole, and `bs` is the
    // side of its second leg.
    CString prodId2, prodName2;
    char bs2 = NyT_BS::None, combinationSide = NyT_BS::None;
    double price2 = 0;
    int offset2 = NyT_OFFSET::Automatic;

    // The account and the source. The trade key is not stored here: SendOrder takes it from the logged-in account.
    CString serviceId, accountId, accountText;
    CString brokerId, brokerName;
    int payType = 0;
    CString sourceCode;  // from where the order was sent, such as by a touch order (OrderSource); empty: by hand

    // The ID with which the order was last sent, and what became of it. Each sending has an ID of its own.
    CString cid;
    int sending = 0;  // number that COrdersUnderWay gave to the last sending, change or cancel of this order
    SendState sendState = SendState::NotSent;
    int status = 0;  // OrderStatus bits
    int resultCode = 0;
    CString resultText;
    int tradeDate = 0, session = 0;
    int marketDay = 0;  // trading day on which it reaches the market; after the close, the one after `tradeDate`
    int readyDay = 0;   // `marketDay` when the user began the order; 0: unknown
    bool isPreOrder = false;
    std::optional<CRestingPointer> pointerAtSending;  // set by SendOrder, if the user has sent the order from a window

    // What the broker has reported about the order. To change an order, set `vol` to its new total quantity, or `price`
    // to its new price.
    CString orderNo, oid, orderKey, matchId;
    int matchVol = 0, cancelVol = 0, curVol = 0;
    double matchPrice = 0, amount = 0, fee = 0, tax = 0;
    int actionFlags = 0;
    int stateClass = StateClass::Sound, state = 0;
    CString stateText;
    int code = 0;  // why the order has failed
    CString codeText;
    CTime createTime, updateTime, confirmTime;
    int milliseconds = 0;  // the part of `updateTime` below a second; only in pushed reports
    OrderReportData report;

    // Only for holdings and open positions
    std::array<HoldingSlots, HoldingGroup::Count> holdings;
    double cost = 0, gain = 0, deposit = 0;

    // Used by lists of orders only: for example, whether the user has ticked the order
    bool isTicked = false;
    bool limitFollowsSide = false;  // the day's limit price stands for a market order, so it changes with the side
    CString bucketKey;
    int rowIndex = -1;
    std::optional<int> linkMode;
    int viewIndex = 0;

    // Checks the order against the current market.
    ORDER_CHECK_ERROR IsValid(int auth = AUTH_OPTION::New) const;
    bool CheckVolValid() const;
    int GetVolUnit() const;  // shares in a lot on the screen
    int GetVolStep() const;  // smallest change of the quantity: a lot, or 1 share if the order is not in whole lots
    int GetMaxVol() const;   // highest quantity, counted in GetVolUnit

    double CalcPricePT4HK() const;  // the price at which the order would be filled at once, such as the best ask

    int GetTradeType() const;  // `tradeType`, or the usual type for `dealType` if none was chosen
    bool HasTwoLegs() const;
    bool IsOddLot() const;
    bool IsMarket() const;
    bool MatchesAfterClose() const;  // true: filled after the close, at the closing price or with odd shares
    bool HasEnded() const;           // true: no new order for this contract can be filled any more
    std::pair<char, char> GetLegSides() const;
    char GetNetSide() const { return HasTwoLegs() ? GetLegSides().second : bs; }  // for two legs the side of the second
    // True while the user may be waiting for the answer to this order. Otherwise windows must not change what they
    // show, because his next click may be aimed at it.
    bool IsAwaited() const { return pointerAtSending && pointerAtSending->IsResting(); }

    CString FormatSymbolString() const;  // the product's name; of two legs both, with their sides
    void ResetNewOrderResData();

    // Converts to and from an "Order" element with the values for order entry. A failed ReadXML changes nothing.
    CString GetXML() const;
    bool ReadXML(cstr xml);
    void Save(IAttrSet& set) const;
    bool Load(const IAttrSet& set);

    // The Import functions replace all values except `serviceId`. The caller must set `accountText`.
    bool ImportQueryResData(const NyTP_QUERYORDER_RECORD& record);
    bool ImportMatchResData(const NyTP_QUERYMATCH_RECORD& record);
    bool ImportStockHoldingRec(const NyTP_HOLDING& record);
    bool ImportHKHoldingRec(NyTP_HOLDING record);
    bool ImportFutOptQueryOIData(const NyTP_TFX_QUERYOI_REC& record);
};

using OrderArray = CArray<COrder*>;  // does not own the orders
