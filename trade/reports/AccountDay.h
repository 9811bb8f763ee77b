#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/TradeNotice.h"

// The orders of one account, with their fills: asked for once, then kept up to date notice by notice.
class CAccountDay {
public:
    enum class Answer { Outdated, Arrived, Failed };

    ~CAccountDay() { Forget(); }

    // The window gets WM_TRADE_REQUEST_DONE. What is known stays until then. False: nothing was asked.
    bool Query(cstr tsid, const NyTP_ACCOUNT_INFO& account, HWND window);
    bool IsAsking() const { return m_request != nullptr; }
    Answer TakeAnswer(LPARAM cookie);
    cstr GetFailure() const { return m_failure; }

    // The new state of an order that a notice has named. Null when only a query can tell.
    const NyTP_QUERYORDER_RECORD* LookUp(cstr oid, cstr orderNo = {});

    const ITSResultQueryOrder* GetOrders() const { return m_orders ? &*m_orders : nullptr; }  // null: not known
    const NyTP_QUERYORDER_RECORD* Find(cstr key) const;

    void Forget();  // the query under way too

private:
    void CancelRequest();

    ITSObject* m_service = nullptr;
    NyTP_ACCOUNT_INFO m_account;  // only its id and kind
    std::optional<ITSResultQueryOrder> m_orders;
    TSRequestPtr m_request;
    LPARAM m_cookie = 0;
    CString m_failure;
    std::vector<std::pair<CString, CString>> m_noticedMeanwhile;  // the answer may be older than these
};
