// The settings sheet of the K-line chart. All pages but the first show the layout of the chosen frequency.
#include "charts/kline/settings/KChartModeData.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "panes/kline/dialogs/KChartDialogs.h"

namespace {

using Data = CKChartModeData;
using Main = CKChartMainSetting;
using Kind = SettingField::Kind;

constexpr UINT IDS_PAGE_GENERAL = 60190;    // 一般
constexpr UINT IDS_SYMBOL = 40362;          // 商品
constexpr UINT IDS_LOCK = 23202;            // 鎖定商品
constexpr UINT IDS_FIRST_LOCK = 23200;      // 可以更換商品
constexpr UINT IDS_LIST = 5001;             // 商品組合
constexpr UINT IDS_ROTATE_SYMBOLS = 23203;  // 輪播商品
constexpr UINT IDS_SECONDS = 23204;         // 間隔秒數
constexpr UINT IDS_FREQUENCY = 43655;       // 資料頻率
constexpr UINT IDS_LINE_WIDTH = 23243;      // 線寬
constexpr UINT IDS_EMPTY_PLACES = 23420;    // 右側留白
constexpr UINT IDS_EMPTY_TICKS = 23421;     // Tick圖右側留白
constexpr UINT IDS_SHOW_TITLE = 7502;       // 顯示欄框標題
constexpr UINT IDS_SHOW_CODE = 23206;       // 顯示商品代碼
constexpr UINT IDS_SHOW_GRID = 23422;       // 顯示格線
constexpr UINT IDS_SHOW_EXTREMES = 23423;   // 顯示最高最低價
constexpr UINT IDS_SHOW_INSPECTOR = 23424;  // 固定顯示查價視窗
constexpr UINT IDS_SHOW_EX_RIGHTS = 23425;  // 除權息標記
constexpr UINT IDS_SHOW_SIGNALS = 23429;    // 買賣訊號

constexpr UINT IDS_PAGE_MAIN_CHART = 23430;  // 主圖
constexpr UINT IDS_TYPE = 23230;             // 圖形
constexpr UINT IDS_FIRST_TYPE = 47370;       // 收盤價連線
constexpr UINT IDS_SCALE = 23431;            // 座標
constexpr UINT IDS_FIRST_SCALE = 23248;      // 絕對值
constexpr UINT IDS_BOX = 23432;              // 每格
constexpr UINT IDS_FIRST_BOX_KIND = 23433;   // 絕對數值
constexpr UINT IDS_REVERSAL = 23435;         // 轉折點
constexpr UINT IDS_BOX_PRICE = 23438;        // 每格數值
constexpr UINT IDS_BOX_SHARE = 23439;        // 每格比率(%)
constexpr UINT IDS_COMPARED_SYMBOL = 44165;  // 比較商品

constexpr UINT IDS_PAGE_AVERAGES = 23440;   // 均線
constexpr UINT IDS_FIRST_AVERAGE = 23441;   // MA1
constexpr UINT IDS_DAYS = 23449;            // 天數
constexpr UINT IDS_METHOD = 23450;          // 算法
constexpr UINT IDS_FIRST_METHOD = 44090;    // SMA
constexpr UINT IDS_SOURCE = 23451;          // 依據
constexpr UINT IDS_OPEN = 41225;            // 開盤價
constexpr UINT IDS_HIGH = 41226;            // 最高價
constexpr UINT IDS_LOW = 41227;             // 最低價
constexpr UINT IDS_CLOSE = 41228;           // 收盤價
constexpr UINT IDS_TYPICAL_PRICE = 23452;   // (高+低+收)/3
constexpr UINT IDS_WEIGHTED_CLOSE = 23453;  // (2收+高+低)/4
constexpr UINT IDS_MEAN_PRICE = 23454;      // (開+高+低+收)/4

constexpr UINT IDS_PAGE_OVERLAYS = 23460;    // 主圖指標
constexpr UINT IDS_ALLIGATOR = 23461;        // 鱷魚線
constexpr UINT IDS_CHANNEL = 23462;          // MA通道
constexpr UINT IDS_BANDS = 41179;            // BBand
constexpr UINT IDS_SAR = 41180;              // SAR
constexpr UINT IDS_CDP = 41183;              // CDP
constexpr UINT IDS_IKH = 23463;              // IKH
constexpr UINT IDS_VOLUME_BY_PRICE = 41191;  // 價量累計圖
constexpr UINT IDS_ZIGZAG = 41192;           // ZIGZAG
constexpr UINT IDS_UPPER_PERCENT = 23464;    // 上(%)
constexpr UINT IDS_LOWER_PERCENT = 23465;    // 下(%)
constexpr UINT IDS_LINES = 23466;            // 條數
constexpr UINT IDS_UPPER = 23467;            // 上
constexpr UINT IDS_LOWER = 23468;            // 下
constexpr UINT IDS_START = 23469;            // 起始
constexpr UINT IDS_STEP = 23470;             // 增量
constexpr UINT IDS_LIMIT = 23471;            // 上限
constexpr UINT IDS_SHORT = 23472;            // 短期
constexpr UINT IDS_MIDDLE = 23473;           // 中期
constexpr UINT IDS_LONG = 23474;             // 長期
constexpr UINT IDS_BINS = 23475;             // 區間數
constexpr UINT IDS_BIN_TEXT = 23476;         // 標示
constexpr UINT IDS_FIRST_BIN_TEXT = 23477;   // 不標示
constexpr UINT IDS_THRESHOLD = 23481;        // 幅度
constexpr UINT IDS_UNIT = 23482;             // 單位
constexpr UINT IDS_FIRST_UNIT = 23483;       // 百分比

constexpr UINT IDS_PAGE_SUB_CHARTS = 23245;  // 副圖
constexpr UINT IDS_NEWS = 44301;             // 新聞
constexpr UINT IDS_FIRST_SUB_CHART = 23490;  // 副圖一
constexpr UINT IDS_CHANGE = 21955;           // 修改

// The frequency is read from the same data that is passed in, not from the pane. When the user
// picks another frequency in the sheet, the next read through this function gives that frequency's
// settings. The cast is unchecked, so data must be a CKChartModeData.
const Main& MainOf(const CModeData& data)
{
    const auto& settings = static_cast<const Data&>(data);
    return settings.GetMainSetting(settings.m_freq);
}

// The result is a reference into data, so assigning to it or to its members changes the settings
// that the sheet is editing.
CKChartSubSetting& SubOf(CModeData& data, int position)
{
    auto& settings = static_cast<Data&>(data);
    return settings.GetSubSetting(settings.m_freq, position);
}

// The overload for reading, chosen when data is const, as in the getters of the fields. It looks
// the sub-chart up in the layout of the chosen frequency.
const CKChartSubSetting& SubOf(const CModeData& data, int position)
{
    const auto& settings = static_cast<const Data&>(data);
    return settings.GetLayout(settings.m_freq).subs.at(position);
}

// Reads and writes one number in the settings of the main chart: a member, or an element of an array.
struct MainValue {
    // The constructor is implicit on purpose: callers pass a plain &Main::Type where a MainValue
    // is expected. Every value travels as an int, so a bool reads as 0 or 1, and any number except
    // 0 is written back as true.
    template <class T>
    MainValue(T Main::*member)
        : get([=](const Main& main) { return main.*member; })
        , set([=](Main& main, int value) { main.*member = static_cast<T>(value); })
    {
    }

