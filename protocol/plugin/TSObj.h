// The interface through which the trade layer loads and calls a broker's plug-in. All texts are Big5.
#pragma once

#include "platform/core/Secret.h"
#include "protocol/plugin/ResultRecords.h"

#include <map>
#include <memory>
#include <stop_token>
#include <unordered_map>

namespace Ts {

namespace Market {
enum : int { Account = 1, Securities = 2, Subscription = 3, Futures = 4, SubBrokerage = 5, Mixed = 6 };
}

namespace Service {
enum : int { Securities = 1, Futures = 2, Options = 4, OptionCombination = 8, SubBrokerage = 16 };
}

namespace ResultCode {
enum : int { Success = 0, FollowUp = 100, BadRequest = 8001, NotOffered = 8003, Failed = 8200 };
}

// What a request function returns.
namespace Outcome {
enum : int { Failed = 0, Done = 1, FollowUp = 2 };
}

namespace MarketKind {
enum : int { Securities = 1, Futures = 2, SubBrokerage = 3, Emerging = 4 };
}

struct AccountEntry {
    CString accountId, loginId;
    CSecret tradeKey, password;
    CString branch;
    int marketKind = 0;
    CString source, extra;
};

using Row = std::vector<CString>;
using AccountList = std::vector<AccountEntry>;
using SignatureList = std::array<CString, 7>;  // an empty first text means that the orders are not signed
using RowList = std::vector<Row>;
using RowTagList = std::vector<Row>;  // notes of the caller about each row; not sent to the broker

struct AccountGroup {
    SignatureList signatures;
    RowList rows;
    RowTagList rowTags;
    AccountList accounts;
};
using BatchMap = std::map<int, AccountGroup>;

// HTTP headers. Their names do not depend on upper and lower case.
using Headers = std::map<CString, CString, LessNoCase>;

// A request that the caller sends to the broker over its own connection, instead of the plug-in.
struct SocketReqInfo {
    CString ApiName, Body, BodyForLog;
    Ts::Headers Headers;  // headers of the request; the caller replaces Headers and Data by those of the answer
    std::string Data;
    int Timeout = 0;   // seconds
    int Duration = 0;  // milliseconds, measured by the caller
};

// What became of an order. Unknown: it may be live. Look it up, and never send it again.
enum class Delivery { NotSent, Refused, Accepted, Unknown };

using RecordList = std::vector<std::unique_ptr<CResultCache>>;

// The orders of one account group in a request for several accounts.
struct ResultBlock {
    CString accountId, marketLetters;
    RecordList records;
};

// The request that the plug-in asks the caller to send next, for the same accounts.
struct RequestEcho {
    int marketType = 0, command = 0;
    Row row;
};

// Receives the result of one request as typed records.
struct ResultHolder {
    std::stop_token stop;  // set by the caller: ends the wait for the answer

    int code = ResultCode::Success;
    CString errorCode, errorText, serverTime;
    bool clientFlag = false;  // true: the request failed before an answer was read
    RecordList records;
    std::vector<ResultBlock> blocks;
    int lastDate = 0;  // date of the latest record; lastTime is its time
    double lastTime = 0;
    std::unordered_map<CString, CResultCache*> keys;
    CString resetDate, resetTime;
    std::optional<RequestEcho> followUp;

    bool bodySent = false;   // true as soon as the request may have reached the broker
    bool isRefusal = false;  // true: the broker has refused the whole request

    template <class Record>
    const Record* RecordAt(std::size_t index) const
    {
        return index < records.size() ? dynamic_cast<const Record*>(records[index].get()) : nullptr;
    }

