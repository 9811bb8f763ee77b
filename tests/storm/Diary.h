#pragma once

#include "platform/core/Files.h"
#include "protocol/broker/TradeCodes.h"

#include <map>
#include <set>

// CDiary: a file with the orders that were to be sent, and what the client has said of each. Each line is in the file
// before its function returns, so it is kept when the process is killed.
class CDiary {
public:
    explicit CDiary(Path file);

    void NoteOrder(cstr cid);  // notes an order; call this before it leaves
    // Notes what the client says of an order; may be called again: the last outcome holds.
    void NoteOutcome(cstr cid, SendState state);
    void NoteRow(cstr key);    // notes a row that is safely stored in the order list
    void NoteTouch(cstr key);  // notes a touch order that may fire from now on
    void NoteCount(cstr name);

    int GetOrderCount() const { return static_cast<int>(m_outcomes.size()); }
    const std::map<CString, std::optional<SendState>>& GetOutcomes() const { return m_outcomes; }
    const std::set<CString>& GetRows() const { return m_rows; }
    const std::set<CString>& GetTouches() const { return m_touches; }
    const std::map<CString, int>& GetCounts() const { return m_counts; }

private:
    void Write(cstr line);
    void Read(cstr line);

    const Path m_file;
    std::map<CString, std::optional<SendState>> m_outcomes;  // by CID; nothing: no outcome yet
    std::set<CString> m_rows, m_touches;
    std::map<CString, int> m_counts;
};
