/*
 * Loads, saves, compares and looks up the settings of the main chart and of the sub charts. Lists
 * of attribute names with member pointers drive this, so a value added to a list takes part in
 * loading, saving and comparing at once. Loading starts from the defaults, overlays what is
 * stored, converts values of older versions and limits the result last, so conversions may rely on
 * the old units. Saving goes through the same lists.
 */
#include "charts/kline/settings/ChartRecords.h"

#include "charts/kline/settings/ParamLayouts.h"

namespace {

using Main = CKChartMainSetting;
using Sub = CKChartSubSetting;

// A part of an overlay's settings, and the name of the attribute that stores it. Null: not stored.
template <class T>
struct OverlayPart {
    const char* attribute;
    T Main::*value;
};

// Calls `visit` for each indicator over the prices except the averages, with its switch and the parameters of its
// formula. Loading, saving, comparing and drawing all use this list.
void ForEachOverlay(auto&& visit)
{
    // The first part is the switch, the others are parameters, in the order in which
    // GetOverlayParams hands them over. An overlay with a switch alone, like this one, has no
    // parameters and yields zeros there.
    visit(IndicatorId::Alligator, OverlayPart{"Alligator", &Main::Alligator});
    visit(IndicatorId::Channel, OverlayPart{"bMAChnnel", &Main::bMAChnnel}, OverlayPart{"MAChannel", &Main::MAChannel});
    visit(IndicatorId::Bands, OverlayPart{"bBBand", &Main::bBBand}, OverlayPart{"BBand", &Main::BBand});
    visit(IndicatorId::SAR, OverlayPart{"bSAR", &Main::bSAR}, OverlayPart{"SAR", &Main::SAR});
    visit(IndicatorId::CDP, OverlayPart{"CDP", &Main::CDP});
    visit(IndicatorId::IKH, OverlayPart{"bIKH", &Main::bIKH}, OverlayPart{"IKH", &Main::IKH});
    visit(IndicatorId::VolumeByPrice, OverlayPart{"bPVHAccum", &Main::bPVHAccum},
          OverlayPart{"PVHAccum", &Main::PVHAccum}, OverlayPart{"PVDisplayType", &Main::PVDisplayType});
    visit(IndicatorId::ZigZag, OverlayPart{"bZigZag", &Main::bZigZag}, OverlayPart{"ZGParam", &Main::ZGParam},
          OverlayPart{"ZGParamType", &Main::ZGParamType}, OverlayPart{"ZGCalcBasis", &Main::ZGCalcBasis});
    // Without a name the switch is skipped by ForEachAttribute, so it is neither loaded nor saved,
    // and operator== has to compare it separately.
    visit(IndicatorId::ControllerCost, OverlayPart{nullptr, &Main::bCtrlCost});
}

// Calls `visit` for each stored attribute, in the order of the file.
void ForEachAttribute(const Main&, auto&& visit)
{
    visit("Type", &Main::Type);
    visit("OX", &Main::OX);
    visit("TLB", &Main::TLB);
    visit("bMA", &Main::bMA);
    visit("MA", &Main::MA);
    ForEachOverlay([&](int, auto isShown, auto... parameters) {
        if (isShown.attribute)
            visit(isShown.attribute, isShown.value);
        (visit(parameters.attribute, parameters.value), ...);
    });
    visit("YRatio", &Main::YRatio);
    visit("Coord", &Main::Coord);
    visit("CompareSymbol", &Main::CompareSymbol);
    visit("MACalcType", &Main::MACalcType);
    visit("MABasisType", &Main::MABasisType);
}

void ForEachAttribute(const Sub&, auto&& visit)
{
    visit("SubChart", &Sub::SubChart);
    visit("ID", &Sub::ID);
    visit("nParam", &Sub::nParam);
    visit("Param", &Sub::Param);
    visit("YRatio", &Sub::YRatio);
    visit("LabelShowType", &Sub::LabelShowType);
    visit("ShowLine", &Sub::ShowLine);
}

// A missing attribute leaves `value` as it is, which is the default that ReadRecord has put there.
template <class T>
void Read(const IAttrSet& set, cstr name, T& value)
{
    value = set.Get<T>(name).value_or(value);
}

// Reads a list of numbers. Older files hold shorter lists: the values that they lack stay as they are.
template <class T, size_t size>
void Read(const IAttrSet& set, cstr name, std::array<T, size>& values)
{
    // A stored list that is longer than the array is cut. If 4 numbers are stored for an array of
    // 6, the first 4 are replaced and the last 2 keep their defaults.
    if (const auto stored = set.Get<std::vector<int>>(name))
        std::copy_n(stored->begin(), std::min(size, stored->size()), values.begin());
}

template <class T>
void Write(IAttrSet& set, cstr name, const T& value)
{
    set.Set(name, value);
}

template <class T, size_t size>
void Write(IAttrSet& set, cstr name, const std::array<T, size>& values)
{
    set.Set(name, std::vector<int>(values.begin(), values.end()));
}

template <class Record>
void ReadRecord(const IAttrSet& set, Record& record, const Record& defaults)
{
    // Has to come first: the readers change only what is stored, so values of a previous load
    // would otherwise remain. The record passed below merely selects the list; access goes through
    // the member pointers.
    record = defaults;
    ForEachAttribute(record, [&](const char* name, auto member) { Read(set, name, record.*member); });
}

// Writes the values that differ from their defaults. A default value is written, too, if the element already has the
// attribute, or the old value would stay in the file.
template <class Record>
void WriteRecord(IAttrSet& set, const Record& record, const Record& defaults)
{
    ForEachAttribute(record, [&](const char* name, auto member) {
        if (record.*member != defaults.*member || set.GetText(name))
            Write(set, name, record.*member);
    });
}

// Valid values are 0 to count - 1. Others are replaced by the fallback and not clamped, because
// they number choices, among which the nearest one means nothing.
void KeepBelow(int count, int& value, int fallback)
{
    if (value < 0 || value >= count)
        value = fallback;
}

void Limit(int& value, const Range& range)
{
    // All three values are brought to one 64-bit type for the comparison, then the result returns
    // to int.
    value = static_cast<int>(std::clamp<std::int64_t>(value, range.min, range.max));
}

template <size_t size>
void Limit(std::array<int, size>& values, const Range& range)
{
    for (int& value : values)
        Limit(value, range);
}

template <size_t size>
void Limit(std::array<int, size>& values, const std::array<Range, size>& ranges)
{
    for (size_t i = 0; i < size; ++i)
        Limit(values[i], ranges[i]);
}

// The overlay's switch in `setting`; null for an unknown id.
auto* FindOverlaySwitch(auto& setting, int id)
{
    // The averages are kept in an array and are not in the list of overlays, so their ids are
    // turned into indices here.
    if (id >= IndicatorId::FirstAverage && id <= IndicatorId::LastAverage)
        return &setting.bMA[id - IndicatorId::FirstAverage];
    // Takes its constness from `setting`, so one function serves both reading and changing the
    // switch.
    decltype(&setting.bMA[0]) found = nullptr;
    ForEachOverlay([&](int overlay, auto isShown, auto...) {
        if (overlay == id)
            found = &(setting.*isShown.value);
    });
    return found;
}

// Returns the place after what was written, so calls can be chained over parameters that are
// single numbers or arrays. The target must have room for all of them.
int* Append(int* to, int parameter)
{
    *to = parameter;
    return to + 1;
}

template <size_t size>
int* Append(int* to, const std::array<int, size>& parameters)
{
    return std::ranges::copy(parameters, to).out;
}

// Fills in the parameters and lines that indicators did not have yet when an older file was written. Version 109
// already had all of them.
void UpgradeParameters(Sub& sub, const IAttrSet& set, int version)
{
    constexpr int CCI = 1016, FAST_KD = 1003;
    // The steps below run from older to newer changes, and a file takes each one that is newer
    // than itself: version 110 skips the step for 108 but takes those for 113, 114 and 115.
    const auto isOlderThan = [version](int change) { return version < change && version != 109; };
    const int id = sub.GetIndicatorID();
    TAParams& p = sub.nParam;

    if (isOlderThan(108) && id == CCI)
        p = {p[0], 28, 42, 3};
    // The right side is evaluated before the assignment, so `p[1]` still is the stored value. For
    // KDJ it moves to the fourth place: {9, 5, ...} becomes {9, 3, 3, 5}. If the file has no
    // nParam, the fourth value is 1.
    if (isOlderThan(113)) {
        if (id == IndicatorId::KD)
            p = {p[0], 3, 3, p[3]};
        else if (id == FAST_KD)
            p[1] = 3;
        else if (id == IndicatorId::KDJ)
            p = {p[0], 3, 3, set.GetText("nParam") ? p[1] : 1};
        else if (id == IndicatorId::Volume)
            p = {p[0], p[1], 20, 60};
    }
    if (isOlderThan(114) && (id == IndicatorId::KD || id == IndicatorId::KDJ))
        sub.ShowLine[3] = false;
    if (isOlderThan(114) && id == IndicatorId::Volume)
        sub.ShowLine = {true, true};
    if (isOlderThan(115) && id == IndicatorId::ComparedSymbol)
        p[0] = 1;
}

}  // namespace

