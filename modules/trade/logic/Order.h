#pragma once

#include "platform/core/Array.h"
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
    ORDER_UNANSWERED = -13,  // the last sending of this order may be live
    ORDER_NOT_CHANGEABLE = -14,
    ORDER_WRONG_SIGN = -15,  // the sign of a difference of two options is wrong
};

namespace StateClass {
enum : int { Sound = 1, Failed = -1 };
}

// OrderReportData: the part of a pushed report that is not its order. Its time is the order's `updateTime`.
struct OrderReportData {
    int code = 0;   // a ReportCode
    int flags = 0;  // ReportFlag bits
    CString codeText, link;
    CString account;  // the account in the words of the report
    std::array<CString, 3> texts;
    int quantityChange = 0, furtherQuantity = 0;
    CTime displayUntil;
    bool isMarked = false;
};

// An order, a fill, a holding or a report, as the trade windows pass it around.
// Products are quote ids ("2330.TW"); every quantity counts shares or contracts, never lots.
struct COrder {
    static constexpr int miniTradeTag = 1002;

    // Terms of the order
    int dealType = NyT_DEAL::Securities;
    int tradeType = NyT_TT::WholeLots;
    char bs = NyT_BS::None;
    int orderType = NyT_OT::Cash;
    int priceType = NyT_PT::Limit;
    int offset = NyT_OFFSET::Automatic;
    char cond = NyT_COND::RestOfDay;
    double price = 0;      // two legs: their sum when the sides are alike, else the second minus the first
    double userPrice = 0;  // price at which a touch order fires
    double realPrice = 0;  // the market's price
    int vol = 0;
    CString prodId, prodName;

    // Market of the order, from the broker's configuration
    CString exchangeCode, exchangeName;
    int marketNumber = -1, marketSubNumber = 0, marketClass = 0;
    CString currencyCode, currencyName;
    int emergingType = 0;

    // The second leg. A futures spread without its side is bought or sold as a whole, by `bs`.
    // A cancel or change takes the legs as they were imported.
    CString prodId2, prodName2;
    char bs2 = NyT_BS::None, combinationSide = NyT_BS::None;
    double price2 = 0;
    int offset2 = NyT_OFFSET::Automatic;

    // By whom. The trade key is not kept here: SendOrder takes it from the account that is logged in.
    CString serviceId, accountId, accountText;
    CString brokerId, brokerName;
    int payType = 0;
    CString sourceCode;  // an OrderSource; empty: by hand
    int sourceTag = 0;   // miniTradeTag, or the window's own

    // The last sending. Only SendOrder writes the CID.
    CString cid;
    SendState sendState = SendState::NotSent;
    bool keepsCid = false;  // the broker had no trace of it: a late first copy and the next one count as one order
    int status = 0;         // OrderStatus bits
    int resultCode = 0;
    CString resultText;
    int tradeDate = 0, session = 0;
    bool isPreOrder = false;

    // At the broker. A change sends `vol` as the new total, or `price` as the new price.
    CString orderNo, oid, orderKey, matchId;
    int matchVol = 0, cancelVol = 0, curVol = 0;
    double matchPrice = 0, amount = 0, fee = 0, tax = 0;
    int actionFlags = 0;
    int stateClass = StateClass::Sound, state = 0;
    CString stateText;
    int code = 0;  // why it failed
    CString codeText;
    CTime createTime, updateTime, confirmTime;
    int milliseconds = 0;  // of the last of them
    OrderReportData report;

    // Holdings and open positions
    std::array<HoldingSlots, HoldingGroup::Count> holdings;
    double cost = 0, gain = 0, deposit = 0;

    // In a view
    bool isTicked = false;
    int readyDay = 0;  // the trade date for which it was prepared; 0: not known
    CString bucketKey;
    int rowIndex = -1;
    std::optional<int> linkMode;
    int viewIndex = 0;

    // Checks, against the market as it is now
    ORDER_CHECK_ERROR IsValid(int auth = AUTH_OPTION::New) const;
    bool CheckVolValid() const;
    int GetVolUnit() const;  // shares in a lot on the screen
    int GetVolStep() const;  // 1 when the broker has it in shares beside whole lots
    int GetMaxVol() const;   // in those units

    double CalcPricePT4HK() const;  // the limit that a market order gets when it is switched back

    int GetTradeType() const;  // the deal kind's own when none is chosen
    bool HasTwoLegs() const;
    bool IsOddLot() const;
    bool IsMarket() const;
    std::pair<char, char> GetLegSides() const;
    char GetNetSide() const { return HasTwoLegs() ? GetLegSides().second : bs; }  // the side to which the price belongs

    CString FormatSymbolString() const;  // the product's name; of two legs both, with their sides
    void ResetNewOrderResData();

    // An "Order" element with the values that entry views use. A failed read changes nothing.
    CString GetXML() const;
    bool ReadXML(cstr xml);
    void Save(IAttrSet& set) const;
    bool Load(const IAttrSet& set);

    // Import functions drop all former values but the service. The caller adds the account's texts.
    bool ImportQueryResData(const NyTP_QUERYORDER_RECORD& record);
    bool ImportMatchResData(const NyTP_QUERYMATCH_RECORD& record);
    bool ImportStockHoldingRec(const NyTP_HOLDING& record);
    bool ImportHKHoldingRec(NyTP_HOLDING record);
    bool ImportFutOptQueryOIData(const NyTP_TFX_QUERYOI_REC& record);
};

using OrderArray = CArray<COrder*>;  // does not own the orders