    // Lets a caller name one element in braces, as in {&Main::OX, 1}. The index is not checked
    // against the size of the array, so the caller must keep it in range.
    template <class T, size_t size>
    MainValue(std::array<T, size> Main::*member, int index)
        : get([=](const Main& main) { return (main.*member)[index]; })
        , set([=](Main& main, int value) { (main.*member)[index] = static_cast<T>(value); })
    {
    }

    // Both functions hide the member's type. That is why one MainField can serve bools, numbers
    // and array elements alike. They hold copies of the member pointer and index, and so can
    // outlive the page description that made them.
    std::function<int(const Main&)> get;
    std::function<void(Main&, int)> set;
};

// Tells whether a changed value goes to the chosen frequency alone or to the main-chart settings
// of every frequency in CFrequencyUtility::ALL.
enum class Scope { OneFrequency, AllFrequencies };

// Builds a row from a MainValue. Reading looks only at the chosen frequency, also for a row with
// AllFrequencies, while writing may reach further. The lambdas capture by value because they run
// long after this function has returned.
SettingField MainField(Kind kind, UINT labelId, const MainValue& value, Scope scope = Scope::OneFrequency)
{
    return {kind, labelId, [=](const CModeData& data) { return value.get(MainOf(data)); },
            [=](CModeData& data, const SettingValue& chosen) {
                auto& settings = static_cast<Data&>(data);
                // One loop serves both scopes. With OneFrequency, only the entry whose code equals
                // m_freq passes the test; with AllFrequencies, each entry does. Choosing another
                // chart type on a daily chart therefore changes the type for the other frequencies
                // too.
                for (const auto& frequency : CFrequencyUtility::ALL)
                    if (scope == Scope::AllFrequencies || frequency.code == settings.m_freq)
                        value.set(settings.GetMainSetting(frequency.code), std::get<int>(chosen));
            }};
}

// The value remains an int even with decimals, so a fraction is kept as a scaled whole number.
// With 2 decimals, 1250 stands for 12.50, and the range {1, 10000} for 0.01 to 100.00.
SettingField Number(UINT labelId, const MainValue& value, Range range, int decimals = 0,
                    Scope scope = Scope::OneFrequency)
{
    SettingField field = MainField(Kind::Number, labelId, value, scope);
    field.range = range;
    field.decimals = decimals;
    return field;
}

SettingField Choice(UINT labelId, const MainValue& value, ChoiceItems items, Scope scope = Scope::OneFrequency)
{
    SettingField field = MainField(Kind::Choice, labelId, value, scope);
    // The list is copied into the lambda, since the caller's list is often a temporary or a local
    // of the page function. The row gets the same items at each call.
    field.items = [items] { return items; };
    return field;
}

// Adds a row with the check box of an overlay, and the parameters that it enables.
void AddOverlay(SettingsPage& page, UINT labelId, const MainValue& isShown, std::vector<SettingField> parameters = {})
{
    // The check box must be added before its parameters, because Beside puts each of them next to
    // the field that precedes it.
    page.fields.push_back(MainField(Kind::Check, labelId, isShown));
    // The condition takes the settings as an argument and reads them anew at each call, so it
    // follows both the check box and a change of frequency.
    const auto isEnabled = [=](const Data& data) { return isShown.get(MainOf(data)) != 0; };
    for (SettingField& field : parameters)
        page.fields.push_back(std::move(field).Beside().When<Data>(isEnabled));
}

SettingsPage GeneralPage()
{
    // The items pair a frequency's code with its chart name, so the chosen item can be stored in
    // m_freq directly, without a conversion from a list position.
    ChoiceItems frequencies;
    for (const auto& frequency : CFrequencyUtility::ALL)
        frequencies.emplace_back(int{frequency.code}, CFrequencyUtility::GetKChartString(frequency.code));
    // These rows are bound to members of Data itself, so they hold for the whole chart and not for
    // one frequency. The frequency row sets m_freq, which MainOf and SubOf read, and thereby
    // decides what the other pages show. The seconds, 3 to 180, count only while the rotation of
    // symbols is on.
    return {IDS_PAGE_GENERAL,
            {
                SymbolField(IDS_SYMBOL, &Data::m_symbolID),
                ChoiceField(IDS_LOCK, &Data::m_lockSymbol, NumberedItems(0, 1, IDS_FIRST_LOCK)),
                ListField(IDS_LIST, &Data::m_listID),
                CheckField(IDS_ROTATE_SYMBOLS, &Data::m_symbolRotate),
                NumberField(IDS_SECONDS, &Data::m_symbolCycleTime, {3, 180}).When(&Data::m_symbolRotate),
                ChoiceField(IDS_FREQUENCY, &Data::m_freq, frequencies),
                NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, {1, 5}),
                NumberField(IDS_EMPTY_PLACES, &Data::m_nullSize, {0, 50}),
                NumberField(IDS_EMPTY_TICKS, &Data::m_tickNullSize, {0, 50}),
                CheckField(IDS_SHOW_TITLE, &Data::m_showTitle),
                CheckField(IDS_SHOW_CODE, &Data::m_showSymbolID),
                CheckField(IDS_SHOW_GRID, &Data::m_showGrid),
                CheckField(IDS_SHOW_EXTREMES, &Data::m_showHighLowPrice),
                CheckField(IDS_SHOW_INSPECTOR, &Data::m_fixedShowInspectWnd),
                CheckField(IDS_SHOW_EX_RIGHTS, &Data::m_showDR),
                CheckField(IDS_SHOW_SIGNALS, &Data::m_showTickSignal),
                FontField(),
            }};
}

