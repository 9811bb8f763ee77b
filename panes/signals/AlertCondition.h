#pragma once

#include "panekit/framework/sheet/SettingsPages.h"

// One of the user's own limits for single trades.
struct AlertCondition {
    // The numbers are stored.
    enum Type : int { Volume, ShareOfDayBefore, None };  // in lots (Hong Kong: 10,000 shares); in percent

    int market = 0;  // an exchange; Shanghai stands for the mainland
    int type = None;
    bool isEnabled = false;
    std::vector<int> values;  // the first value is the limit

    bool IsExceededBy(int volume, int volumeOfDayBefore, int sharesPerLot) const;
    bool operator==(const AlertCondition&) const = default;
};

using AlertConditions = std::vector<AlertCondition>;

// "market,type,enabled,value...;..."
template <>
struct AttrText<AlertConditions> {
    static CString Write(const AlertConditions& conditions);
    static std::optional<AlertConditions> Read(cstr text);
};

// For a settings sheet: the limits of each market, each with a switch.
std::vector<SettingField> MakeConditionFields(
    std::function<AlertConditions&(CModeData&)> conditionsOf,
    std::function<int(int market)> leastVolumeOf = [](int) { return 1; });
