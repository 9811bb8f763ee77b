#pragma once

#include "protocol/feed/Kinds.h"
#include "protocol/feed/News.h"

// Alert lists: the conditions that the market watches, each listed like a symbol without quotes.

constexpr int ALERT_LIST_TYPE = 5;

enum class Condition { NewHigh, NewLow, Surge, Plunge, HeavyVolume, LimitUp, LimitDown, LargeTrade, LargeShare };

// True for conditions whose signals also go to the user's alerts, and not only to those who watch the list.
constexpr bool SendsAlerts(Condition condition)
{
    return condition == Condition::HeavyVolume || condition == Condition::LimitUp || condition == Condition::LimitDown;
}

struct AlertList {
    Condition condition;
    const char* code;
    const char* name;  // the list's name, in which %1 stands for a limit that the user sets
    int trend;
    int exchange = Exchange::Taiwan;
};

constexpr AlertList ALERT_LISTS[] = {
    {Condition::NewHigh, "AL000001", "創今日新高", SignalTrend::Up},
    {Condition::NewLow, "AL000002", "創今日新低", SignalTrend::Down},
    {Condition::Surge, "AL000003", "瞬間急拉", SignalTrend::Up},
    {Condition::Plunge, "AL000004", "瞬間急殺", SignalTrend::Down},
    {Condition::HeavyVolume, "AL000005", "瞬間巨量", SignalTrend::Up},
    {Condition::LimitUp, "AL000006", "觸及漲停", SignalTrend::Up},
    {Condition::LimitDown, "AL000007", "觸及跌停", SignalTrend::Down},
    {Condition::LargeTrade, "AL000134", "單量大於%1張", SignalTrend::Neither},
    {Condition::LargeShare, "AL000135", "單量大於昨量%1%", SignalTrend::Neither},
    {Condition::NewHigh, "AL000051", "創今日新高", SignalTrend::Up, Exchange::HongKong},
    {Condition::NewLow, "AL000052", "創今日新低", SignalTrend::Down, Exchange::HongKong},
    {Condition::LargeTrade, "AL000057", "單量大於%1萬股", SignalTrend::Neither, Exchange::HongKong},
    {Condition::LargeShare, "AL000058", "單量大於昨量%1%", SignalTrend::Neither, Exchange::HongKong},
    {Condition::NewHigh, "AL000061", "創今日新高", SignalTrend::Up, Exchange::Shanghai},
    {Condition::NewLow, "AL000062", "創今日新低", SignalTrend::Down, Exchange::Shanghai},
    {Condition::LargeTrade, "AL000064", "單量大於%1手", SignalTrend::Neither, Exchange::Shanghai},
    {Condition::LargeShare, "AL000065", "單量大於昨量%1%", SignalTrend::Neither, Exchange::Shanghai},
};