SettingsPage MainChartPage()
{
    // Every row on this page that is made with Number or Choice passes this scope. The chart's
    // type, scale and box sizes thus stay equal across frequencies, unlike the averages and
    // overlays, which use the default scope.
    constexpr Scope all = Scope::AllFrequencies;
    // Returns a condition for one chart type. The rows that only make sense for that type use it.
    const auto shows = [](int type) { return [type](const Data& data) { return MainOf(data).Type == type; }; };
    // OX[0] holds the kind of box, and OX[1] its size for either kind. Two rows edit OX[1] with
    // different ranges and decimals, and this condition lets only one of them apply. With OX[0] at
    // 1, hasBox(0) is false and hasBox(1) is true, so the size is entered as a share.
    const auto hasBox = [](int kind) {
        return [kind](const Data& data) {
            return MainOf(data).Type == MainChart::PointAndFigure && MainOf(data).OX[0] == kind;
        };
    };
    // The types from CloseLine to DualAxis form an unbroken run and can be numbered together.
    // LineBreak and None are added by hand with their own values.
    ChoiceItems types = NumberedItems(MainChart::CloseLine, MainChart::DualAxis, IDS_FIRST_TYPE);
    // The size is taken before the item is added, so it is the offset of the next text. If the run
    // has n items, LineBreak gets IDS_FIRST_TYPE + n and None gets the text after that. Swapping
    // these two lines would swap their names.
    types.emplace_back(MainChart::LineBreak, IDS_FIRST_TYPE + static_cast<UINT>(types.size()));
    types.emplace_back(MainChart::None, IDS_FIRST_TYPE + static_cast<UINT>(types.size()));
    // The compared symbol is text and is reached through a getter and a setter instead of a member
    // of Main, so MainField cannot build this row.
    SettingField compared{Kind::Symbol, IDS_COMPARED_SYMBOL,
                          [](const CModeData& data) { return static_cast<const Data&>(data).GetCompareSymbol(); },
                          [](CModeData& data, const SettingValue& id) {
                              static_cast<Data&>(data).SetCompareSymbol(std::get<CString>(id));
                          }};
    const ChoiceItems scales = NumberedItems(PriceScale::Linear, PriceScale::Logarithmic, IDS_FIRST_SCALE);
    return {IDS_PAGE_MAIN_CHART,
            {
                Choice(IDS_TYPE, &Main::Type, types, all),
                Choice(IDS_SCALE, &Main::Coord, scales, all),
                Choice(IDS_BOX, {&Main::OX, 0}, NumberedItems(0, 1, IDS_FIRST_BOX_KIND), all)
                    .When<Data>(shows(MainChart::PointAndFigure)),
                Number(IDS_BOX_PRICE, {&Main::OX, 1}, Main::OX_RANGES[1], 4, all).When<Data>(hasBox(0)),
                Number(IDS_BOX_SHARE, {&Main::OX, 1}, {1, 10000}, 2, all).When<Data>(hasBox(1)),
                Number(IDS_REVERSAL, {&Main::OX, 2}, Main::OX_RANGES[2], 0, all)
                    .When<Data>(shows(MainChart::PointAndFigure)),
                Number(IDS_DAYS, &Main::TLB, Main::PERIODS, 0, all).When<Data>(shows(MainChart::LineBreak)),
                std::move(compared).When<Data>(shows(MainChart::DualAxis)),
            }};
}

