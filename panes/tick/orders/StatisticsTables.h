// Tables with the figures of orders and trades.
#pragma once

#include "panes/tick/orders/FigureTable.h"
#include "panes/tick/orders/OrderFigures.h"

UINT GetScopeNameId(OrderScope scope);

FigureTable MakeMarketTable(const CStockKey& index, OrderScope scope, AtLimits atLimits);
FigureTable MakeDerivativeTable(const CStockKey& symbol);  // also for an index whose volumes count units
FigureTable MakeBlockTable(OrderFigures figures);          // without orders on a side, its average is left out
FigureTable MakeMatchTable(const CStockKey& index);

CString FormatAmount(int units);  // in units of ten thousand
