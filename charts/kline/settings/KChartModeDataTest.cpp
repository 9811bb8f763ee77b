/*
 * Checks how the chart settings start out, survive saving and loading, are brought up to date from
 * older files, and are kept within limits. Most cases build a small XML text with Element and pass
 * it through Load, which runs the same reading code for whatever file version the case names. Save
 * goes the other way, so Load(Save(x)) is a full round trip. The last cases feed the settings from
 * a start parameter as well.
 */
#include "charts/kline/settings/KChartModeData.h"

#include "market/testing/TestMarket.h"
#include "modules/xml/XmlDoc.h"
#include "tests/support/Testing.h"

namespace {

// The version is the one the XML claims to have been written with, so a case can replay an old
// file. REQUIRE ends the test when the text does not parse; otherwise a typing error in a literal
// would look like a file with default settings.
CKChartModeData Load(cstr xml, int version = PAGE_VERSION)
{
    CXmlDoc document;
    REQUIRE(document.LoadString(xml));
    CKChartModeData settings;
    settings.Load(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), version);
    return settings;
}

CString Save(const CKChartModeData& settings)
{
    CXmlDoc document("Mode");
    settings.Save(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write), PAGE_VERSION);
    return XmlTextOf(document.GetRoot());
}

// The children go in as raw XML without escaping. An empty string gives a page with nothing but
// its attributes.
CString Element(cstr children, int frequency = FREQ_DAY)
{
    return fmt::format(R"(<Mode ShowTitle="1" LockSymbol="0" Freq="{}">{}</Mode>)", frequency, children.c_str());
}

}  // namespace

TEST_CASE("each frequency starts with its own periods")
{
    CKChartModeData settings;
    CHECK(settings.GetMainSetting(FREQ_5_MIN).MA == std::array{13, 27, 54, 81, 108, 135, 108, 162});
    CHECK(settings.GetSubSetting(FREQ_10_MIN, 0).nParam == TAParams{45, 80, 20, 60});
    CHECK(settings.GetSubSetting(FREQ_ADJUSTED_WEEK, 1).nParam == TAParams{9, 18, 5, 2});
    CHECK(settings.GetSubSetting(FREQ_WEEK, 2).nParam == TAParams{5, 3, 3, 2});

    // The order matters: ApplyFreqDefaults hands the week chart what RememberFreqParams took from
    // the day chart, so {10, 20, 5, 2} appears there although it was set for the day.
    settings.GetSubSetting(FREQ_DAY, 1).nParam = {10, 20, 5, 2};
    settings.RememberFreqParams(FREQ_DAY);
    settings.ApplyFreqDefaults(FREQ_WEEK, settings.GetSubSetting(FREQ_WEEK, 1));
    CHECK(settings.GetSubSetting(FREQ_WEEK, 1).nParam == TAParams{10, 20, 5, 2});
}

TEST_CASE("layouts come back as they were saved, also after a return to the defaults")
{
    CTestMarket market;
    CKChartModeData settings = Load(Element(""));
    // Layouts that equal the defaults write no elements at all.
    CHECK(Save(settings).find("<Main") == CString::npos);
    CHECK(Save(settings).find("<Sub") == CString::npos);

    for (const auto& [frequency, minutes] : CFrequencyUtility::ALL) {
        KChartLayout& layout = settings.GetLayout(frequency);
        // Storing the frequency in the layout makes every layout different, so a mix-up between
        // two frequencies fails the comparison.
        layout.main.MA[7] = frequency;
        layout.main.bBBand = true;
        // One third has no finite decimal form, so the comparison below also notices digits lost
        // in the text.
        layout.main.YRatio = 1.0 / 3;
        layout.subs[4].SubChart = true;
        layout.subs[4].SetIndicatorID(IndicatorId::ComparedSymbol);
        layout.subs[4].Param = "TSE.TW";
    }
    CKChartModeData loaded = Load(Save(settings));
    for (const auto& [frequency, minutes] : CFrequencyUtility::ALL)
        CHECK(loaded.GetLayout(frequency) == settings.GetLayout(frequency));

    // A layout set back to the defaults must not bring back the values it was loaded with.
    loaded.GetLayout(FREQ_DAY) = CKChartModeData().GetLayout(FREQ_DAY);
    CHECK(Load(Save(loaded)).GetLayout(FREQ_DAY) == CKChartModeData().GetLayout(FREQ_DAY));
}

TEST_CASE("every indicator over the prices has its switch and its parameters")
{
    CKChartMainSetting setting;
    for (const int id : GetIndicatorIds()) {
        if (!FindTASpec(id)->IsOverlay())
            continue;
        INFO(GetIndicatorTitle(id).c_str(), " needs a row in ForEachOverlay (ChartRecords.cpp), with each parameter");
        setting.ShowOverlay(id, true);
        CHECK(setting.IsOverlayShown(id));
        // The averages have ids up to LastAverage and are tested for their switch alone. An
        // overlay without defaults must report a plain TAParams().
        if (id > IndicatorId::LastAverage)
            CHECK(setting.GetOverlayParams(id) == FindTASpec(id)->defaults.value_or(TAParams()));
    }
}