SettingsPage AveragesPage()
{
    ChoiceItems sources;  // the prices of which an average can be made, in the order of PriceSource
    // The size before each addition becomes the item's value: the close gets 0, the high 1, the
    // low 2, and the mean price 5. Reordering the texts would change what the numbers in
    // MABasisType mean. The open price is not offered here.
    for (const UINT text : {IDS_CLOSE, IDS_HIGH, IDS_LOW, IDS_TYPICAL_PRICE, IDS_WEIGHTED_CLOSE, IDS_MEAN_PRICE})
        sources.emplace_back(static_cast<int>(sources.size()), text);
    // NumberedItems includes its last value, hence the count minus one.
    const ChoiceItems methods = NumberedItems(0, Main::CALC_TYPE_COUNT - 1, IDS_FIRST_METHOD);

    SettingsPage page{IDS_PAGE_AVERAGES};
    for (int line = 0; line < Main::AVERAGE_COUNT; ++line)
        AddOverlay(page, IDS_FIRST_AVERAGE + line, {&Main::bMA, line},
                   {Number(IDS_DAYS, {&Main::MA, line}, Main::PERIODS),
                    Choice(IDS_METHOD, {&Main::MACalcType, line}, methods),
                    Choice(IDS_SOURCE, {&Main::MABasisType, line}, sources)});
    return page;
}

