#pragma once

// What the views of a tick pane can show of a symbol.
enum SymbolTrait : unsigned {
    HasTradingDay = 1,
    HasVolume = 2,  // the chart of the day can show traded volumes
    HasVolumeAtPrice = 4,
    HasPriceAnalysis = 8  // has trades and waiting orders for each price
};

bool TypeHas(int symbolType, SymbolTrait trait);
