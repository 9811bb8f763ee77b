// The functions with which brokers and the order router write trade messages. Any thread may call.
#pragma once

#include "protocol/broker/BrokerSession.h"

void AppendMessages(cstr messageId, cstr messageKey, std::vector<CString> records);
void ReplaceMessages(cstr messageId, cstr messageKey, std::vector<CString> records);

// Passes a record to the client's ITradeMsgEvent, if this message ID and key were added by NyTAddMsg.
void PushMessage(cstr messageId, cstr messageKey, CString record);

// Tells all open channels how the connection to the broker is.
void SetMessageLine(BrokerLine line);
