// Changes of a prepared order's terms with all that follows, and the choices for each term. No windows.
#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/orderentry/OrderGridKinds.h"

namespace OrderEdits {

// The quantity as a row shows it: lots, or shares where they are odd or foreign.
int GetShownUnit(const COrder& order);
int GetMostShown(const COrder& order);
void SetShownVolume(COrder& order, double shown);  // a volume that is not allowed becomes none

// SetTradeType and SetUnitKind keep the number that is shown and change its unit. An order that would get larger by
// that has no quantity then.
void SetTradeType(COrder& order, int tradeType);
void SetUnitKind(COrder& order, bool isOddShares);

void SetSide(COrder& order, char side);  // for an order of two legs: its net side, which turns both legs
void SetOrderType(COrder& order, int orderType);
void SetPrice(COrder& order, double price, ViewEdition edition);
void SetPriceType(COrder& order, int priceType, ViewEdition edition);  // a limit order starts where it trades at once
// Sets the order to the market, or to the nearest to it that the kind of trade has.
void SetToMarket(COrder& order, ViewEdition edition);
void SetLongLived(COrder& order, bool isLongLived);
void FitToSimulation(COrder& order);  // simulated trading knows only stock orders that rest at a limit

double GetFitPrice(const COrder& order);
bool CanSellFirst(const COrder& order);
bool HasPriceOfItsOwn(const COrder& order);  // false at a closing price or in an auction

std::vector<int> GetOrderTypes(const COrder& order, ViewEdition edition);
std::vector<int> GetPriceTypes(const COrder& order, ViewEdition edition);  // the price types besides the limit
std::vector<int> GetConditions(const COrder& order);

// Why a row cannot be sent: a tag for the log, and the words.
struct Problem {
    const char* tag;
    CString text;
};
std::optional<Problem> FindProblem(const COrder& order);

}  // namespace OrderEdits