SettingsPage OverlaysPage()
{
    SettingsPage page{IDS_PAGE_OVERLAYS};
    // The index given to MAChannel and the one given to CHANNEL_RANGES must agree, since each
    // range belongs to the element at the same place. The bands and SAR follow the same pattern.
    AddOverlay(page, IDS_CHANNEL, &Main::bMAChnnel,
               {Number(IDS_DAYS, {&Main::MAChannel, 0}, Main::CHANNEL_RANGES[0]),
                Number(IDS_UPPER_PERCENT, {&Main::MAChannel, 1}, Main::CHANNEL_RANGES[1]),
                Number(IDS_LOWER_PERCENT, {&Main::MAChannel, 2}, Main::CHANNEL_RANGES[2]),
                Number(IDS_LINES, {&Main::MAChannel, 3}, Main::CHANNEL_RANGES[3])});
    // The upper and lower widths have 2 decimals and are stored in hundredths: 200 stands for
    // 2.00. The days and the number of lines are plain whole numbers.
    AddOverlay(page, IDS_BANDS, &Main::bBBand,
               {Number(IDS_DAYS, {&Main::BBand, 0}, Main::BAND_RANGES[0]),
                Number(IDS_UPPER, {&Main::BBand, 1}, Main::BAND_RANGES[1], 2),
                Number(IDS_LOWER, {&Main::BBand, 2}, Main::BAND_RANGES[2], 2),
                Number(IDS_LINES, {&Main::BBand, 3}, Main::BAND_RANGES[3])});
    // The limit has one decimal, while the start and the step have two. The same stored number
    // therefore differs by its place: 2 is a step of 0.02 but a limit of 0.2. Code that reads SAR
    // must scale each element accordingly.
    AddOverlay(page, IDS_SAR, &Main::bSAR,
               {Number(IDS_START, {&Main::SAR, 0}, Main::SAR_RANGES[0], 2),
                Number(IDS_STEP, {&Main::SAR, 1}, Main::SAR_RANGES[1], 2),
                Number(IDS_LIMIT, {&Main::SAR, 2}, Main::SAR_RANGES[2], 1)});
    AddOverlay(page, IDS_IKH, &Main::bIKH,
               {Number(IDS_SHORT, {&Main::IKH, 0}, Main::PERIODS), Number(IDS_MIDDLE, {&Main::IKH, 1}, Main::PERIODS),
                Number(IDS_LONG, {&Main::IKH, 2}, Main::PERIODS)});
    AddOverlay(
        page, IDS_VOLUME_BY_PRICE, &Main::bPVHAccum,
        {Number(IDS_BINS, &Main::PVHAccum, Main::PRICE_BINS),
         Choice(IDS_BIN_TEXT, &Main::PVDisplayType, NumberedItems(0, Main::BIN_TEXT_COUNT - 1, IDS_FIRST_BIN_TEXT))});
    // The prices here are numbered from IDS_OPEN, so 0 is the open, 1 the high, 2 the low and 3
    // the close. This is not the order on the page of averages, where 0 is the close, so
    // ZGCalcBasis and MABasisType must not be exchanged.
    AddOverlay(page, IDS_ZIGZAG, &Main::bZigZag,
               {Number(IDS_THRESHOLD, &Main::ZGParam, Main::ZIGZAG_THRESHOLDS),
                Choice(IDS_UNIT, &Main::ZGParamType, NumberedItems(0, Main::ZIGZAG_UNIT_COUNT - 1, IDS_FIRST_UNIT)),
                Choice(IDS_SOURCE, &Main::ZGCalcBasis, NumberedItems(0, Main::ZIGZAG_PRICE_COUNT - 1, IDS_OPEN))});
    // Without parameters, only the check box is added. Alligator and CDP are themselves the
    // switches, although their names lack the prefix that the other switches have.
    AddOverlay(page, IDS_ALLIGATOR, &Main::Alligator);
    AddOverlay(page, IDS_CDP, &Main::CDP);
    return page;
}

