#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"
#include "protocol/feed/BenchmarkInfo.h"

// Looks up exchanges, symbols, groups and tables. Any thread may call, also before the login. Upper and lower case in
// IDs make no difference; a list of symbols is their IDs joined with ",".

std::vector<ExchangeInfo> NyDGetExch();

SymbolHandle NyDGetSymbol(const CString& id);    // 0: unknown symbol
SharedAttr NyDGetBaseAttr(SymbolHandle symbol);  // null: unknown symbol
SharedAttr NyDGetBaseAttr(const CString& id);
std::vector<SharedAttr> NyDGetBaseAttrs(const CString& symbols);  // an entry for each ID; null for an unknown symbol
std::vector<SharedAttr> NyDGetAllBaseAttrs();
std::vector<SymbolInfo> NyDGetSymbolInfos(const CString& symbols);  // leaves out unknown symbols

std::vector<SymbolInfo> NyDGetSymbolRelation(SymbolHandle symbol, int relation);
std::vector<CString> NyDGetSymbolRelationID(SymbolHandle symbol, int relation);
std::vector<BenchmarkInfo> NyDGetSymbolBenchmark(SymbolHandle symbol);

// Returns the symbols whose code begins with `text` or whose name contains it; an exact match comes first.
std::vector<SymbolInfo> NyDFindSymbol(const CString& text, int exchange = Exchange::Any);

// Converts between IDs and the codes that orders use. Empty: the symbol cannot be traded, or is unknown.
CString NyDGetTradeID(const CString& id);
CString NyDGetKeloID(int exchange, const CString& tradeCode);
std::vector<CString> NyDEX2KeloID2(const CString& exchangeCode);
SharedAttr NyDGetTradeSymbolInfo2(const CString& id);  // null when the symbol cannot be traded

std::vector<SymbolGroup> NyDGetGroups(int groupClass);  // the categories, each with all its groups and symbols

// The symbols of one group. For groups of text pages, `groupClass` is the number of their exchange.
std::vector<SymbolInfo> NyDGetGroupSymbol(int groupClass, const CString& groupId);

TextTable NyDGetInfoTable(int table);
