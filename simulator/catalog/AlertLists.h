#pragma once

// The conditions that the market watches. Each is listed like a symbol that has no quotes.

constexpr int ALERT_LIST_TYPE = 5;

enum class Condition { NewHigh, NewLow, Surge, Plunge, HeavyVolume, LimitUp, LimitDown };

struct AlertList {
    Condition condition;
    const char* code;
    const char* name;
    bool isBullish;
};

constexpr AlertList ALERT_LISTS[] = {
    {Condition::NewHigh, "AL000001", "創今日新高", true},   {Condition::NewLow, "AL000002", "創今日新低", false},
    {Condition::Surge, "AL000003", "瞬間急拉", true},       {Condition::Plunge, "AL000004", "瞬間急殺", false},
    {Condition::HeavyVolume, "AL000005", "瞬間巨量", true}, {Condition::LimitUp, "AL000006", "觸及漲停", true},
    {Condition::LimitDown, "AL000007", "觸及跌停", false},
};
