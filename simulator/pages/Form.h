#pragma once

#include "platform/core/String.h"
#include "simulator/broker/Refusal.h"

#include <map>

namespace Pages {

// PageError turns a request down as a whole, before anything is done.
struct PageError {
    CString code, text;

    static PageError Of(Broker::Refusal refusal);
    static PageError Malformed() { return {"SIM400", "要求的內容不正確"}; }
    static PageError BadSignature(cstr why) { return {"SIM407", why}; }
    static PageError NotOffered() { return {"SIM404", "模擬券商未提供此功能"}; }
};

// The values of one row, by position. A missing or unreadable value throws PageError.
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
    Broker::Price Price(std::size_t position) const;  // 0 for an empty value

    // The row without its second value.
    CValues WithoutSpare() const;

private:
    std::vector<CString> m_values;
};

// The rows of one account in a mixed batch; the first value of each is its account.
struct RowGroup {
    CString accountId, marketLetters;
    std::vector<CValues> rows;
};

// The fields of a request, in UTF-8.
class CForm {
public:
    explicit CForm(std::string_view body);

    CString operator[](cstr name) const;

    // True when a text has a zero byte. Kept in an order, it would end every later answer that lists the order.
    bool HasZeroByte() const;

    CValues OneRow() const;                    // fields p0, p1 and so on are the values
    std::vector<CValues> SeveralRows() const;  // field p0 is the number of rows; "|" separates the values of a row
    std::vector<RowGroup> Groups() const;      // field p0 is a document with the rows

private:
    std::map<CString, CString> m_fields;
};

}  // namespace Pages
