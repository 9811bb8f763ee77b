// Stores the system messages of the last days, in one file for each day.
#pragma once

#include "platform/core/Calendar.h"

struct SystemMessage;

struct MsgRecord {
    MsgRecord() = default;
    explicit MsgRecord(const SystemMessage& message);

    // True when the message is for all users of the program.
    bool IsForAll() const { return idType == "1"; }

    CString title, content, link, source, sequence;
    CTime time;
    CString idType, id, applicationId;  // the user and the program that the message is for
};

void SaveMsgRecords(const std::vector<MsgRecord>& records);  // a message without a time gets the machine's
std::vector<MsgRecord> LoadMsgRecords();  // returns the stored messages, the oldest first; damaged files are kept aside
