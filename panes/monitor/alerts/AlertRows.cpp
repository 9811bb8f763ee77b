/*
 * Filters the day's alerts into the rows of the grid. Choose stores the conditions and discards
 * what was read if they differ. Update then continues at m_taken, tests each new alert with
 * IsListed and MatchesText, and files it in m_alerts or m_symbols, depending on bySymbol. GetRows
 * puts the result into display order, so after a reset it is empty until Update has run.
 */
#include "panes/monitor/alerts/AlertRows.h"

#include "app/symbols/SymbolText.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

bool AlertChoice::IsListed(const KeloSymbolAlertCenterDataItem& alert) const
{
    return std::ranges::count(sources, alert.source) > 0 && (!symbols || symbols->contains(alert.symbol))
           && (tab == AlertDirection::Any || tab == alert.direction);
}

// True if `text` is a part of the alert's name or, depending on textIn, of its symbol's code or name. A code with a
// dot, such as "2330.TW", must be complete.
bool AlertChoice::MatchesText(const KeloSymbolAlertCenterDataItem& alert) const
{
    if (text.empty())
        return true;
    const CString wanted = ToSearchText(text);
    const auto contains = [&](cstr where) { return ToSearchText(where).Contains(wanted); };
    if (textIn == TextIn::AlertName)
        return contains(alert.sensorName);
    return (!wanted.Contains(".") && contains(GetSubstringBefore(alert.symbol, ".")))
           || EqualsNoCase(alert.symbol, wanted) || contains(GetSymbolDisplayText(alert.symbol));
}

void CAlertRows::Choose(AlertChoice choice)
{
    if (choice == m_choice)
        return;
    m_choice = std::move(choice);
    Restart();
}

void CAlertRows::Restart()
{
    m_taken = 0;
    m_alerts.clear();
    m_symbols.clear();
}

bool CAlertRows::Update(std::span<const SharedAlert> history)
{
    // A history shorter than what was read, or one with another first alert, restarts the rows.
    // After Restart m_taken is 0, so a leftover m_first is not compared; an empty history never
    // reaches front().
    const bool isNewDay = history.size() < m_taken || (m_taken > 0 && history.front() != m_first);
    if (isNewDay)
        Restart();
    bool hasChanged = isNewDay;
    for (const SharedAlert& alert : history.subspan(m_taken)) {
        if (!m_choice.IsListed(*alert))
            continue;
        const bool matches = m_choice.MatchesText(*alert);
        if (m_choice.bySymbol) {
            Symbol& symbol = m_symbols[alert->symbol];
            symbol.latest = alert;
            // A match sticks: if a symbol's first alert matches and its second does not, the row
            // stays and shows the second.
            symbol.matches |= matches;
            hasChanged |= symbol.matches;
        } else if (matches) {
            m_alerts.push_back(alert);
            hasChanged = true;
        }
    }
    m_taken = history.size();
    m_first = history.empty() ? nullptr : history.front();
    return hasChanged;
}

std::vector<SharedAlert> CAlertRows::GetRows() const
{
    if (!m_choice.bySymbol)
        return {m_alerts.rbegin(), m_alerts.rend()};
    std::vector<SharedAlert> rows;
    for (const auto& [id, symbol] : m_symbols) {
        if (symbol.matches)
            rows.push_back(symbol.latest);
    }
    return rows;
}
