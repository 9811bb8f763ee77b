#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"

// Exchanges, symbols, groups and tables. Any thread may ask, also before the login.
// IDs are matched without regard to case; a list of symbols is their IDs joined with ",".

std::vector<ExchangeInfo> NyDGetExch();

SymbolHandle NyDGetSymbol(const CString& id);    // 0: unknown. Handles need no release
SharedAttr NyDGetBaseAttr(SymbolHandle symbol);  // null: unknown
SharedAttr NyDGetBaseAttr(const CString& id);
std::vector<SharedAttr> NyDGetBaseAttrs(const CString& symbols);  // an entry for each ID, null when unknown
std::vector<SharedAttr> NyDGetAllBaseAttrs();
std::vector<SymbolInfo> NyDGetSymbolInfos(const CString& symbols);  // unknown ones left out

std::vector<SymbolInfo> NyDGetSymbolRelation(SymbolHandle symbol, int relation);
std::vector<CString> NyDGetSymbolRelationID(SymbolHandle symbol, int relation);
std::vector<SymbolInfo> NyDGetSymbolBenchmark(SymbolHandle symbol);

// Symbols whose code begins with the text or whose name holds it; an exact match comes first.
std::vector<SymbolInfo> NyDFindSymbol(const CString& text, int exchange = Exchange::Any);

// The codes that orders carry. Empty answers mean "not tradable" and "unknown".
CString NyDGetTradeID(const CString& id);
CString NyDGetKeloID(int exchange, const CString& tradeCode);
std::vector<CString> NyDEX2KeloID2(const CString& exchangeCode);
SharedAttr NyDGetTradeSymbolInfo2(const CString& id);  // null unless tradable

std::vector<SymbolGroup> NyDGetGroups(int groupClass);  // the categories, with all below them

// The symbols of one group. Text pages are grouped under the number of their exchange.
std::vector<SymbolInfo> NyDGetGroupSymbol(int groupClass, const CString& groupId);

TextTable NyDGetInfoTable(int table);
