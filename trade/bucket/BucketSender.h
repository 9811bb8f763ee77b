#pragma once

#include "trade/frame/RecordedSender.h"

class CBucketOrderMgr;

// Sends the orders of a bucket tab.
class CBucketSender : public CRecordedSender {
public:
    explicit CBucketSender(CBucketOrderMgr& store);
    ~CBucketSender() override { s_sender = nullptr; }

    static CBucketSender* Get() { return s_sender; }  // null when the program has no trade windows

    // Sends orders of the tab. Accepted ones are removed from it unless the tab keeps them; the others stay, with the
    // reason in `resultText`. Messages are served meanwhile.
    TradeSend Send(cstr tabKey, COrderTicket ticket);

    void LookUpUnanswered(cstr tabKey);

private:
    void Settle(const std::vector<COrder>& outcomes) override;
    bool IsLocked(cstr cid) const override;
    void Settle(const COrder& outcome);

    static inline CBucketSender* s_sender = nullptr;

    CBucketOrderMgr& m_store;
};
