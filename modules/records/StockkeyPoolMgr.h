#pragma once

#include "modules/records/StockKey.h"

#include <map>

// The records of one window, filled and subscribed. A record lives as long as somebody has added it
// or a list names it: look it up at every use. IDs are matched without regard to case.
class CStockkeyPoolMgr {
public:
    using ListHandle = int;  // never 0

    // Null for an unknown symbol. Each successful call needs its DelPoolStockKey.
    CStockKey* AddPoolStockKey(cstr id);
    CStockKey* GetPoolStockKey(cstr id) const;
    int GetStockKeyRefCount(cstr id) const;
    void DelPoolStockKey(cstr id);
    void ClearPoolStockKey();  // the lists stay, empty

    // `ids` are joined with ","; unknown ones are left out.
    ListHandle AddQuoteListWithData(cstr ids);
    bool UpdateQuoteListWithData(ListHandle list, cstr ids);

    // Reads the quotes of these records again.
    void UpdateStocksData(cstr ids);

    // Hands a quote event to the records that it concerns; answers their number.
    int DoNyDSDataNotify(int event, const NyDNotify* notice);

private:
    struct Entry {
        std::unique_ptr<CStockKey> symbol;
        int uses = 0;
    };

    std::map<CString, Entry, LessNoCase> m_entries;
    std::map<ListHandle, std::vector<CString>> m_lists;
    ListHandle m_lastList = 0;
};
