// Turns the plug-in's records into those of the trade proxy.
#pragma once

#include "protocol/broker/OrderRecords.h"
#include "protocol/plugin/ResultRecords.h"

// MessageOf converts the broker's message for the user, and makes it one line: control characters become blanks. With
// line feeds in it, a popup would grow too tall, and an order form would show only the first words.
CString MessageOf(cstr big5);

NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultOrder& order);
NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultTfxOrder& order);
NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultHKOrder& order);  // without its fills, which the broker sends apart

// Returns an order as the broker has answered it, after he has accepted it or a change of it. nullopt: the answer tells
// too little about the changed order.
std::optional<NyTP_QUERYORDER_RECORD> ToRecord(const Ts::CResultAnyOrder& answer, const NyTP_ORDER_ROW& sent,
                                               OrderAction action);

// A fill from a list of fills, and what the list tells of its order.
struct ListedFill {
    NyTP_ORDER_TERMS order;
    NyTP_ORDER_DETAIL detail;
};

ListedFill ToRecord(const Ts::CResultMatch& fill);
ListedFill ToRecord(const Ts::CResultTfxMatch& fill);
ListedFill ToRecord(const Ts::CResultHKMatch& fill);
NyTP_HOLDING ToRecord(const Ts::CResultHolding& holding);
NyTP_HOLDING ToRecord(const Ts::CResultHKHolding& holding);
NyTP_TFX_QUERYOI_REC ToRecord(const Ts::CResultTfxPosition& position);
