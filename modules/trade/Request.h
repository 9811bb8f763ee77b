// A request to a broker, from its start to its result.
#pragma once

#include "modules/login/LoginTypes.h"
#include "protocol/broker/LoginRecords.h"

#include <any>
#include <chrono>
#include <deque>
#include <stop_token>
#include <unordered_map>

// Posted to a view whose request has ended; lParam is its cookie.
constexpr UINT WM_TRADE_REQUEST_DONE = WM_USER + 313;

// The window that gets the end of a request, with the cookie as lParam. A worker names no window and calls Wait.
struct NyTP_NOTIFYPARAM {
    HWND window;
    UINT message = WM_TRADE_REQUEST_DONE;
    LPARAM cookie = 0;
};

// How a request ended. The NyTPResult_ functions read what it brought.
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

// Runs once. Any thread may call it; a request under way goes on when its holder lets go of it.
class ITSRequest {
public:
    virtual ~ITSRequest() = default;

    // To be called before Call. Like Call it answers a negative number on failure.
    virtual int SetAccountInfo(const NyTP_ACCOUNT_INFO& account) = 0;

    // Exactly one end notice follows each accepted call, also after an error; none after Cancel.
    virtual int Call(const NyTP_NOTIFYPARAM& notify) = 0;
    int CallNoWait() { return Call({}); }

    virtual bool IsRunning() const = 0;
    virtual void Cancel() = 0;

    // For workers: blocks until the request has a result, and says whether it has.
    virtual bool Wait(std::chrono::milliseconds timeOut, std::stop_token stop = {}) = 0;

    virtual TSResultPtr GetResult() const = 0;  // null until it has ended, and after Cancel
};

using TSRequestPtr = std::shared_ptr<ITSRequest>;

// The rows of a query. A record keeps its address for as long as the list lives.
template <class Record>
class CResultRecords {
public:
    int GetCount() const { return static_cast<int>(m_records.size()); }
    const Record* GetAt(int index) const { return index >= 0 && index < GetCount() ? &m_records[index] : nullptr; }
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }

    // Replaces the record with the same key, or appends; answers its index.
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
