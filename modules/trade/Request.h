// A request to a broker, from its start to its result.
#pragma once

#include "modules/login/LoginTypes.h"
#include "protocol/broker/LoginRecords.h"

#include <any>
#include <chrono>
#include <deque>
#include <stop_token>
#include <unordered_map>

// Posted when a request has ended; lParam is NyTP_NOTIFYPARAM::cookie.
constexpr UINT WM_TRADE_REQUEST_DONE = WM_USER + 313;

// The window that is told when a request has ended. Worker threads leave it empty and call ITSRequest::Wait instead.
struct NyTP_NOTIFYPARAM {
    HWND window;
    UINT message = WM_TRADE_REQUEST_DONE;
    LPARAM cookie = 0;
};

// The result of a request: an error, or data that an NyTPResult_ function reads.
class ITSResult {
public:
    ITSResult() = default;
    ITSResult(int code, CString errorCode, CString message)
        : m_code(code)
        , m_errorCode(std::move(errorCode))
        , m_message(std::move(message))
    {
    }

    template <class Content>
    static ITSResult Of(Content content)
    {
        ITSResult result;
        result.m_content = std::move(content);
        return result;
    }

    int GetResultCode() const { return m_code; }  // 0: success
    cstr GetErrorCode() const { return m_errorCode; }
    cstr GetMessage() const { return m_message; }

    template <class Content>
    const Content* As() const
    {
        return std::any_cast<Content>(&m_content);
    }

private:
    int m_code = 0;
    CString m_errorCode, m_message;
    std::any m_content;
};

using TSResultPtr = std::shared_ptr<const ITSResult>;

// A request that can run once. Any thread may call. Dropping the last pointer does not stop a running request.
class ITSRequest {
public:
    virtual ~ITSRequest() = default;

    // Sets the account that the request is for, before Call. Returns a negative number on failure, as Call does.
    virtual int SetAccountInfo(const NyTP_ACCOUNT_INFO& account) = 0;

    // Starts the request. Exactly one notice tells its end, also after an error; there is none after Cancel.
    virtual int Call(const NyTP_NOTIFYPARAM& notify) = 0;
    int CallNoWait() { return Call({}); }

    virtual bool IsRunning() const = 0;
    virtual void Cancel() = 0;

    // For worker threads: blocks until the request has ended. True when it has a result.
    virtual bool Wait(std::chrono::milliseconds timeOut, std::stop_token stop = {}) = 0;

    virtual TSResultPtr GetResult() const = 0;  // null while the request runs, and after Cancel
};

using TSRequestPtr = std::shared_ptr<ITSRequest>;

// The records that a query has found. A record's address stays valid as long as the list exists.
template <class Record>
class CResultRecords {
public:
    int GetCount() const { return static_cast<int>(m_records.size()); }
    const Record* GetAt(int index) const { return index >= 0 && index < GetCount() ? &m_records[index] : nullptr; }
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }

    // Replaces the record with the same key, or adds a new one. Returns its index.
    int Update(const Record& record, bool& isNew)
    {
        const auto [place, added] = m_indexes.try_emplace(record.Key(), GetCount());
        isNew = added;
        if (isNew)
            m_records.push_back(record);
        else
            m_records[place->second] = record;
        return place->second;
    }

private:
    std::deque<Record> m_records;
    std::unordered_map<CString, int> m_indexes;
};