// The row only shows or hides the sub-chart at this position, for the chosen frequency. The
// indicator and its parameters remain, so checking the box again brings back the same chart.
SettingField ShowSubChartField(UINT labelId, int position)
{
    const auto isShown = [=](const CModeData& data) { return int{SubOf(data, position).SubChart}; };
    const auto show = [=](CModeData& data, const SettingValue& check) {
        SubOf(data, position).SubChart = std::get<int>(check) != 0;
    };
    return {Kind::Check, labelId, isShown, show};
}

SettingsPage SubChartsPage()
{
    SettingsPage page{IDS_PAGE_SUB_CHARTS};
    // Each position adds three fields in a fixed order: the check box, the indicator's title
    // beside it, and the button. The lambdas copy position, because the loop variable is gone when
    // they run.
    for (int position = 0; position < KChartLayout::INDICATOR_POSITIONS; ++position) {
        const auto title = [=](const CModeData& data) {
            return GetIndicatorTitle(SubOf(data, position).GetIndicatorID());
        };
        // The button's dialog works on the data of the sheet, so cancelling the sheet also drops
        // an indicator that was confirmed here. On OK, AskSubChartIndicator also turns the
        // sub-chart on, which changes the value behind the check box.
        const auto change = [=](CWnd& owner, CModeData& data) {
            AskSubChartIndicator(&owner, static_cast<Data&>(data), position);
        };
        page.fields.push_back(ShowSubChartField(IDS_FIRST_SUB_CHART + position, position));
        page.fields.push_back(SettingField{Kind::Text, 0, title}.Beside());
        page.fields.push_back(ButtonField(IDS_CHANGE, change));
    }
    // News has a position of its own after the indicators. It has no indicator to choose, so it
    // gets neither a title nor a button.
    page.fields.push_back(ShowSubChartField(IDS_NEWS, KChartLayout::NEWS_POSITION));
    return page;
}

