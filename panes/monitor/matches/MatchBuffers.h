// How trades get from the service's thread into the rows of the match grids.
#pragma once

#include "panes/monitor/matches/DUZCallBackDispatcher.h"

#include <deque>
#include <unordered_set>

class CStockList;

// Collects the trades of a list's symbols until the window calls Take. The first trade after each Take sends a
// MsgDataKind::TimeAndSales notice.
class CMatchGridNotifyBuffer : private ITSCallBackListener {
public:
    static constexpr int CAPACITY = 400;  // how many trades can wait for Take; of more, the oldest are dropped

    CMatchGridNotifyBuffer() = default;
    CMatchGridNotifyBuffer(const CMatchGridNotifyBuffer&) = delete;
    ~CMatchGridNotifyBuffer() { Follow(nullptr); }

    // Collects the trades of another list, or of none if `list` is null. Trades that still wait for Take are dropped.
    void Follow(const CStockList* list);
    std::vector<MatchRecord> Take();  // returns the collected trades, oldest first, and forgets them

private:
    struct Waiting {
        std::unordered_set<SymbolHandle> symbols;
        std::deque<MatchRecord> matches;
    };

    void OnTSCallBack(const MatchRecord& match) override;

    CString m_subscribed;  // IDs of the subscribed symbols
    Guarded<Waiting> m_waiting;
};

// The trades in view. They fill one slot after the other, and begin again at the first. An empty slot follows the
// newest trade, so that the reader sees where the list begins.
class CMatchGridShowBuffer {
public:
    static constexpr int NONE = -1;

    // Keeps the newest trades, as many as the slots hold.
    void SetSlots(int count, bool hasGap);
    int GetSlotCount() const { return m_slotCount; }
    void Clear();

    // puts the trade into the next slot, and returns that slot
    int Add(MatchRecord match);
    // the slot of the newest trade; NONE: there is no trade
    int GetNewestSlot() const;
    // the trade in the slot; null: the slot is empty
    const MatchRecord* GetMatch(int slot) const;
    const std::deque<MatchRecord>& GetMatches() const { return m_matches; }  // the latest trades, oldest first

private:
    static constexpr int SPARE = 100;  // how many trades are kept beside those in view, to fill a larger window

    int m_slotCount = 0;
    bool m_hasGap = false;
    int m_nextSlot = 0;
    std::deque<MatchRecord> m_matches;
};
