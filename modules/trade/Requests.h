// The requests of the trade proxy and the readers of their results.
// A maker answers null without a service; a reader nothing for a failure or the result of another request.
#pragma once

#include "modules/trade/Request.h"
#include "protocol/broker/OrderRecords.h"

#include <optional>

class ITSObject;

// Session

TSRequestPtr NyTPRequest_Login(ITSObject* service, NyTP_LOGIN_INFO info);
std::optional<ITSResultLogin> NyTPResult_Login(const ITSResult& result);

TSRequestPtr NyTPRequest_Logout(ITSObject* service, const NyTP_LOGOUT_INFO& info);  // waits for orders under way

TSRequestPtr NyTPRequest_ChangePwd(ITSObject* service, const NyTP_CHANGEPWD_INFO& info);
std::optional<ITSResultChangePwd> NyTPResult_ChangePwd(const ITSResult& result);

TSRequestPtr NyTPRequest_CASignCheck(ITSObject* service, const NyTP_CASIGNCHECK& info);
std::optional<CString> NyTPResult_CASignCheck(const ITSResult& result);  // the broker's complaint; empty: none

// Makes a key, has the broker issue a certificate for it, and keeps both. Only the result code is read.
TSRequestPtr NyTPRequest_CAFetch(ITSObject* service, const CAInfo& certificate);

TSRequestPtr NyTPRequest_TDate(ITSObject* service, int accountKind);
std::optional<ITSResultTDate> NyTPResult_TDate(const ITSResult& result);

// Orders. CDealMgr::SendOrder is their only caller. One result a row, at the row's index.

TSRequestPtr NyTPRequest_Order(ITSObject* service, const NyTP_ORDER_INFO& info);

// Looks for orders that got no answer after each of the pauses: for new ones by their CID, for changes by what they
// were to bring about. It never sends them. Found: Accepted or Refused. Missing in every answer: NotSent. Otherwise
// they stay Unknown.
using LookUpPauses = std::array<std::chrono::milliseconds, 3>;
constexpr LookUpPauses usualLookUpPauses = {std::chrono::seconds(2), std::chrono::seconds(3), std::chrono::seconds(5)};
TSRequestPtr NyTPRequest_FindOrders(ITSObject* service, const NyTP_ORDER_INFO& info,
                                    const LookUpPauses& pauses = usualLookUpPauses);

std::optional<std::vector<NyTP_ORDER_RESULT>> NyTPResult_Order(const ITSResult& result);

// Queries of the broker's current trade date. Each needs SetAccountInfo, and each asks the broker.

struct NyTP_QUERY_INFO {
    int tradeType = NyT_TT::AllSecurities;  // an NyTP_TTType; the "All" ones stand for several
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

// NyTPResult_QueryMyHolding reads only the trade codes of a holdings answer, each once.
inline constexpr auto& NyTPRequest_QueryMyHolding = NyTPRequest_QueryHolding;
TSRequestPtr NyTPRequest_TFXQueryMyOI(ITSObject* service);
std::optional<std::vector<CString>> NyTPResult_QueryMyHolding(const ITSResult& result);
std::optional<std::vector<CString>> NyTPResult_TFXQueryMyOI(const ITSResult& result);

// Sub-brokerage: the same records, of an account of that kind.
using ITSResultHKHolding = std::vector<NyTP_HOLDING>;

TSRequestPtr NyTPRequest_HKQueryMergeOrder(ITSObject* service);
TSRequestPtr NyTPRequest_HKQueryHolding(ITSObject* service);
inline constexpr auto& NyTPRequest_QueryHKMyHolding = NyTPRequest_HKQueryHolding;
std::optional<ITSResultHKHolding> NyTPResult_HKQueryHolding(const ITSResult& result);
inline constexpr auto& NyTPResult_QueryHKMyHolding = NyTPResult_QueryMyHolding;

// Whether an account can be queried: only the result code is read.
TSRequestPtr NyTPRequest_QueryTrade(ITSObject* service);
TSRequestPtr NyTPRequest_TFX_QueryTrade(ITSObject* service);

// Any further page of the broker, by name ("eTransMoney"). Its data are a text "<Info><Data>...</Data></Info>".
TSRequestPtr NyTPRequest_MIXQueryData(ITSObject* service, cstr page, std::vector<CString> parameters = {});
std::optional<CString> NyTPResult_MIXQueryData(const ITSResult& result);

// Whom the customer of an account can ask, in such a text: a Record with branch, account, telephone and mail as F0 to
// F3.
TSRequestPtr NyTPRequest_QueryContact(ITSObject* service);

// Orders and fills that a notice has announced. Read at once, without asking the broker.

struct ITSResultOrderMatch {
    NyTP_QUERYORDER_RECORD order;
    std::vector<NyTP_QUERYMATCH_RECORD> fills;
};

std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                           cstr oid);
std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch2(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                            cstr orderNo);
inline constexpr auto& NyTPGet_TFXQueryOrderMatch = NyTPGet_QueryOrderMatch;
inline constexpr auto& NyTPGet_TFXQueryOrderMatch2 = NyTPGet_QueryOrderMatch2;
std::vector<NyTP_QUERYORDER_RECORD> NyTPGet_QueryAll(ITSObject* service, const NyTP_ACCOUNT_INFO& account,
                                                     const NyTP_FILTER_INFO& filter = {});
std::optional<ITSResultTFXQueryOI> NyTPGet_TFXQueryOI(ITSObject* service, const NyTP_ACCOUNT_INFO& account);