bool CKChartMainSetting::operator==(const CKChartMainSetting& other) const
{
    bool isSame = bCtrlCost == other.bCtrlCost;
    ForEachAttribute(*this, [&](const char*, auto member) {
        // Text members count only in a chart with two axes, so a leftover symbol does not make
        // other charts differ. Looking at one side's Type is enough, because Type is compared as
        // well.
        if constexpr (std::is_same_v<decltype(member), CString Main::*>)
            isSame &= Type != MainChart::DualAxis || this->*member == other.*member;
        else
            isSame &= this->*member == other.*member;
    });
    return isSame;
}

bool CKChartMainSetting::IsOverlayShown(int id) const
{
    const bool* isShown = FindOverlaySwitch(*this, id);
    return isShown && *isShown;
}

void CKChartMainSetting::ShowOverlay(int id, bool show)
{
    if (bool* isShown = FindOverlaySwitch(*this, id))
        *isShown = show;
}

TAParams CKChartMainSetting::GetOverlayParams(int id) const
{
    // Averages have their values spread over three arrays with one entry per line. Other overlays
    // take the path below, where an unknown id leaves all parameters zero.
    if (const int line = id - IndicatorId::FirstAverage; line >= 0 && line < AVERAGE_COUNT)
        return {MA[line], MACalcType[line], MABasisType[line]};
    TAParams params{};
    ForEachOverlay([&](int overlay, auto, auto... parameters) {
        // Writes the parameters one behind the other, as listed in ForEachOverlay: ZGParam, then
        // ZGParamType, then ZGCalcBasis for the zigzag. Reordering that list would change what
        // each position means.
        if (int* next = overlay == id ? params.data() : nullptr)
            ((next = Append(next, this->*parameters.value)), ...);
    });
    return params;
}

