// Functions that make the views which only the Hong Kong page has. Each view works in any ITickHost.
#pragma once

#include "panes/tick/TickChildWnd.h"

std::unique_ptr<CTickChildWnd> MakeHKQuoteList();    // a list of 22 figures with their labels
std::unique_ptr<CTickChildWnd> MakeHKSymbolInfo();   // the stock's own text pages
std::unique_ptr<CTickChildWnd> MakeHKTrades();       // a line with the stock's trend, and its trades below
std::unique_ptr<CTickChildWnd> MakeHKInOutPanel();   // the share of inner and outer volume
std::unique_ptr<CTickChildWnd> MakeHKBidAsk();       // five levels with their order counts
std::unique_ptr<CTickChildWnd> MakeHKRatings();      // one line that shows the latest ratings in turn
std::unique_ptr<CTickChildWnd> MakeHKBrokerQueue();  // the brokers that wait at each price

// The index that MakeHKIndexStrip shows until the user chooses another.
enum class FirstIndex { OfMarket, OfSector };
std::unique_ptr<CTickChildWnd> MakeHKIndexStrip(FirstIndex first);
