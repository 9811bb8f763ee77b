#pragma once

#include "modules/alerts/AlertItem.h"
#include "platform/core/String.h"

#include <map>
#include <set>
#include <span>

// Which of the day's alerts are listed, and in which order.
struct AlertChoice {
    enum class TextIn { Symbol, AlertName };

    std::vector<AlertSource> sources;
    // only alerts for these symbols are listed; nothing: for all symbols
    std::optional<std::set<CString, LessNoCase>> symbols;
    AlertDirection tab = AlertDirection::Any;
    TextIn textIn = TextIn::Symbol;
    CString text;           // only alerts that match this search text are listed; empty: all
    bool bySymbol = false;  // true: each symbol's latest alert, rising by ID; else every alert, newest first

    bool operator==(const AlertChoice&) const = default;
    // true if the alert passes all conditions but `text`
    bool IsListed(const KeloSymbolAlertCenterDataItem& alert) const;
    bool MatchesText(const KeloSymbolAlertCenterDataItem& alert) const;
};

// The rows of the alert grid. Within a day the history only grows, so Update reads each alert once. When the first
// alert is another one, a new day has begun.
class CAlertRows {
public:
    void Choose(AlertChoice choice);  // sets which alerts are listed; if that changes, Update reads all alerts again
    const AlertChoice& GetChoice() const { return m_choice; }
    void Restart();
    // reads the new alerts of `history` (oldest first); true: the rows have changed
    bool Update(std::span<const SharedAlert> history);

    std::vector<SharedAlert> GetRows() const;  // the listed alerts in the order shown

private:
    // The latest alert of a symbol. It is shown when any of the symbol's alerts matches the text.
    struct Symbol {
        SharedAlert latest;
        bool matches = false;
    };

    AlertChoice m_choice;
    std::size_t m_taken = 0;  // how many of the day's alerts Update has read
    SharedAlert m_first;      // the first alert of the day's history
    std::vector<SharedAlert> m_alerts;
    std::map<CString, Symbol, LessNoCase> m_symbols;
};