// The numbers are indexes into allPages and also define the ranges in ChoosePages. A new page must
// be inserted at the same place in both lists.
enum PageNumber { GENERAL, MAIN_CHART, AVERAGES, OVERLAYS, SUB_CHARTS };

// The pages of the settings sheet in the order of PageNumber, each with its index into m_showPan.
constexpr struct {
    SettingsPage (*describe)();
    // Averages and overlays share index 2, so one switch in m_showPan hides or shows both. That is
    // why the index cannot be derived from the page number.
    int showPanIndex;
} allPages[] = {{GeneralPage, 0}, {MainChartPage, 1}, {AveragesPage, 2}, {OverlaysPage, 2}, {SubChartsPage, 3}};

// Both first and last belong to the range. The front page is the one to open with and must lie
// between them.
struct PageChoice {
    PageNumber first, last, front;
};

// Maps a request to a range of pages. AllFromAverages and All cover the same pages and differ only
// in the front page; Overlays and Indicators both start at the averages, but only the latter
// reaches the sub-charts.
PageChoice ChoosePages(KChartPages pages)
{
    switch (pages) {
    case KChartPages::AllFromAverages: return {GENERAL, SUB_CHARTS, AVERAGES};
    case KChartPages::MainChart: return {MAIN_CHART, MAIN_CHART, MAIN_CHART};
    case KChartPages::Overlays: return {AVERAGES, OVERLAYS, AVERAGES};
    case KChartPages::Indicators: return {AVERAGES, SUB_CHARTS, AVERAGES};
    // All leaves the switch and shares the final return, which also catches a value outside the
    // enumeration.
    case KChartPages::All: break;
    }
    return {GENERAL, SUB_CHARTS, GENERAL};
}

// Describes the pages without regard to m_showPan, because no settings of a particular chart are
// at hand here. AskKChartSettings does its own filtering.
std::vector<SettingsPage> DescribeAllPages()
{
    std::vector<SettingsPage> pages;
    for (const auto& page : allPages)
        pages.push_back(page.describe());
    return pages;
}

// Connects the pages with the K-line pane mode. DescribeAllPages is passed as a function, so this
// line itself builds no pages.
const SettingsSheet registration{PaneMode::KChart, DescribeAllPages};

}  // namespace

bool AskKChartSettings(CWnd* owner, CKChartModeData& settings, KChartPages which)
{
    const auto [first, last, front] = ChoosePages(which);
    std::vector<SettingsPage> pages;
    int frontIndex = 0;
    for (int number = first; number <= last; ++number) {
        if (!settings.m_showPan.at(allPages[number].showPanIndex))
            continue;
        // The front page's index counts only the pages that are shown. With AllFromAverages and
        // the main chart hidden, the general page is at 0 and the averages open at 1, not 2. If
        // the front page itself is hidden, the index stays 0 and the first shown page opens.
        if (number == front)
            frontIndex = static_cast<int>(pages.size());
        pages.push_back(allPages[number].describe());
    }
    // When every requested page is hidden, no sheet appears, and the caller gets the same answer
    // as after Cancel.
    if (pages.empty())
        return false;

    CModePropertySheet sheet(settings, std::move(pages), owner, frontIndex);
    // The test is on the requested range, not on the pages that remain. The buttons are thus also
    // shown when m_showPan hides the general page.
    sheet.SetShowDefaultButtons(first == GENERAL);
    if (sheet.DoModal() != IDOK)
        return false;
    // Must be read before CopyFrom, which can replace m_freq with the frequency chosen in the
    // sheet.
    const int oldFrequency = settings.m_freq;
    settings.CopyFrom(&sheet.GetModeData());
    // The areas are restored for the frequency that was shown before and for the one shown now. If
    // the user kept the frequency, both calls concern the same one. RememberFreqParams comes last,
    // so it sees the settings after both.
    settings.RestoreAreas(oldFrequency);
    settings.RestoreAreas(settings.m_freq);
    settings.RememberFreqParams(settings.m_freq);
    return true;
}
