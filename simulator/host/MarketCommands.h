#pragma once

struct ServiceContext;
class CMarket;
class CMarketFeed;

// Adds the tester's commands that make things happen: price, halt, news, alert, signal, event, message.
void AddMarketCommands(ServiceContext& context, CMarket& market, CMarketFeed& feed);
