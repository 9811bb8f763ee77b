#pragma once

#include "panekit/framework/sheet/SettingsPages.h"

// A limit of the user's own for the volume of single trades.
struct AlertCondition {
    // Page files store these numbers.
    // Volume is in lots (Hong Kong: 10,000 shares), ShareOfDayBefore in percent.
    enum Type : int { Volume, ShareOfDayBefore, None };

    int market = 0;  // the exchange for which the limit is; Shanghai stands for the mainland
    int type = None;
    bool isEnabled = false;
    std::vector<int> values;  // the first value is the limit

    bool IsExceededBy(int volume, int volumeOfDayBefore, int sharesPerLot) const;
    bool operator==(const AlertCondition&) const = default;
};

using AlertConditions = std::vector<AlertCondition>;

// As text: "market,type,enabled,value...;..."
template <>
struct AttrText<AlertConditions> {
    static CString Write(const AlertConditions& conditions);
    static std::optional<AlertConditions> Read(cstr text);
};

// The fields of a settings sheet for the limits of each market, each with its switch.
std::vector<SettingField> MakeConditionFields(
    std::function<AlertConditions&(CModeData&)> conditionsOf,
    std::function<int(int market)> leastVolumeOf = [](int) { return 1; });
