#pragma once

#include "platform/core/Files.h"
#include "protocol/broker/TradeCodes.h"

#include <map>
#include <set>

// CDiary: what was to be sent and what the client said of it, written down before it can go wrong. The file outlasts a
// kill.
class CDiary {
public:
    explicit CDiary(Path file);

    void NoteOrder(cstr cid);                     // call this before the order leaves
    void NoteOutcome(cstr cid, SendState state);  // may be called again: the last outcome holds
    void NoteRow(cstr key);                       // the row is safely in the bucket
    void NoteTouch(cstr key);                     // the touch order may fire from now on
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
    std::map<CString, std::optional<SendState>> m_outcomes;  // outcomes by CID
    std::set<CString> m_rows, m_touches;
    std::map<CString, int> m_counts;
};
