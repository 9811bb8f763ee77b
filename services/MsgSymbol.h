#pragma once

#include "modules/trade/messages/KeyedRecord.h"
#include "platform/core/String.h"

#include <algorithm>
#include <map>

// CMsgSymbol: a subscription of trade messages, with a copy of the records received so far.
struct CMsgSymbol {
    // Reads records from the module, where the first has the number 1. False if none of them is new or has changed.
    bool UpdateData(int first, int count);
    void MarkAllChanged();
    void ClearData();
    bool IsChanged(int row) const { return std::ranges::count(changedRows, row) > 0; }

    CString messageId, messageKey;
    int serviceIndex = 0;
    int accountKind = -1;  // kind of the account that the messages are about; -1: subscribed by name
    CString displayText;   // name of the account
    int references = 0;
    int state = 0;  // the channel's new state, a ChannelState; only set in notices about a channel

    std::vector<CString> rows;
    std::vector<int> changedRows;  // indexes of the rows whose text the last update has replaced
    int firstUpdatedRow = 0, updatedCount = 0;
    CString instantData;  // the pushed record, or other text, that arrived last
};

// The fields of a pushed record, by their numbers. If the text is no such record, both maps are empty.
struct PushRecord {
    using enum KeyedRecord::HeadTag;

    static PushRecord Read(cstr text);

    std::map<int, CString> head, body;
};
