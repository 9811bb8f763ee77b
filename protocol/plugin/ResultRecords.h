// The rows of the broker's answers, one struct for each type. Members hold the broker's texts and have the names of his
// XML attributes. Dates are yyyymmdd; times hhmmss, or hhmmss.mmm when the name ends in Ms; quantities shares or
// contracts.
#pragma once

#include "platform/core/String.h"

#include <array>

namespace Ts {

struct CResultCache {
    CString AccountId, ErrCode, ErrMsg;
    CString RecordKind;  // in a combined query: "0" order, "1" fill, "2" position, "3" position of the day before

    virtual ~CResultCache() = default;

    virtual int GetDate() const { return 0; }
    virtual int GetTime() const { return 0; }
    virtual int GetUpdateDate() const { return 0; }
    virtual int GetUpdateTime() const { return 0; }
    virtual double GetTimeValue() const { return GetTime(); }
    virtual double GetUpdateTimeValue() const { return GetUpdateTime(); }
    virtual int GetRecordFlag() const { return 0; }
    virtual std::vector<CString> GetKeys() const { return {}; }
};

// Records of orders

struct CResultOrderDetail {
    CString Action, CreateDate, CreateTime;
};

// CResultOrderStep: a step of an order's history.
struct CResultOrderStep : CResultOrderDetail {
    CString ConfirmDate, ConfirmTime;
    CString Qcancel, Qcurrent, QtyMatch, Price, Fee, Tax, MatchTime;
    CString ODID, TDate, OrderNo, OID, OMID, CID, Source;
};

struct CResultStockOrderDetail : CResultOrderStep {
    CString TT, StockID, BS, OT, CreateTimeMs, ConfirmTimeMs, MatchTimeMs;
};

struct CResultTfxOrderDetail : CResultOrderStep {
    CString ProductType, CommID, CommName, SideCode, PriceMatch, Offset, Currency;
    CString CommID2, CommName2, SideCode2, PriceMatch2, QtyMatch2;
    CString PriceBefore, PriceAfter, PriceType, TimeInForce, SessionCode;
};

// CResultOrderBase: fields of orders of all kinds, conditional ones too.
struct CResultOrderBase : CResultCache {
    CString SideCode, PriceType, Price, AvgPrice, Qoriginal, Qcurrent, Qmatched, RemainQty;
    CString State, StateMsg, Code, CodeMsg, Source;
    CString ActionFlags;  // sum of 1 cancel, 2 modify, 4 change the price
    CString CreateDate, CreateTime, UpdateDate, UpdateTime, Mode;
    bool isAnswered = false;  // for an order just sent: the broker has accepted or refused it

    virtual bool IsRefused() const { return !ErrCode.empty() || !ErrMsg.empty() || !(Code.empty() || Code == "0"); }

    int GetDate() const override { return ToInt(CreateDate); }
    int GetTime() const override { return ToInt(CreateTime); }
};

struct CResultAnyOrder : CResultOrderBase {
    CString TDate, OrderNo, OID, CID, PreOrderFlag, TimeInForce, CancelQty, StateClass, Amt;
    CString ConfirmDate, ConfirmTime;

    bool IsRefused() const override { return CResultOrderBase::IsRefused() || StateClass == "1"; }
    int GetUpdateDate() const override { return ToInt(UpdateDate); }
    int GetUpdateTime() const override { return ToInt(UpdateTime); }

protected:
    std::vector<CString> KeysBetween(const std::string& head, const std::string& tail) const
    {
        std::vector<CString> keys;
        for (const CString* id : {&OrderNo, &OID}) {
            if (!id->empty())
                keys.push_back(head + '_' + *id + '_' + tail);
        }
        return keys;
    }
};

struct CResultOrder : CResultAnyOrder {
    CString TT, StockID, OT, PayType, PromoteBroker, ROID, CreateTimeMs, UpdateTimeMs, ConfirmTimeMs;
    std::vector<CResultStockOrderDetail> DetailList;

    double GetTimeValue() const override { return ToDouble(CreateTimeMs); }
    double GetUpdateTimeValue() const override { return ToDouble(UpdateTimeMs); }
    int GetRecordFlag() const override { return 1; }
    std::vector<CString> GetKeys() const override { return KeysBetween(AccountId + '_' + TT + '_' + StockID, TDate); }
};

struct CResultTfxOrder : CResultAnyOrder {
    CString ProductType, CommID, CommName, CommID2, CommName2, SideCode2, Offset, SessionCode;
    CString OrgPrice, OrgPriceType, OrgCond, RejectFlag, RejectPrice;
    std::vector<CResultTfxOrderDetail> DetailList;

    std::vector<CString> GetKeys() const override
    {
        return KeysBetween(Join({AccountId, ProductType, CommID, CommID2}, "_"), TDate + '_' + SessionCode);
    }
};

// Records of conditional orders

// An order that was sent when a conditional order's condition was met. For SA orders CreateTime has only the time, and
// CreateDate the date; for others CreateTime has both.
struct CResultReleasedOrder : CResultOrderDetail {
    CString AID, TDate, OrderNo, TT, BS, PriceType, Price, Qoriginal, Qcurrent, Qmatched, Source;
    CString ConfirmTime, UpdateTime, State, StateMsg, LastStatus, Code, CodeMsg;
};

struct CResultIOrderDetail : CResultReleasedOrder {
    CString OT, Closed, StockID, Qnext, Qexec, PayType, PromoteBroker, AvgPrice;
};

struct CResultTfxIOrderDetail : CResultReleasedOrder {
    CString ProductType, CommID, CommName, CommID2, CommName2, BS2, Cond, Offset, OrgID;
};

struct CResultAnyIOrder : CResultOrderBase {
    CString Date, FromDate, EndDate, IOID, Qfail, Qcancel, StateFlag, TargetTime;
    CString TTime, ReachFlag, ComparePrice, CompareQty, TQty, TSec, Exch;
};

struct CResultIOrder : CResultAnyIOrder {
    CString TT, StockID, OT, PayType, PromoteBroker;
    CString SATDate, ExecDate, ExecTime, Qexec, ServerID, PID, SARow9;
    std::vector<CResultIOrderDetail> DetailList;
};

struct CResultTfxIOrder : CResultAnyIOrder {
    CString ProductType, CommID, CommName, CommID2, CommName2, SideCode2, Offset, TimeInForce, PreOrderFlag;
    std::vector<CResultTfxIOrderDetail> DetailList;
};

// Records of fills

struct CResultAnyMatch : CResultCache {
    CString TDate, SideCode, OrderNo, OID, OMID, CID, Source, MatchTime, Fee, Tax;

