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
    // After a change of the ranking, returns 1 with the new list already loaded and `rows` left empty.
    int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr) override;

protected:
    std::optional<Source> ReadSource() const override;

private:
    CStockKey m_ranking;
};
