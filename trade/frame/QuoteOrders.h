// Makes orders from clicks on quotes. Uses no windows.
#pragma once

#include "modules/trade/logic/Order.h"

class CStockAttr;
class CStockKey;

// A symbol that a trade service accepts, by the ids that an order needs.
struct TradedSymbol {
    CString id, secondId;  // ids of the product; a spread has two, one for each leg
    int dealType = NyT_DEAL::NotTradable;
};

// Returns what an order for `symbol` needs; nullopt if the symbol can't be traded through the service.
std::optional<TradedSymbol> FindTradedSymbol(cstr tsid, const CStockAttr& symbol);
// true if the service offers the symbol's market; doesn't check the symbol itself
bool CanTradeSymbol(cstr tsid, cstr id);

bool IsOrderQuoteField(int field);
UINT QuoteFieldToCommand(int field);  // returns an OrderCommand

// Returns the price in `field`, else the last price, else the reference price, else 0. May be MARKET_PRICE.
double GetFieldPrice(const CStockKey& symbol, int field);

// returns the side (buy or sell) of an OrderCommand; NyT_BS::None: the command leaves it open
char SideOfCommand(UINT command);

// Makes an order without quantity and account. `odd`: 1 for odd shares, 0 for whole lots, -1 if `command` decides. An
// order for whole lots may have the tradeType None: KeepTermsOf can still change that to odd shares.
COrder BuildOrder(cstr tsid, const TradedSymbol& symbol, UINT command, char side, double price, int odd = -1);

// KeepTermsOf copies terms from `begun`, the order already in the form, to `order`, which will replace it. Quantity and
// other terms are copied only for the same product and side. Odd shares are also kept for another product, if the
// tradeType of `order` is None.
void KeepTermsOf(const COrder& begun, COrder& order);
