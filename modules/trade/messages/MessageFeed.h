// The side of the trade messages that brokers and the order router write to. Any thread may call.
#pragma once

#include "platform/core/String.h"

void AppendMessages(cstr messageId, cstr messageKey, std::vector<CString> records);
void ReplaceMessages(cstr messageId, cstr messageKey, std::vector<CString> records);

// Hands a keyed record to the client's ITradeMsgEvent, if it listens to that symbol.
void PushMessage(cstr messageId, cstr messageKey, CString record);

// Tells the open channels that the line has gone or come back.
void SetMessageLine(bool isUp);
