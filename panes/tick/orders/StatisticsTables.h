// Tables with the figures of orders and trades.
#pragma once

#include "panes/tick/orders/FigureTable.h"
#include "panes/tick/orders/OrderFigures.h"

UINT GetScopeNameId(OrderScope scope);

FigureTable MakeMarketTable(const CStockKey& index, OrderScope scope, AtLimits atLimits);
FigureTable MakeDerivativeTable(const CStockKey& symbol);  // for a contract, or an index whose volumes count units
FigureTable MakeBlockTable(OrderFigures figures);          // for block orders; a side without orders has no average
FigureTable MakeMatchTable(const CStockKey& index);

CString FormatAmount(int units);  // writes `units` in ten thousands
