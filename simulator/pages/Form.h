#pragma once

#include "platform/core/String.h"
#include "simulator/broker/Refusal.h"

#include <map>

namespace Pages {

// PageError: thrown to refuse a whole request before anything is done.
struct PageError {
    CString code, text;

    static PageError Of(Broker::Refusal refusal);
    static PageError Malformed() { return {"SIM400", "要求的內容不正確"}; }
    static PageError BadSignature(cstr why) { return {"SIM407", why}; }
    static PageError NotOffered() { return {"SIM404", "模擬券商未提供此功能"}; }
};

// CValues: the values of one row of a request, by position. Number throws PageError for a missing or unreadable value,
// Price only for an unreadable one.
class CValues {
public:
    explicit CValues(std::vector<CString> values)
        : m_values(std::move(values))
    {
    }

    CString Text(std::size_t position) const { return position < m_values.size() ? m_values[position] : CString(); }
    int Number(std::size_t position) const;
    int NumberOr(std::size_t position, int whenEmpty) const
    {
        return Text(position).empty() ? whenEmpty : Number(position);
    }
    Broker::Price Price(std::size_t position) const;  // the value at `position` as a price; 0 for an empty value

    // Returns a copy without the second value, which requests for several orders leave unused.
    CValues WithoutSpare() const;

private:
    std::vector<CString> m_values;
};

// RowGroup: the rows of one account in a request for several accounts. The first value of each row is the account.
struct RowGroup {
    CString accountId, marketLetters;
    std::vector<CValues> rows;
};

// The fields of a request, in UTF-8.
class CForm {
public:
    explicit CForm(std::string_view body);

    CString operator[](cstr name) const;

    // True when a field has a zero byte. In an order that byte would cut off every later answer that lists the order.
    bool HasZeroByte() const;

    // Reads a request with a single row, whose values are the fields p0, p1 and so on.
    CValues OneRow() const;
    // Reads a request with several rows: field p0 is their number, and "|" separates the values of a row.
    std::vector<CValues> SeveralRows() const;
    // Reads a request whose field p0 is a document with the rows of each account.
    std::vector<RowGroup> Groups() const;

private:
    std::map<CString, CString> m_fields;
};

}  // namespace Pages
