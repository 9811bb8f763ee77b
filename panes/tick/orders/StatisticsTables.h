// Which figure stands where in the tables of orders and trades.
#pragma once

#include "panes/tick/orders/FigureTable.h"
#include "panes/tick/orders/OrderFigures.h"

UINT GetScopeNameId(OrderScope scope);

FigureTable MakeMarketTable(const CStockKey& index, OrderScope scope, AtLimits atLimits);
FigureTable MakeDerivativeTable(const CStockKey& symbol);  // also for an index that counts units
FigureTable MakeBlockTable(OrderFigures figures);          // a side without orders has no average
FigureTable MakeMatchTable(const CStockKey& index);

CString FormatAmount(int units);  // in ten thousands
