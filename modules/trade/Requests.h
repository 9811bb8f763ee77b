// The requests to brokers, and the functions that read their results. NyTPRequest_ functions return null without a
// service. NyTPResult_ functions return nullopt when the request has failed or was of another kind.
#pragma once

#include "modules/trade/Request.h"
#include "protocol/broker/OrderRecords.h"

#include <optional>

class ITSObject;

// Requests for logins, passwords, certificates and trading dates

TSRequestPtr NyTPRequest_Login(ITSObject* service, NyTP_LOGIN_INFO info);
std::optional<ITSResultLogin> NyTPResult_Login(const ITSResult& result);

// Returns a request that logs a user out. It first waits for orders that are being sent.
TSRequestPtr NyTPRequest_Logout(ITSObject* service, const NyTP_LOGOUT_INFO& info);

TSRequestPtr NyTPRequest_ChangePwd(ITSObject* service, const NyTP_CHANGEPWD_INFO& info);
std::optional<ITSResultChangePwd> NyTPResult_ChangePwd(const ITSResult& result);

TSRequestPtr NyTPRequest_CASignCheck(ITSObject* service, const NyTP_CASIGNCHECK& info);
std::optional<CString> NyTPResult_CASignCheck(const ITSResult& result);  // the broker's complaint; empty: none

// Makes a private key, gets a certificate for it from the broker, and stores both. The result has no data besides its
// code.
TSRequestPtr NyTPRequest_CAFetch(ITSObject* service, const CAInfo& certificate);

TSRequestPtr NyTPRequest_TDate(ITSObject* service, int accountKind);
std::optional<ITSResultTDate> NyTPResult_TDate(const ITSResult& result);

// Sends orders. Only CDealMgr::SendOrder may call this. The result has one entry for each row, in the same order.

TSRequestPtr NyTPRequest_Order(ITSObject* service, const NyTP_ORDER_INFO& info);

// NyTPRequest_FindOrders finds out what became of orders that got no answer. It sends no orders, but asks for the
// broker's list after each pause. An order that was found is Accepted or Refused. One that is in none of the lists is
// Missing, and so is a change that has had no effect. The state stays Unknown if the broker doesn't answer.
using LookUpPauses = std::array<std::chrono::milliseconds, 3>;
constexpr LookUpPauses usualLookUpPauses = {std::chrono::seconds(2), std::chrono::seconds(3), std::chrono::seconds(5)};
TSRequestPtr NyTPRequest_FindOrders(ITSObject* service, const NyTP_ORDER_INFO& info,
                                    std::vector<std::chrono::milliseconds> pauses);

std::optional<std::vector<NyTP_ORDER_RESULT>> NyTPResult_Order(const ITSResult& result);

// Requests that ask the broker for an account's orders, fills and positions of the current trade date. Call
// SetAccountInfo first, to name the account.

struct NyTP_QUERY_INFO {
    int tradeType = NyT_TT::AllSecurities;  // an NyTP_TTType: the kind of trade asked about; "All" ones are several
};
struct NyTP_TFX_QUERY_INFO {
    int tradeType = NyTP_TTType::AllDerivatives;
};
using NyTP_TFX_QUERYOI_INFO = NyTP_TFX_QUERY_INFO;

struct NyTP_FILTER_INFO {
    CString product;  // a trade code, of either leg; empty: all

    bool Passes(const NyTP_ORDER_TERMS& order) const
    {
        return product.empty() || product == order.product || product == order.product2;
    }
};

using ITSResultQueryOrder = CResultRecords<NyTP_QUERYORDER_RECORD>;
using ITSResultQueryMatch = CResultRecords<NyTP_QUERYMATCH_RECORD>;
using ITSResultTFXQueryOI = std::vector<NyTP_TFX_QUERYOI_REC>;

TSRequestPtr NyTPRequest_QueryAll(ITSObject* service, const NyTP_QUERY_INFO& info = {});
TSRequestPtr NyTPRequest_TFXQueryAll(ITSObject* service, const NyTP_TFX_QUERY_INFO& info = {});
std::optional<ITSResultQueryOrder> NyTPResult_QueryAll(const ITSResult& result, const NyTP_FILTER_INFO& filter = {});

