#pragma once

#include "platform/core/String.h"

#include <functional>

// The symbols that the user opened last, newest first. Every change goes to the settings store.
class CRecentSymbolMgr {
public:
    static constexpr std::size_t MAX_SYMBOLS = 50;

    void LoadRecentSymbols(const std::function<bool(cstr id)>& isKnown);
    void AddRecentSymbol(CString id);
    void ClearRecentSymbols();
    const std::vector<CString>& GetSymbols() const { return m_symbols; }

    // Returns the height of the symbol box's list; -1 until the user has sized it.
    int GetSymbolWindowHeight() const;
    void SetSymbolWindowHeight(int height);

private:
    void Save() const;

    std::vector<CString> m_symbols;
};

CRecentSymbolMgr& GetRecentSymbolMgr();
