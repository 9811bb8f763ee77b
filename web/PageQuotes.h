#pragma once

#include "platform/core/String.h"

class CStockKey;
struct NyDNotify;

// The quotes that a page's script follows. Symbols and fields are given as lists with commas. A quote lists fields and
// their values: "48:612.00;52:10345;".
class CPageQuotes {
public:
    using Listener = std::function<void(cstr symbol, cstr quote)>;

    static constexpr int MOST_SYMBOLS = 200, MOST_FIELDS = 100;

    explicit CPageQuotes(Listener listener);
    ~CPageQuotes();

    static CString GetQuote(cstr id, cstr fields);  // the values of `fields`; empty if the user may not see the symbol

    // replaces the symbols that were followed before, and reports the values of all new ones at once
    void Follow(cstr symbols, cstr fields);
    void SetPaused(bool isPaused);  // at the end of a pause all values are reported once
    void OnQuoteEvent(int event, const NyDNotify* notice);

private:
    void Tell(const CStockKey& symbol) const;

    const Listener m_listener;
    std::vector<std::unique_ptr<CStockKey>> m_symbols;
    CString m_fields;
    bool m_isPaused = false;
};
