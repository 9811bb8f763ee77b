#pragma once

// Indicators that a table row alone can't describe: the functions that make them, and titles that no pattern can give.

#include "charts/indicators/Spec.h"

using TAMakerFunction = std::remove_pointer_t<TAMaker>;
TAMakerFunction MakeVolume, MakeNetBuying, MakeComparedSymbol;
TAMakerFunction MakeTowerLine, MakeNewPriceLine;
TAMakerFunction MakeBands, MakeIKH, MakeControllerCost, MakeZigZag, MakeVolumeByPrice;

using TATitleFunction = std::remove_pointer_t<TATitle>;
TATitleFunction AverageTitle, BandTitle, ChannelTitle, StopTitle, ZigZagTitle;
TATitleFunction BiasDifferenceTitle, NetBuyingTitle, ComparedSymbolTitle, ListEntryTitle;