    // Tells whether the order in this row has reached the broker. Unknown, even for an accepted order, when the answer
    // has no record for the row: then only the result XML tells more.
    Delivery DeliveryOf(std::size_t row) const { return DeliveryAmong(records, row); }
    Delivery DeliveryOf(std::size_t block, std::size_t row) const
    {
        return block < blocks.size() ? DeliveryAmong(blocks[block].records, row) : DeliveryAmong({}, row);
    }

private:
    Delivery DeliveryAmong(const RecordList& orders, std::size_t row) const
    {
        if (!bodySent)
            return Delivery::NotSent;
        if (isRefusal)
            return Delivery::Refused;
        const auto* order = row < orders.size() ? dynamic_cast<const CResultOrderBase*>(orders[row].get()) : nullptr;
        if (code != ResultCode::Success || !order || !order->isAnswered)
            return Delivery::Unknown;
        return order->IsRefused() ? Delivery::Refused : Delivery::Accepted;
    }
};

class ILotUnits {
public:
    virtual int GetLotUnits(cstr symbol) = 0;  // shares in a lot; called on the thread of the request

protected:
    ~ILotUnits() = default;
};

// A broker's plug-in. The order of its functions is part of the binary interface: never change it. Any thread may call,
// and no function throws. Requests return an Outcome; before Init they do nothing.
class ITSObj {
public:
    virtual void Release() = 0;  // also stops a keep-alive request in progress
    virtual int GetBrokerCode(CString& code) = 0;
    virtual int GetBrokerName(CString& name) = 0;
    virtual int Init(cstr initData) = 0;
    virtual int SetProxy(cstr proxy, cstr bypass, cstr user, cstr password) = 0;

    // Sends the request once, and never repeats it automatically.
    virtual int RequestUrl(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                           const RowList& rows, const RowTagList* rowTags, CString& resultXml,
                           ResultHolder* holder) = 0;

    // Request only prepares a request. The caller sends it, and passes the answer to Request3 with the same `holder`.
    virtual int Request(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                        const RowList& rows, const RowTagList* rowTags, SocketReqInfo& socket, CString& resultXml,
                        ResultHolder* holder) = 0;

    // RequestUrl2 and Request2 send `rows` if `callerText` names a page of the broker, otherwise `batch`.
    virtual int RequestUrl2(int marketType, int command, cstr callerText, const AccountList& accounts,
                            const RowList& rows, const BatchMap& batch, CString& resultXml, ResultHolder* holder) = 0;
    virtual int Request2(int marketType, int command, cstr callerText, const AccountList& accounts, const RowList& rows,
                         const BatchMap& batch, SocketReqInfo& socket, CString& resultXml, ResultHolder* holder) = 0;

    virtual int Request3(int marketType, int command, const SocketReqInfo& socket, CString& resultXml,
                         ResultHolder* holder) = 0;

    virtual int GetSocketOrder() = 0;
    virtual void CheckTradeConnection(int marketType) = 0;
    virtual int IsResetDue(int marketType) = 0;
    virtual std::string_view GetLogo() = 0;  // PNG
    virtual const char* GetResourceXml(unsigned index) = 0;
    virtual void SetServiceFlags(int mask) = 0;
    virtual int GetServiceFlags() = 0;
    virtual void SetTimeOffset(int localMinusServerSecs) = 0;
    virtual void SetUserText(cstr text) = 0;
    virtual void SetSessionText(cstr text) = 0;  // an empty text ends the session and forgets its IDs
    virtual void AddUniqueIDs(const Row& first, const Row& second, cstr text) = 0;
    virtual int LoadResources() = 0;
    virtual int GetVELSEncrypt() = 0;
    virtual CString GetVELSEncryptMethod() = 0;
    virtual int GetStockOrderExpireTime() = 0;
    virtual int GetFutureOrderExpireTime() = 0;
    virtual CString GetText2002() = 0;
    virtual void SetLotUnitSource(ILotUnits* source) = 0;
    virtual void SetServers(cstr stock, cstr stockForTrade, cstr hk, cstr hkForTrade) = 0;
    virtual CString GetLoginScheme() = 0;
    virtual void SetSimulation(int on) = 0;

protected:
    ~ITSObj() = default;
};

}  // namespace Ts

// The library's only export. Always the same object.
extern "C" __attribute__((visibility("default"))) int GetTSObject(Ts::ITSObj** object);
