#pragma once

#include "trade/frame/RecordedSender.h"

class CBucketOrderMgr;

// Sends the orders of a bucket tab.
class CBucketSender : public CRecordedSender {
public:
    explicit CBucketSender(CBucketOrderMgr& store);
    ~CBucketSender() override { s_sender = nullptr; }

    static CBucketSender* Get() { return s_sender; }  // null while GetBucketOrderMgr() is null

    // Accepted orders leave the tab unless it keeps them; the others stay, with their reason in `resultText`.
    // Messages are served meanwhile.
    TradeSend Send(cstr tabKey, COrderTicket ticket);

    void LookUpUnanswered(cstr tabKey);

private:
    void Settle(const std::vector<COrder>& outcomes) override;
    bool IsLocked(cstr cid) const override;
    void Settle(const COrder& outcome);

    static inline CBucketSender* s_sender = nullptr;

    CBucketOrderMgr& m_store;
};