TSRequestPtr NyTPRequest_QueryMatch(ITSObject* service, const NyTP_QUERY_INFO& info = {});
std::optional<ITSResultQueryMatch> NyTPResult_QueryMatch(const ITSResult& result, const NyTP_FILTER_INFO& filter = {});

TSRequestPtr NyTPRequest_QueryHolding(ITSObject* service);
std::optional<std::vector<NyTP_HOLDING>> NyTPResult_QueryHolding(const ITSResult& result,
                                                                 const NyTP_FILTER_INFO& filter = {});

TSRequestPtr NyTPRequest_TFXQueryOI(ITSObject* service, const NyTP_TFX_QUERYOI_INFO& info = {});
std::optional<ITSResultTFXQueryOI> NyTPResult_TFXQueryOI(const ITSResult& result, const NyTP_FILTER_INFO& filter = {});

// Functions that ask which products an account holds. Their results are trade codes, each only once.
inline constexpr auto& NyTPRequest_QueryMyHolding = NyTPRequest_QueryHolding;
TSRequestPtr NyTPRequest_TFXQueryMyOI(ITSObject* service);
std::optional<std::vector<CString>> NyTPResult_QueryMyHolding(const ITSResult& result);
std::optional<std::vector<CString>> NyTPResult_TFXQueryMyOI(const ITSResult& result);

// Queries for sub-brokerage accounts, through which the user trades foreign stocks.
using ITSResultHKHolding = std::vector<NyTP_HOLDING>;

TSRequestPtr NyTPRequest_HKQueryMergeOrder(ITSObject* service);
TSRequestPtr NyTPRequest_HKQueryHolding(ITSObject* service);
inline constexpr auto& NyTPRequest_QueryHKMyHolding = NyTPRequest_HKQueryHolding;
std::optional<ITSResultHKHolding> NyTPResult_HKQueryHolding(const ITSResult& result);
inline constexpr auto& NyTPResult_QueryHKMyHolding = NyTPResult_QueryMyHolding;

// Checks whether the account can be queried. Only the result code matters.
TSRequestPtr NyTPRequest_QueryTrade(ITSObject* service);
TSRequestPtr NyTPRequest_TFX_QueryTrade(ITSObject* service);

// Requests any other page of the broker by its name, such as "eTransMoney". Returns a text
// "<Info><Data>...</Data></Info>".
TSRequestPtr NyTPRequest_MIXQueryData(ITSObject* service, cstr page, std::vector<CString> parameters = {});
std::optional<CString> NyTPResult_MIXQueryData(const ITSResult& result);

// Asks for the customer's contact at the broker. NyTPResult_MIXQueryData reads the result: a Record with branch,
// account, telephone and mail as F0 to F3.
TSRequestPtr NyTPRequest_QueryContact(ITSObject* service);

// Orders and fills that the broker has already reported. Returned at once, without asking him.

struct ITSResultOrderMatch {
    NyTP_QUERYORDER_RECORD order;
    std::vector<NyTP_QUERYMATCH_RECORD> fills;
};

// Finds an order by its key.
std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                           cstr key);
// Finds the newest order for the product in `named` that has its OID or, without an OID, its order number.
std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch2(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                            const NyTP_ORDER_TERMS& named);
inline constexpr auto& NyTPGet_TFXQueryOrderMatch = NyTPGet_QueryOrderMatch;
inline constexpr auto& NyTPGet_TFXQueryOrderMatch2 = NyTPGet_QueryOrderMatch2;
std::vector<NyTP_QUERYORDER_RECORD> NyTPGet_QueryAll(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                     const NyTP_FILTER_INFO& filter = {});
std::optional<ITSResultTFXQueryOI> NyTPGet_TFXQueryOI(ITSObject* service, const NyTP_ACCOUNT_INFO& account);
