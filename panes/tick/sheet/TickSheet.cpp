// The settings sheet of the tick pane.
#include "modules/records/StockAttr.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/tick/TickModeData.h"
#include "panes/tick/chart/IndicatorCatalog.h"
#include "panes/tick/chart/IndicatorDlg.h"

namespace {

using Data = CTickModeData;

// An id with FIRST in its name stands for a run of strings, since NumberedItems gets just this id
// and the range of values. The numbers after it must stay free for the run: layouts 1 to 5 take
// 23211 to 23215, and the next id in use is 23216.
constexpr UINT IDS_PAGE_GENERAL = 60190;     // 一般
constexpr UINT IDS_SYMBOL = 40362;           // 商品
constexpr UINT IDS_LOCK = 23202;             // 鎖定商品
constexpr UINT IDS_FIRST_LOCK = 23200;       // 可以更換商品
constexpr UINT IDS_LIST = 5001;              // 商品組合
constexpr UINT IDS_ROTATE_SYMBOLS = 23203;   // 輪播商品
constexpr UINT IDS_SECONDS = 23204;          // 間隔秒數
constexpr UINT IDS_SHOW_TITLE = 7502;        // 顯示欄框標題
constexpr UINT IDS_SHOW_GROUPS = 23205;      // 個股顯示分類資訊
constexpr UINT IDS_SHOW_CODE = 23206;        // 顯示商品代碼
constexpr UINT IDS_SYNC_TRADE_BAR = 23207;   // 同步下單商品
constexpr UINT IDS_PAGE_CONTENT = 37186;     // 內容
constexpr UINT IDS_LAYOUT = 23210;           // 版面
constexpr UINT IDS_FIRST_LAYOUT = 23211;     // 只有內容
constexpr UINT IDS_SHOWN_KIND = 23216;       // 顯示的內容
constexpr UINT IDS_OFFERED_KINDS = 23217;    // 可切換的內容
constexpr UINT IDS_ROTATE_KINDS = 23218;     // 輪播內容
constexpr UINT IDS_SHOW_TABS = 23219;        // 顯示內容按鈕
constexpr UINT IDS_TAB_ALIGN = 23220;        // 按鈕位置
constexpr UINT IDS_FIRST_TAB_ALIGN = 23221;  // 按鈕貼齊上方
constexpr UINT IDS_PAGE_CHART = 39051;       // 走勢圖
constexpr UINT IDS_STYLE = 23230;            // 圖形
constexpr UINT IDS_FIRST_STYLE = 23231;      // 依商品
constexpr UINT IDS_RANGE = 23237;            // 座標範圍
constexpr UINT IDS_FIRST_RANGE = 62754;      // 依商品
constexpr UINT IDS_PERCENT = 23238;          // 固定範圍(%)
constexpr UINT IDS_LABELS = 23239;           // 價位座標
constexpr UINT IDS_FIRST_LABELS = 62752;     // 價位
constexpr UINT IDS_COLORING = 23240;         // 線條顏色
constexpr UINT IDS_FIRST_COLORING = 23241;   // 單一顏色
constexpr UINT IDS_LINE_WIDTH = 23243;       // 線寬
constexpr UINT IDS_VOLUME = 44122;           // 成交量
constexpr UINT IDS_FIRST_VOLUME = 23244;     // 不顯示
constexpr UINT IDS_SCALING = 23247;          // 成交量座標
constexpr UINT IDS_FIRST_SCALING = 23248;    // 絕對值
constexpr UINT IDS_INDICATOR = 23250;        // 指標...
constexpr UINT IDS_SHOW_ORDERS = 46300;      // 顯示委託 / 成交價位
constexpr UINT IDS_SHOW_ALERTS = 46301;      // 顯示警示價位
constexpr UINT IDS_SHOW_INDICATOR = 23251;   // 即時指標
constexpr UINT IDS_SHOW_BENCHMARKS = 23252;  // 參考指標
constexpr UINT IDS_SHOW_EXTREMES = 23253;    // 標示最高與最低價位
constexpr UINT IDS_SHOW_AVERAGE = 23254;     // 顯示均線
constexpr UINT IDS_SHOW_CDP = 23255;         // 顯示CDP價位
constexpr UINT IDS_SHOW_GAP = 23256;         // 顯示價差
constexpr UINT IDS_SHOW_MAX_VOLUME = 23257;  // 標示最大量
constexpr UINT IDS_SHOW_ODD_PRICE = 23258;   // 顯示零股走勢
constexpr UINT IDS_SHOW_ODD_GAP = 23259;     // 顯示整零價差

// The bounds, in seconds, for both rotations: that of the symbols on the general page and that of
// the views on the content page.
constexpr Range CYCLE_SECS{3, 180};

// Opens the dialog with the indicators that the symbol offers.
void ChooseIndicator(CWnd& page, CModeData& edited)
{
    // The cast relies on the sheet being registered for PaneMode::Tick, whose settings are a
    // CTickModeData.
    Data& data = static_cast<Data&>(edited);
    // The symbol is read from the edited settings rather than from a pane, so the dialog offers
    // what suits the symbol set there.
    const CStaticKey symbol(data.m_symbolID);
    // The stored id goes through ResolveIndicator with the same symbol, so the dialog starts from
    // the indicator resolved for this symbol and not from the raw m_ind.
    CIndicatorDlg dialog(data.m_showInd, GetOfferedIndicators(symbol), ResolveIndicator(data.m_ind, symbol), &page);
    // Unless the user confirms, neither member is touched. After OK both are written together, so
    // the flag and the id come from the same choice.
    if (dialog.DoModal() != IDOK)
        return;
    data.m_showInd = dialog.GetShowFlag();
    data.m_ind = dialog.GetIndicatorId();
}

// The fields are tied to the settings by member pointers, so the page holds no values itself. When
// makes a field depend on a condition: the seconds belong to m_symbolRotate, and the symbol's code
// to m_showTitle. The lock's values start at 0, unlike the other numbered choices, so 0 takes
// string 23200 and 1 takes 23201.
SettingsPage GeneralPage()
{
    return {IDS_PAGE_GENERAL,
            {
                SymbolField(IDS_SYMBOL, &Data::m_symbolID),
                ChoiceField(IDS_LOCK, &Data::m_lockSymbol, NumberedItems(0, 1, IDS_FIRST_LOCK)),
                ListField(IDS_LIST, &Data::m_listID),
                CheckField(IDS_ROTATE_SYMBOLS, &Data::m_symbolRotate),
                NumberField(IDS_SECONDS, &Data::m_symbolCycleTime, CYCLE_SECS).When(&Data::m_symbolRotate),
                CheckField(IDS_SHOW_TITLE, &Data::m_showTitle),
                CheckField(IDS_SHOW_CODE, &Data::m_showSymbolID).When(&Data::m_showTitle),
                CheckField(IDS_SHOW_GROUPS, &Data::m_showGroupInfo),
                CheckField(IDS_SYNC_TRADE_BAR, &Data::m_syncTradeBar),
                FontField(),
            }};
}

SettingsPage ContentPage()
{
    // One list of items serves both the choice of the shown view and the list of offered views, so
    // a kind has the same caption in both and a new kind has to be added in one place only.
    ChoiceItems kinds;
    for (const int kind : GetTickKindsInDefaultOrder())
        kinds.emplace_back(kind, GetTickKindCaption(kind));
    // The seconds here are m_cycleTime, for rotating views. The general page has a field with the
    // same caption and bounds for m_symbolCycleTime, so the two intervals are set separately.
    return {IDS_PAGE_CONTENT,
            {
                ChoiceField(IDS_LAYOUT, &Data::m_layout, NumberedItems(1, 5, IDS_FIRST_LAYOUT)),
                ChoiceField(IDS_SHOWN_KIND, &Data::m_subchart, kinds),
                OrderedField(IDS_OFFERED_KINDS, &Data::m_rotatePaneID, &Data::m_selectRotatePaneID, kinds),
                CheckField(IDS_ROTATE_KINDS, &Data::m_rotate),
                NumberField(IDS_SECONDS, &Data::m_cycleTime, CYCLE_SECS).When(&Data::m_rotate),
                CheckField(IDS_SHOW_TABS, &Data::m_showTab),
                ChoiceField(IDS_TAB_ALIGN, &Data::m_tabAlignType, NumberedItems(1, 2, IDS_FIRST_TAB_ALIGN))
                    .When(&Data::m_showTab),
            }};
}

SettingsPage ChartPage()
{
    // When can take a bool member, as on the other pages. These three conditions compare a value
    // or need the symbol, so they are functions of the whole settings.
    const auto isFixed = [](const Data& data) { return data.m_yScale == PriceRangeMode::FixedPercent; };
    // Scaling has a meaning for every display except None, so a display added later gets the
    // scaling field without a change here.
    const auto hasVolume = [](const Data& data) { return data.m_volume != VolumeDisplay::None; };
    // The symbol is made from the settings at each call, so the answer follows a change of
    // m_symbolID. With m_showInd off, the symbol is not looked up at all.
    const auto hasIndicator = [](const Data& data) {
        return data.m_showInd && HasIndicatorData(CStaticKey(data.m_symbolID));
    };
    // ChooseIndicator can itself clear m_showInd, through the flag of its dialog. hasIndicator is
    // then false, and the button's condition no longer holds until the check box above it is set
    // again.
    return {IDS_PAGE_CHART,
            {
                ChoiceField(IDS_STYLE, &Data::m_chart, NumberedItems(1, 6, IDS_FIRST_STYLE)),
                ChoiceField(IDS_RANGE, &Data::m_yScale, NumberedItems(1, 5, IDS_FIRST_RANGE)),
                NumberField(IDS_PERCENT, &Data::m_percent, {1, 100}).When<Data>(isFixed),
                ChoiceField(IDS_LABELS, &Data::m_yLabel, NumberedItems(1, 2, IDS_FIRST_LABELS)),
                ChoiceField(IDS_COLORING, &Data::m_lineColor, NumberedItems(1, 2, IDS_FIRST_COLORING)),
                NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, {1, 5}),
                ChoiceField(IDS_VOLUME, &Data::m_volume, NumberedItems(1, 3, IDS_FIRST_VOLUME)),
                ChoiceField(IDS_SCALING, &Data::m_volumeScale, NumberedItems(1, 2, IDS_FIRST_SCALING))
                    .When<Data>(hasVolume),
                CheckField(IDS_SHOW_INDICATOR, &Data::m_showInd),
                ButtonField(IDS_INDICATOR, ChooseIndicator).When<Data>(hasIndicator),
                CheckField(IDS_SHOW_ORDERS, &Data::m_showMOPrice),
                CheckField(IDS_SHOW_ALERTS, &Data::m_showAlertPrice),
                CheckField(IDS_SHOW_EXTREMES, &Data::m_showMaxMinPrice),
                CheckField(IDS_SHOW_MAX_VOLUME, &Data::m_showMaxMinuteVol),
                CheckField(IDS_SHOW_AVERAGE, &Data::m_showAvgLine),
                CheckField(IDS_SHOW_BENCHMARKS, &Data::m_showBenchmark),
                CheckField(IDS_SHOW_CDP, &Data::m_showCDP),
                CheckField(IDS_SHOW_GAP, &Data::m_showPriceDiff),
                CheckField(IDS_SHOW_ODD_PRICE, &Data::m_oddPrice),
                CheckField(IDS_SHOW_ODD_GAP, &Data::m_oddPriceDif),
            }};
}

std::vector<SettingsPage> Pages()
{
    return {GeneralPage(), ContentPage(), ChartPage()};
}

// No other code names this object: constructing it at program start is what ties the pages to the
// tick mode. It gets the function Pages and not its result, which leaves it to SettingsSheet when
// the kinds and captions are read.
const SettingsSheet sheet{PaneMode::Tick, Pages};

}  // namespace
