#pragma once

#include "modules/records/StockKey.h"

#include <map>

// The symbols of one window, subscribed and with their data. A CStockKey exists only as long as it was added or belongs
// to a list, so look it up at every use. Upper and lower case in IDs make no difference.
class CStockkeyPoolMgr {
public:
    using ListHandle = int;  // never 0

    // Adds a symbol and returns its data; null if it is unknown. Each successful call needs a call of DelPoolStockKey.
    CStockKey* AddPoolStockKey(cstr id);
    CStockKey* GetPoolStockKey(cstr id) const;
    int GetStockKeyRefCount(cstr id) const;
    void DelPoolStockKey(cstr id);
    void ClearPoolStockKey();  // removes all symbols; the lists remain, but are empty

    // Adds a list of symbols and returns its handle. `ids` are joined with ","; unknown ones are left out.
    ListHandle AddQuoteListWithData(cstr ids);
    bool UpdateQuoteListWithData(ListHandle list, cstr ids);

    // Reads the quotes of these symbols again. `ids` are joined with ",".
    void UpdateStocksData(cstr ids);

    // Passes a quote event to the symbols that it concerns. Returns their number.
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
