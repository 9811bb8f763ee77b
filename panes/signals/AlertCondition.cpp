/*
 * Tests trade volumes against the user's limits, turns these limits into text and back, and builds
 * the settings fields that edit them. Each field reaches its condition through `conditionsOf` and
 * Find, which adds the condition if there is none yet. Showing a field works on a clone of the
 * data, while changing one stores the whole condition, so that switch and limit are kept together.
 * Write and Read both pass over conditions without a limit.
 */
#include "panes/signals/AlertCondition.h"

#include "modules/utility/TextUtil.h"
#include "protocol/feed/Kinds.h"

namespace {

constexpr UINT IDS_ABOVE_LOTS = 27803;    // 台股單量大於 (張)
constexpr UINT IDS_ABOVE_SHARE = 27804;   // 單量大於昨量 (%)
constexpr UINT IDS_ABOVE_SHARES = 27805;  // 港股單量大於 (萬股)
constexpr UINT IDS_ABOVE_HANDS = 27806;   // 陸股單量大於 (手)

constexpr int MOST_LOTS = 1'000'000;
constexpr int SHARES_OF_HONG_KONG_LIMIT = 10'000;

constexpr struct {
    int market;
    UINT volumeLabel;
} REGIONS[] = {
    {Exchange::Taiwan, IDS_ABOVE_LOTS}, {Exchange::HongKong, IDS_ABOVE_SHARES}, {Exchange::Shanghai, IDS_ABOVE_HANDS}};

using ConditionsOf = std::function<AlertConditions&(CModeData&)>;

// The reference points into the vector, so it holds only until another condition is added.
AlertCondition& Find(AlertConditions& conditions, int market, int type)
{
    const auto found = std::ranges::find_if(
        conditions, [&](const AlertCondition& each) { return each.market == market && each.type == type; });
    return found != conditions.end() ? *found : conditions.emplace_back(AlertCondition{market, type});
}

// Adds a check box and the limit that it switches on.
void AddFields(std::vector<SettingField>& fields, const ConditionsOf& conditionsOf, int market, int type, UINT label,
               int least = 1)
{
    const auto read = [=](const CModeData& data) {
        // The type is the index: without a stored value, a volume limit starts at 100 and a share
        // limit at 1.
        constexpr int FIRST_LIMIT[] = {100, 1};
        // Find may append a condition, so it gets a clone; showing the sheet must not change
        // `data`.
        AlertCondition condition = Find(conditionsOf(*data.Clone()), market, type);
        if (condition.values.empty())
            condition.values = {FIRST_LIMIT[type]};
        return condition;
    };
    const auto change = [=](CModeData& data, auto edit) {
        // Starts from what the sheet shows, defaults included. Ticking the box of a missing volume
        // condition therefore stores the limit 100 too, and the setter of the limit can rely on
        // `values.front()`.
        const AlertCondition before = read(data);
        edit(Find(conditionsOf(data), market, type) = before);
    };
    fields.push_back({SettingField::Kind::Check, label,
                      [=](const CModeData& data) -> SettingValue { return read(data).isEnabled; },
                      [=](CModeData& data, const SettingValue& value) {
                          change(data, [&](AlertCondition& each) { each.isEnabled = std::get<int>(value) != 0; });
                      }});
    fields.back().isBeside = type != AlertCondition::Volume;
    fields.push_back({.kind = SettingField::Kind::Number,
                      .get = [=](const CModeData& data) { return read(data).values.front(); },
                      .set =
                          [=](CModeData& data, const SettingValue& value) {
                              change(data, [&](AlertCondition& each) { each.values.front() = std::get<int>(value); });
                          },
                      .range = {least, MOST_LOTS},
                      .isEnabled = [=](const CModeData& data) { return read(data).isEnabled; },
                      .isBeside = true});
}

}  // namespace

// Compares strictly and leaves `isEnabled` to the caller. Without a value, `at` throws. With 5,000
// for the day before and a limit of 1 percent, the bound is 50: a volume of 51 exceeds it, 50 does
// not.
bool AlertCondition::IsExceededBy(int volume, int volumeOfDayBefore, int sharesPerLot) const
{
    const double limit = values.at(0);
    if (type == ShareOfDayBefore)
        return volume > volumeOfDayBefore * limit / 100;
    // The factor 1.0 makes the product a double, so large volumes cannot overflow int. A limit of
    // 100 means 1,000,000 shares: at 400 shares per lot, 2,500 lots only reach it and 2,501 exceed
    // it.
    return market == Exchange::HongKong ? 1.0 * volume * sharesPerLot > limit * SHARES_OF_HONG_KONG_LIMIT
                                        : volume > limit;
}

CString AttrText<AlertConditions>::Write(const AlertConditions& conditions)
{
    std::vector<CString> texts;
    for (const AlertCondition& condition : conditions) {
        std::vector<int> numbers{condition.market, condition.type, condition.isEnabled};
        numbers.insert(numbers.end(), condition.values.begin(), condition.values.end());
        if (!condition.values.empty())
            texts.push_back(AttrText<std::vector<int>>::Write(numbers));
    }
    return Join(texts, ";");
}

// Parts with fewer than four numbers are dropped and the rest are kept, so the result always holds
// a list, possibly an empty one.
std::optional<AlertConditions> AttrText<AlertConditions>::Read(cstr text)
{
    enum { MARKET, TYPE, ENABLED, FIRST_VALUE };
    AlertConditions conditions;
    for (cstr part : Split(text, ';', EmptyParts::Skip)) {
        const auto numbers = AttrText<std::vector<int>>::Read(part);
        if (numbers && numbers->size() > FIRST_VALUE)
            conditions.push_back({numbers->at(MARKET),
                                  numbers->at(TYPE),
                                  numbers->at(ENABLED) != 0,
                                  {numbers->begin() + FIRST_VALUE, numbers->end()}});
    }
    return conditions;
}

std::vector<SettingField> MakeConditionFields(ConditionsOf conditionsOf, std::function<int(int market)> leastVolumeOf)
{
    std::vector<SettingField> fields;
    for (const auto& [market, volumeLabel] : REGIONS) {
        // The least volume applies to this limit only; the share limit keeps the default minimum
        // of 1.
        AddFields(fields, conditionsOf, market, AlertCondition::Volume, volumeLabel, leastVolumeOf(market));
        AddFields(fields, conditionsOf, market, AlertCondition::ShareOfDayBefore, IDS_ABOVE_SHARE);
    }
    return fields;
}
