#pragma once

#include "modules/trade/messages/KeyedRecord.h"
#include "platform/core/String.h"

#include <algorithm>
#include <map>

// CMsgSymbol: a subscribed store of trade messages, with a copy of its records.
struct CMsgSymbol {
    // Reads records from the module; the first has the number 1. False when none of them is new or different.
    bool UpdateData(int first, int count);
    void MarkAllChanged();
    void ClearData();
    bool IsChanged(int row) const { return std::ranges::count(changedRows, row) > 0; }

    CString messageId, messageKey;
    int serviceIndex = 0;
    int accountKind = -1;  // -1: subscribed by name
    CString displayText;   // name of the account
    int references = 0;
    int state = 0;  // a ChannelState, in a notice about a channel

    std::vector<CString> rows;
    std::vector<int> changedRows;  // rows that the last update replaced
    int firstUpdatedRow = 0, updatedCount = 0;
    CString instantData;  // the last instant text or pushed record
};

// The fields of a pushed record by number. Both are empty for a text that is no such record.
struct PushRecord {
    using enum KeyedRecord::HeadTag;

    static PushRecord Read(cstr text);

    std::map<int, CString> head, body;
};
