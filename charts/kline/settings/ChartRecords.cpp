#include "charts/kline/settings/ChartRecords.h"

#include "modules/xml/AttrSet.h"

namespace {

using Main = CKChartMainSetting;
using Sub = CKChartSubSetting;

// The stored attributes, in file order.
void ForEachAttribute(const Main&, auto&& visit)
{
    visit("Type", &Main::Type);
    visit("OX", &Main::OX);
    visit("TLB", &Main::TLB);
    visit("bMA", &Main::bMA);
    visit("MA", &Main::MA);
    visit("Alligator", &Main::Alligator);
    visit("bMAChnnel", &Main::bMAChnnel);
    visit("MAChannel", &Main::MAChannel);
    visit("bBBand", &Main::bBBand);
    visit("BBand", &Main::BBand);
    visit("bSAR", &Main::bSAR);
    visit("SAR", &Main::SAR);
    visit("CDP", &Main::CDP);
    visit("bIKH", &Main::bIKH);
    visit("IKH", &Main::IKH);
    visit("bPVHAccum", &Main::bPVHAccum);
    visit("PVHAccum", &Main::PVHAccum);
    visit("PVDisplayType", &Main::PVDisplayType);
    visit("bZigZag", &Main::bZigZag);
    visit("ZGParam", &Main::ZGParam);
    visit("ZGParamType", &Main::ZGParamType);
    visit("ZGCalcBasis", &Main::ZGCalcBasis);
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

template <class T>
void Read(const IAttrSet& set, cstr name, T& value)
{
    value = set.Get<T>(name).value_or(value);
}

// Older files hold shorter lists.
template <class T, size_t size>
void Read(const IAttrSet& set, cstr name, std::array<T, size>& values)
{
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
    record = defaults;
    ForEachAttribute(record, [&](const char* name, auto member) { Read(set, name, record.*member); });
}

// The element may still hold what was loaded from it, which must not outlive a return to the default.
template <class Record>
void WriteRecord(IAttrSet& set, const Record& record, const Record& defaults)
{
    ForEachAttribute(record, [&](const char* name, auto member) {
        if (record.*member != defaults.*member || set.GetText(name))
            Write(set, name, record.*member);
    });
}

void KeepBelow(int count, int& value, int fallback)
{
    if (value < 0 || value >= count)
        value = fallback;
}

auto* FindOverlaySwitch(auto& setting, int id)
{
    switch (id) {
    case IndicatorId::Alligator: return &setting.Alligator;
    case IndicatorId::Channel: return &setting.bMAChnnel;
    case IndicatorId::Bands: return &setting.bBBand;
    case IndicatorId::SAR: return &setting.bSAR;
    case IndicatorId::CDP: return &setting.CDP;
    case IndicatorId::IKH: return &setting.bIKH;
    case IndicatorId::VolumeByPrice: return &setting.bPVHAccum;
    case IndicatorId::ZigZag: return &setting.bZigZag;
    case IndicatorId::ControllerCost: return &setting.bCtrlCost;
    default: return &setting.bMA.at(id - IndicatorId::FirstAverage);
    }
}

// Indicators have gained parameters and lines over time. Version 109 already had all of them.
void UpgradeParameters(Sub& sub, const IAttrSet& set, int version)
{
    constexpr int CCI = 1016, FAST_KD = 1003;
    const auto isOlderThan = [version](int change) { return version < change && version != 109; };
    const int id = sub.GetIndicatorID();
    TAParams& p = sub.nParam;

    if (isOlderThan(108) && id == CCI)
        p = {p[0], 28, 42, 3};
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
    const auto fields = [](const CKChartMainSetting& s) {
        return std::tie(s.Type, s.Coord, s.OX, s.TLB, s.bMA, s.MA, s.MACalcType, s.MABasisType, s.Alligator,
                        s.bMAChnnel, s.MAChannel, s.bBBand, s.BBand, s.bSAR, s.SAR, s.CDP, s.bIKH, s.IKH, s.bPVHAccum,
                        s.PVHAccum, s.PVDisplayType, s.bZigZag, s.ZGParam, s.ZGParamType, s.ZGCalcBasis, s.bCtrlCost,
                        s.YRatio);
    };
    return fields(*this) == fields(other) && (Type != MainChart::DualAxis || CompareSymbol == other.CompareSymbol);
}

bool CKChartMainSetting::IsOverlayShown(int id) const
{
    return *FindOverlaySwitch(*this, id);
}

void CKChartMainSetting::ShowOverlay(int id, bool show)
{
    *FindOverlaySwitch(*this, id) = show;
}

TAParams CKChartMainSetting::GetOverlayParams(int id) const
{
    if (const int line = id - IndicatorId::FirstAverage; line >= 0 && line < AVERAGE_COUNT)
        return {MA[line], MACalcType[line], MABasisType[line]};
    switch (id) {
    case IndicatorId::Channel: return MAChannel;
    case IndicatorId::Bands: return BBand;
    case IndicatorId::SAR: return {SAR[0], SAR[1], SAR[2]};
    case IndicatorId::IKH: return {IKH[0], IKH[1], IKH[2]};
    case IndicatorId::VolumeByPrice: return {PVHAccum, PVDisplayType};
    case IndicatorId::ZigZag: return {ZGParam, ZGParamType, ZGCalcBasis};
    default: return {};
    }
}

void CKChartMainSetting::LoadAttr(const IAttrSet& set, int version, const CKChartMainSetting& defaults)
{
    constexpr int FIRST_WITH_BANDS_IN_HUNDREDTHS = 108;
    constexpr int WIDEST_OLD_BAND = 100;

    ReadRecord(set, *this, defaults);
    KeepBelow(MainChart::Count, Type, defaults.Type);
    if (Coord != PriceScale::Logarithmic)
        Coord = PriceScale::Linear;
    for (int line = 0; line < AVERAGE_COUNT; ++line) {
        KeepBelow(CALC_TYPE_COUNT, MACalcType[line], defaults.MACalcType[line]);
        KeepBelow(BASIS_TYPE_COUNT, MABasisType[line], defaults.MABasisType[line]);
    }
    if (version < FIRST_WITH_BANDS_IN_HUNDREDTHS && set.GetText("BBand"))
        for (const int side : {1, 2})
            BBand[side] = std::clamp(BBand[side], 0, WIDEST_OLD_BAND) * 100;
}

void CKChartMainSetting::SaveAttr(IAttrSet& set, const CKChartMainSetting& defaults) const
{
    WriteRecord(set, *this, defaults);
}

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

void CKChartSubSetting::LoadAttr(const IAttrSet& set, int version, const CKChartSubSetting& defaults)
{
    constexpr int RETIRED_VA = 2018, VA = 2004;

    ReadRecord(set, *this, defaults);
    SetIndicatorID(GetIndicatorID() == RETIRED_VA ? VA : GetIndicatorID());
    UpgradeParameters(*this, set, version);
}

void CKChartSubSetting::SaveAttr(IAttrSet& set, const CKChartSubSetting& defaults) const
{
    WriteRecord(set, *this, defaults);
}