void CKChartMainSetting::LoadAttr(const IAttrSet& set, int version, const CKChartMainSetting& defaults)
{
    constexpr int FIRST_WITH_BANDS_IN_HUNDREDTHS = 108;
    constexpr int WIDEST_OLD_BAND = 100;

    ReadRecord(set, *this, defaults);
    KeepBelow(MainChart::Count, Type, defaults.Type);
    // Any value but the logarithmic one, even an unknown one, becomes linear.
    if (Coord != PriceScale::Logarithmic)
        Coord = PriceScale::Linear;
    for (int line = 0; line < AVERAGE_COUNT; ++line) {
        KeepBelow(CALC_TYPE_COUNT, MACalcType[line], defaults.MACalcType[line]);
        KeepBelow(BASIS_TYPE_COUNT, MABasisType[line], defaults.MABasisType[line]);
    }
    KeepBelow(BIN_TEXT_COUNT, PVDisplayType, defaults.PVDisplayType);
    KeepBelow(ZIGZAG_UNIT_COUNT, ZGParamType, defaults.ZGParamType);
    KeepBelow(ZIGZAG_PRICE_COUNT, ZGCalcBasis, defaults.ZGCalcBasis);
    // Older files hold whole units: a stored 2 becomes 200, and 150 is first cut to 100 and
    // becomes 10000. This applies only if the file has the attribute, since the defaults are in
    // hundredths already, and it must precede the limits for BBand below.
    if (version < FIRST_WITH_BANDS_IN_HUNDREDTHS && set.GetText("BBand"))
        for (const int side : {1, 2})
            BBand[side] = std::clamp(BBand[side], 0, WIDEST_OLD_BAND) * 100;

    Limit(OX, OX_RANGES);
    Limit(TLB, PERIODS);
    Limit(MA, PERIODS);
    Limit(MAChannel, CHANNEL_RANGES);
    Limit(BBand, BAND_RANGES);
    Limit(SAR, SAR_RANGES);
    Limit(IKH, PERIODS);
    Limit(PVHAccum, PRICE_BINS);
    Limit(ZGParam, ZIGZAG_THRESHOLDS);
}

void CKChartMainSetting::SaveAttr(IAttrSet& set, const CKChartMainSetting& defaults) const
{
    WriteRecord(set, *this, defaults);
}

// The category is derived from the id, so the two agree; an id without a category is filed under
// Symbol.
void CKChartSubSetting::SetIndicatorID(int id)
{
    ID = {FindIndicatorCategory(id).value_or(IndicatorCategory::Symbol), id};
}

void CKChartSubSetting::SetParams(const TADefaultParams& params)
{
    nParam = params.params;
    Param = params.text;
    LabelShowType = params.labelShowType;
    ShowLine = params.showLine;
}

void CKChartSubSetting::LimitParams()
{
    // Parameters without a field in the dialog are choices, or the periods of indicators that have no dialog.
    constexpr NumberEntry WITHOUT_FIELD{0, 1000};

    // Row i of the dialog belongs to parameter i. Parameters beyond the rows use the general
    // range, and NO_PARAMETER is left alone, as clamping would turn it into a real value.
    const std::vector<ParamRow>& rows = GetParamLayout(GetIndicatorID()).rows;
    for (size_t i = 0; i < nParam.size(); ++i) {
        const NumberEntry& range = i < rows.size() ? rows[i].entry : WITHOUT_FIELD;
        if (nParam[i] != NO_PARAMETER)
            nParam[i] = std::clamp(nParam[i], range.lowest, range.highest);
    }
}

void CKChartSubSetting::LoadAttr(const IAttrSet& set, int version, const CKChartSubSetting& defaults)
{
    constexpr int RETIRED_VA = 2018, VA = 2004;

    ReadRecord(set, *this, defaults);
    // The id is settled first because the upgrade and the limits both depend on it. Setting it
    // even when unchanged replaces the stored category by the one that belongs to the id.
    SetIndicatorID(GetIndicatorID() == RETIRED_VA ? VA : GetIndicatorID());
    UpgradeParameters(*this, set, version);
    LimitParams();
}

void CKChartSubSetting::SaveAttr(IAttrSet& set, const CKChartSubSetting& defaults) const
{
    WriteRecord(set, *this, defaults);
}