TEST_CASE("older and unsound files are brought up to date")
{
    CTestMarket market;
    CHECK(Load(Element("", FREQ_TICK)).m_freq == FREQ_1_MIN);
    // The number 14 is read as 20 minutes in version 111 and as a quarter in version 112, so it
    // means nothing without the version.
    CHECK(Load(Element("", 14), 111).m_freq == FREQ_20_MIN);
    CHECK(Load(Element("", 14), 112).m_freq == FREQ_QUARTER);
    // Element names shift in the same way: Main13 fills the 20-minute layout in version 111, while
    // in 112 that layout keeps its default of 3.
    CHECK(Load(Element(R"(<Main13 TLB="7"/>)"), 111).GetMainSetting(FREQ_20_MIN).TLB == 7);
    CHECK(Load(Element(R"(<Main13 TLB="7"/>)"), 112).GetMainSetting(FREQ_20_MIN).TLB == 3);
    // The two widths are multiplied by 100, from 2 to 200, and the missing fourth value becomes 1.
    CHECK(Load(Element(R"(<Main BBand="20,2,2"/>)"), 107).GetMainSetting(FREQ_30_MIN).BBand
          == std::array{20, 200, 200, 1});
    CHECK(Load(Element(R"(<Main TLB="7"/>)"), 109).GetMainSetting(FREQ_30_MIN).TLB == 3);

    const CString kdj = Element(R"(<Sub7 Index="0" ID="1000,1030" nParam="9,2,2,0"/>)");
    CHECK(Load(kdj, 112).GetSubSetting(FREQ_DAY, 0).nParam == TAParams{9, 3, 3, 2});
    CHECK(Load(kdj, 109).GetSubSetting(FREQ_DAY, 0).nParam == TAParams{9, 2, 2, 0});

    // Bad values are replaced one by one: type 9 becomes candles, the 3 in MACalcType becomes 0
    // while the 1 beside it stays, and a Y of 30 becomes 0.75.
    const CKChartModeData odd = Load(
        Element(R"(<Main7 Type="9" MACalcType="3,1" Y="30"/><Sub7 Index="0" ID="0,2018" Y="10"/><Sub7 Index="6"/>)"));
    CHECK(odd.GetMainChartType(FREQ_DAY) == MainChart::Candles);
    CHECK(odd.GetMainSetting(FREQ_DAY).MACalcType == std::array{0, 1, 0, 0, 0, 0, 0, 0});
    CHECK(odd.GetMainSetting(FREQ_DAY).YRatio == 0.75);
    CHECK(odd.GetLayout(FREQ_DAY).subs[0].ID == std::array{2000, 2004});
}

TEST_CASE("parameters of a file or an address are brought into the ranges of the dialogs")
{
    constexpr int LARGEST = 10000;
    CTestMarket market;
    // The two ends of int, where a careless negation or addition would overflow.
    for (const char* number : {"2147483647", "-2147483648"}) {
        const CString list = fmt::format("{0},{0},{0},{0}", number);
        CKChartModeData settings = Load(Element(fmt::format(
            R"(<Main7 MA="{0},{0}" MAChannel="{0}" BBand="{0}" SAR="{0}" IKH="{0}" PVHAccum="{1}" PVDisplayType="{1}"
                      ZGParam="{1}" ZGParamType="{1}" ZGCalcBasis="{1}" OX="{0}" TLB="{1}"/>)",
            list, number)));
        CKChartMainSetting& main = settings.GetMainSetting(FREQ_DAY);
        CHECK(CKChartMainSetting::PERIODS.Holds(main.TLB));
        CHECK(CKChartMainSetting::OX_RANGES[1].Holds(main.OX[1]));
        for (const int id : GetIndicatorIds()) {
            const CString sub = fmt::format(R"(<Sub7 Index="0" ID="0,{}" nParam="{}"/>)", id, list);
            settings.SetInitParam(fmt::format(";S0_{0}_{1}_{1}_{1}_{1}", id, number), TRUE);
            // Compares three routes to the same parameters: the overlay read from Main7, the
            // sub-chart set by the start parameter, and the sub-chart read from a file.
            for (const TAParams& params : {main.GetOverlayParams(id), settings.GetSubSetting(FREQ_DAY, 0).nParam,
                                           Load(Element(sub)).GetSubSetting(FREQ_DAY, 0).nParam}) {
                INFO(GetIndicatorTitle(id).c_str());
                CHECK(std::ranges::min(params) >= 0);
                CHECK(std::ranges::max(params) <= LARGEST);
            }
        }
    }
}

TEST_CASE("a start parameter sets the symbol and the day chart")
{
    CTestMarket market;
    CKChartModeData settings;
    // The symbol stands before the semicolon and the chart parts after it. M_6_2 gives the type
    // and the scale, and S0 gives position 0 its indicator and four parameters. S7_1001 and X
    // leave no visible sub-chart.
    settings.SetInitParam("2330.TW;M_6_2,S0_1004_12_26_9_0,S7_1001,X", TRUE);
    const KChartLayout& day = settings.GetLayout(FREQ_DAY);
    CHECK(settings.m_symbolID == "2330.TW");
    CHECK(day.main.Type == MainChart::LineBreak);
    CHECK(day.main.Coord == PriceScale::Logarithmic);
    CHECK(day.GetShownPositions() == std::vector{0});
    CHECK(day.subs[0].ID == std::array{1000, 1004});
    CHECK(day.subs[0].nParam == TAParams{12, 26, 9, 0});
}
