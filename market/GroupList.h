#pragma once

#include "market/StockList.h"

// The symbols of a market group, such as an industry. Empty when the group no longer exists.
class CGroupList : public CStockList {
public:
    using CStockList::CStockList;

protected:
    std::optional<Source> ReadSource() const override;
    const SymbolGroup* FindGroup() const;
};

// A ranking. Its group holds one symbol, whose tick series names the members.
class CSpecialList : public CGroupList {
public:
    using CGroupList::CGroupList;

    bool Setup(const CListID& id) override;
    void SetActive(bool active) override;
    // Tells whether an event concerns the list. For a change of the ranking returns 1: the new list is then loaded
    // already, and `rows` stays empty.
    int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr) override;

protected:
    std::optional<Source> ReadSource() const override;

private:
    CStockKey m_ranking;
};
