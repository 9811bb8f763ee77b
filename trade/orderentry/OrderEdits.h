// Changes one term of a prepared order together with all terms that depend on it, and lists the choices for each term.
// Uses no windows.
#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/orderentry/OrderGridKinds.h"

namespace OrderEdits {

// Returns the number of shares or contracts in one unit of the displayed quantity: a lot, or 1 for odd lots and foreign
// shares.
int GetShownUnit(const COrder& order);
int GetMostShown(const COrder& order);
void SetShownVolume(COrder& order, double shown);  // sets 0 if the quantity is invalid

// SetTradeType and SetUnitKind may change the unit of the quantity, for instance from lots to shares. The displayed
// number stays the same. If that would make the order larger, the quantity is cleared.
void SetTradeType(COrder& order, int tradeType);
void SetUnitKind(COrder& order, bool isOddShares);

// For an order with two legs, `side` is the side of the whole order. Changing it reverses both legs.
void SetSide(COrder& order, char side);
void SetOrderType(COrder& order, int orderType);
void SetPrice(COrder& order, double price, ViewEdition edition);
// Sets the price type, and a price that fits it: a limit order gets one at which it trades at once.
void SetPriceType(COrder& order, int priceType, ViewEdition edition);
// Makes a market order, or where these don't exist an order at the day's limit price.
void SetToMarket(COrder& order, ViewEdition edition);
void SetLongLived(COrder& order, bool isLongLived);
// Changes an order for stocks to what simulated trading accepts: a limit order that is valid for the whole day.
void FitToSimulation(COrder& order);

double GetFitPrice(const COrder& order);
bool CanSellFirst(const COrder& order);
bool HasPriceOfItsOwn(const COrder& order);  // false at the closing price and in an auction: such orders name no price

std::vector<int> GetOrderTypes(const COrder& order, ViewEdition edition);
// The price types that can be chosen besides the limit.
std::vector<int> GetPriceTypes(const COrder& order, ViewEdition edition);
std::vector<int> GetConditions(const COrder& order, ViewEdition edition);

// Why an order can't be sent: a short tag for the log, and the text for the user.
struct Problem {
    const char* tag;
    CString text;
};
std::optional<Problem> FindProblem(const COrder& order);

}  // namespace OrderEdits
