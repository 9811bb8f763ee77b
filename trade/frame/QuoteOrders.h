// From a click on a quote to an order. No windows.
#pragma once

#include "modules/trade/logic/Order.h"

class CStockAttr;
class CStockKey;

// A symbol that a service can trade, as an order names it.
struct TradedSymbol {
    CString id, secondId;  // two for a spread: its legs
    int dealType = NyT_DEAL::NotTradable;
};

// nullopt unless the service has the symbol's market and type, and the symbol a trade code.
std::optional<TradedSymbol> FindTradedSymbol(cstr tsid, const CStockAttr& symbol);
bool CanTradeSymbol(cstr tsid, cstr id);  // looks only at the symbol's market

bool IsOrderQuoteField(int field);
UINT QuoteFieldToCommand(int field);  // an OrderCommand

// The field's price, else the last, else the reference price; 0 without any. It may be MARKET_PRICE.
double GetFieldPrice(const CStockKey& symbol, int field);

char SideOfCommand(UINT command);  // NyT_BS::None for commands that name no side

// Without quantity and account. `odd` is 0 or 1 to overrule the command's kind of lots, else -1. Shares that nobody has
// asked for in lots have no trade type yet: they are lots, unless odd ones were begun.
COrder BuildOrder(cstr tsid, const TradedSymbol& symbol, UINT command, char side, double price, int odd = -1);

// Gives an order the terms of the one that was begun. Odd shares stay odd shares. For the same product and side,
// quantity and other terms stay too.
void KeepTermsOf(const COrder& begun, COrder& order);
