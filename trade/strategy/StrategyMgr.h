#pragma once

#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"
#include "platform/windows/NotifyWindows.h"

#include <memory>

constexpr UINT WM_STRATEGIES_CHANGED = WM_USER + 354;

struct CStrategyUnit {
    CString prodId;
    int vol = 0;  // number of contracts; negative for a sold position
    double price = 0;
    // `COrder::cid` of the order that opened this unit. An order whose CID is already stored is not added again.
    CString cid = {};
    CString accountId = {};  // account that holds the unit; empty in files of older versions

    bool operator==(const CStrategyUnit&) const = default;
};

struct CStrategyHistoryRec {
    CString key;
    int createDate = 0;
    double profit = 0, loss = 0;  // profit and loss in NT$ at which the user wants a warning; 0: none
    std::vector<CStrategyUnit> units = {};

    bool operator==(const CStrategyHistoryRec&) const = default;
};

CString NewKey();

// The strategies that one user tracks.
class CStrategyMgr {
public:
    // Loads the strategies from `folder`. Saves a copy of a damaged file, and reports it.
    explicit CStrategyMgr(const Path& folder);

    const std::vector<CStrategyHistoryRec>& GetRecords() const { return m_records; }
    CStrategyHistoryRec* FindByKey(cstr key);
    CStrategyHistoryRec& FindOrAddStrategy(cstr key, int createDate);
    void RemoveByKey(cstr key);
    CStrategyUnit* FindOrder(cstr cid);

    // Saves the strategies, and sends the listeners WM_STRATEGIES_CHANGED. Call this after every change. A failure is
    // reported as a FileProblem.
    bool Save();
    CNotifyWindows& GetListeners() { return m_listeners; }

private:
    const Path m_file;
    std::vector<CStrategyHistoryRec> m_records;
    CNotifyWindows m_listeners;
};

std::shared_ptr<CStrategyMgr> GetStrategyMgr();  // the store of the logged-in user
