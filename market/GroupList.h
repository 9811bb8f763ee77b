#pragma once

#include "market/StockList.h"

// One of the market's groups, such as an industry. A group that has gone is an empty list.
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
    // When the ranking has changed, the list is already the new one and no row is named.
    int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr) override;

protected:
    std::optional<Source> ReadSource() const override;

private:
    CStockKey m_ranking;
};
