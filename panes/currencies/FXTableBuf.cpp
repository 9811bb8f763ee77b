/*
 * Holds one rate per currency and derives the texts of the cross rates from them on demand. Reset
 * sizes the table. UpdateRate then notes the time at which a shown text changed, and ExpireChanges
 * clears such notes once they are 3 seconds old.
 */
#include "panes/currencies/FXTableBuf.h"

namespace {

constexpr std::int64_t SHOWN_SECS = 3;

}  // namespace

void CFXTableBuf::Reset(std::vector<Rate> rates)
{
    m_rates = std::move(rates);
    m_changeTimes.assign(m_rates.size() * m_rates.size(), 0);
}

void CFXTableBuf::UpdateRate(int currency, Rate rate, std::int64_t now)
{
    const auto texts = [this, currency] {
        std::vector<CString> texts;
        for (int other = 0; other < GetSize(); ++other) {
            texts.push_back(GetText(currency, other));
            texts.push_back(GetText(other, currency));
        }
        return texts;
    };
    // Texts are compared, not numbers, so a move from 1.00001 to 1.00002 marks no cell. The
    // diagonal is constant and is not marked either.
    const std::vector<CString> before = texts();
    m_rates[currency] = rate;
    const std::vector<CString> after = texts();
    for (int other = 0; other < GetSize(); ++other) {
        if (before[2 * other] != after[2 * other])
            m_changeTimes[currency * GetSize() + other] = now;
        if (before[2 * other + 1] != after[2 * other + 1])
            m_changeTimes[other * GetSize() + currency] = now;
    }
}

bool CFXTableBuf::ExpireChanges(std::int64_t now)
{
    bool hasExpired = false;
    for (std::int64_t& time : m_changeTimes) {
        // A time of 0 means no recent change. A change noted at 100 still stands at 102 and ends
        // at 103.
        if (time != 0 && now - time >= SHOWN_SECS) {
            time = 0;
            hasExpired = true;
        }
    }
    return hasExpired;
}

CString CFXTableBuf::GetText(int row, int column) const
{
    if (row == column)
        return "1";
    const Rate from = m_rates[row], to = m_rates[column];
    return from && to ? CString(fmt::format("{:.4f}", *to / *from)) : CString("--");
}
