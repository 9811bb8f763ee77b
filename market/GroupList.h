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

// CSpecialList: a ranking. Its group holds a single symbol, whose tick series contains the ranked symbols.
class CSpecialList : public CGroupList {
public:
    using CGroupList::CGroupList;

    bool Setup(const CListID& id) override;
    void SetActive(bool active) override;
    // OnDataNotify loads the ranking anew when its symbols or their order have changed. It then returns 1 and leaves
    // `rows` empty.
    int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr) override;

protected:
    std::optional<Source> ReadSource() const override;

private:
    CStockKey m_ranking;
};