    int GetDate() const override { return ToInt(TDate); }
    int GetTime() const override { return ToInt(MatchTime); }
    int GetUpdateDate() const override { return GetDate(); }
    int GetUpdateTime() const override { return GetTime(); }

protected:
    std::vector<CString> KeysAfter(std::vector<CString> parts) const
    {
        if (OrderNo.empty() || OMID.empty())
            return {};
        parts.insert(parts.end(), {OrderNo, OMID, TDate});
        return {Join(parts, "_")};
    }
};

struct CResultMatch : CResultAnyMatch {
    CString TT, StockID, StockName, OT, Price, Qmatched, Amt, MatchDate, MatchTimeMs;

    double GetTimeValue() const override { return ToDouble(MatchTimeMs); }
    int GetRecordFlag() const override { return 1; }
    std::vector<CString> GetKeys() const override { return KeysAfter({AccountId, TT, StockID}); }
};

struct CResultTfxMatch : CResultAnyMatch {
    CString ProductType, CommID, CommName, PriceMatch, QtyMatch, Offset, Cond, Currency, SessionCode;
    CString CommID2, CommName2, SideCode2, PriceMatch2, QtyMatch2;

    std::vector<CString> GetKeys() const override { return KeysAfter({AccountId, ProductType, CommID, CommID2}); }
};

// Records of holdings and positions

struct CResultHolding : CResultCache {
    struct Group {
        CString Info1, Balance;  // yesterday's quantity, current quantity
        CString Info2, Info4;    // quantities ordered to buy, and bought
        CString Info3, Info5;    // quantities ordered to sell, and sold
        CString Info6;           // adjustment of the quantity
    };

    CString TT, StockID, StockName;
    std::array<Group, 4> Qty;  // the customer's shares by kind: in custody, bought on margin, sold short, odd lots
    CString Cost, RefPrice, AMT, Restricted, Remit, Payment, CRSellOut, DBSellOut, CRRedeem, DBRedeem;
    CString CRAmount, DBAmount, CRSecurityAmt, DBGuarantee, CRInt, DBInt, Fee;

    std::vector<CString> GetKeys() const override
    {
        return StockID.empty() ? std::vector<CString>() : std::vector<CString>{'_' + StockID};
    }
};

struct CResultAnyPosition : CResultCache {
    CString ProductType, Currency, CommID, CommName, SideCode, Qty, Gain, CommID2, CommName2, SideCode2, Qty2, Gain2;
};

struct CResultPricedPosition : CResultAnyPosition {
    CString AvgPrice, RefPrice, Deposit, AvgPrice2, RefPrice2, Deposit2, ChargeQty, MixQty, SetQty, CID, Source;
};

struct CResultTfxPosition : CResultPricedPosition {
    CString TDate, PreTDate, Cost, Cost2, Symb, Symb2, BQty, SQty, BMQty, SMQty;
    CString RealPrice, Offset, OrderNo, OrderNo2, TradeType, Price, Price2;
};

struct CResultTfxOldPosition : CResultPricedPosition {
    CString CommLongName, CommLongName2, SortKey;
};

struct CResultTfxPositionSum : CResultAnyPosition {
    CString QtyPreB, QtyPreS, QtyOrderB, QtyOrderS, QtyMatchB, QtyMatchS, AvgCost, AvgCost2, CurPrice, MPrice1, MPrice2;
};

// Records of sub-brokerage

struct CResultHKOrder : CResultAnyOrder {
    CString TT, StockID, OT, Session, Currency, StopPrice, Fee, SettleCurrency;
};

struct CResultHKMatch : CResultCache {
    CString TDate, TT, StockID, SideCode, OT, Price, Qmatched, Amt, OrderNo, MatchDate, MatchTime, CID, Fee, OID;
    CString Session, Currency, Source, PriceType, UpdateDate, UpdateTime, UBID, OMID, SettleCurrency;

    int GetDate() const override { return ToInt(TDate); }
    int GetTime() const override { return ToInt(MatchTime); }
};

struct CResultHKHolding : CResultCache {
    CString QtyInfo1, NetQty;    // yesterday's quantity, current quantity
    CString QtyInfo2, QtyInfo4;  // quantities ordered to buy, and bought
    CString QtyInfo3, QtyInfo5;  // quantities ordered to sell, and sold
    CString StockID, StockName, TT, Currency, SettleCurrency, StopQty, Cost, UseQty;
};

struct CResultHKBankBanlance : CResultCache {
    CString AID, Currency, Balance, BuyingPower, TWD1, TWD2, TWD3, BalanceTWD;
};

// A withdrawal of money, or its cancellation, as it was sent. ResultHolder::DeliveryOf tells whether the broker
// accepted it.
struct CResultWithdrawal : CResultOrderBase {
    CString OID;
};

}  // namespace Ts
