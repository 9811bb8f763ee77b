/*
 * Tells the parameter dialog which rows and options each indicator has. GetParamLayout looks the
 * id up in a table that pairs label resources with number ranges, and falls back to one shared
 * empty layout. The position of a row decides which parameter it edits, so reordering the rows of
 * an indicator would attach saved numbers to other labels.
 */
#include "charts/kline/settings/ParamLayouts.h"

#include <map>

namespace {

// The label ids are shared by many indicators, so a change to one of these texts shows up in each
// dialog that uses it.
constexpr UINT IDS_DAYS = 23400;            // 天數:
constexpr UINT IDS_DAYS_1 = 23401;          // 天數一:
constexpr UINT IDS_DAYS_2 = 23402;          // 天數二:
constexpr UINT IDS_DAYS_3 = 23403;          // 天數三:
constexpr UINT IDS_DAYS_4 = 23404;          // 天數四:
constexpr UINT IDS_RSV_WEIGHT = 23405;      // RSVt權數:
constexpr UINT IDS_K_WEIGHT = 23406;        // Kt權數:
constexpr UINT IDS_SHORT_DAYS = 23407;      // DIF短天數:
constexpr UINT IDS_LONG_DAYS = 23408;       // DIF長天數:
constexpr UINT IDS_MACD_DAYS = 23409;       // MACD天數:
constexpr UINT IDS_SMOOTHING_DAYS = 23410;  // 平滑天數:
// The upper and lower rows of 1033 are the ones whose entry carries a third number after its
// range.
constexpr UINT IDS_UPPER = 23411;           // 上:
constexpr UINT IDS_LOWER = 23412;           // 下:
constexpr UINT IDS_EMA = 23413;             // EMA:
// The ids jump from 23413 to 23415, so a label cannot be found by counting on from the first. The
// rows with these labels are also the ones whose range begins at 0; the other ranges begin at 1 or
// 2.
constexpr UINT IDS_AVERAGE_1 = 23415;       // MA1:
constexpr UINT IDS_AVERAGE_2 = 23416;       // MA2:
constexpr UINT IDS_AVERAGE_3 = 23417;       // MA3:
constexpr UINT IDS_AVERAGE_4 = 23418;       // MA4:

}  // namespace

// The table is built on the first call and lives until the program ends, so callers may keep the
// reference. Two entries with the same id would compile, but one of them would be dropped
// silently. For example, 1004 gives three rows with SecondIsLonger, while 37 gives no rows but the
// Symbol option, so its layout does not count as empty.
const ParamLayout& GetParamLayout(int indicatorId)
{
    using namespace ParamOption;
    // clang-format off
    static const std::map<int, ParamLayout> layouts{
        {1001, {{{IDS_DAYS_1, {1, 360}}, {IDS_DAYS_2, {1, 360}}}}},  // RSI
        {1002, {{{IDS_DAYS, {2, 720}}, {IDS_RSV_WEIGHT, {2, 720}}, {IDS_K_WEIGHT, {2, 720}}}, RsvLine}},  // KD
        {1003, {{{IDS_DAYS, {2, 720}}, {IDS_RSV_WEIGHT, {2, 720}}}}},  // 快速KD
        {1004, {{{IDS_SHORT_DAYS, {1, 360}}, {IDS_LONG_DAYS, {1, 360}},
                 {IDS_MACD_DAYS, {1, 360}}}, SecondIsLonger}},  // MACD
        {1005, {{{IDS_DAYS, {2, 90}}}}},  // AR
        {1006, {{{IDS_DAYS, {2, 90}}}}},  // BR
        {1007, {{{IDS_DAYS_1, {2, 180}}, {IDS_DAYS_2, {2, 180}}, {IDS_DAYS_3, {2, 180}}}}},  // 乖離率
        {1008, {{{IDS_DAYS_1, {2, 45}}, {IDS_DAYS_2, {1, 90}}}}},  // 3-6乖離率
        {1009, {{{IDS_DAYS_1, {2, 45}}, {IDS_DAYS_2, {1, 90}}}, SecondIsLonger}},  // MA-Osc
        {1010, {{{IDS_DAYS, {1, 90}}}}},  // MTM
        {1011, {{{IDS_DAYS, {1, 90}}}}},  // ACC
        {1012, {{{IDS_DAYS_1, {1, 90}}, {IDS_DAYS_2, {1, 90}}, {IDS_DAYS_3, {1, 90}}}}},  // 威廉指標
        {1013, {{{IDS_DAYS, {2, 90}}}}},  // DMI
        {1014, {{{IDS_DAYS, {2, 90}}}}},  // DMI-Osc
        {1015, {{{IDS_DAYS_1, {2, 90}}, {IDS_DAYS_2, {2, 90}}}}},  // 心理線
        {1016, {{{IDS_DAYS_1, {2, 90}}, {IDS_DAYS_2, {2, 90}}, {IDS_DAYS_3, {2, 90}}}}},  // CCI
        {1020, {{{IDS_DAYS, {1, 10}}}}},  // 寶塔線
        {1021, {{{IDS_DAYS, {1, 360}}}}},  // ATR
        {1022, {{{IDS_DAYS, {1, 360}}}}},  // DPO
        {1023, {{{IDS_DAYS_1, {1, 360}}, {IDS_DAYS_2, {1, 360}}}}},  // MI
        {1024, {{{IDS_DAYS, {1, 360}}}}},  // MO
        {1025, {{{IDS_DAYS, {1, 360}}, {IDS_SMOOTHING_DAYS, {1, 360}}}}},  // RC
        {1026, {{{IDS_DAYS, {1, 360}}, {IDS_DAYS_2, {1, 360}}}}},  // TRIX
        {1027, {{{IDS_DAYS, {1, 360}}}}},  // VHF
        {1029, {{{IDS_DAYS_1, {1, 360}}, {IDS_DAYS_2, {1, 360}}}}},  // MAM
        {1030, {{{IDS_DAYS, {2, 720}}, {IDS_RSV_WEIGHT, {2, 720}},
                 {IDS_K_WEIGHT, {2, 720}}}, RsvLine | JFormula}},  // KDJ
        {1031, {{{IDS_DAYS, {1, 1000}}}}},  // 新價線
        {1032, {{{IDS_DAYS, {1, 720}}}}},  // RSV
        {1033, {{{IDS_DAYS, {1, 720}}, {IDS_UPPER, {1, 1000, 2}},
                 {IDS_LOWER, {1, 1000, 2}}, {IDS_EMA, {1, 5}}}, BandLine}},  // BBand width
        {1034, {{{IDS_DAYS_1, {1, 720}}, {IDS_DAYS_2, {1, 720}},
                 {IDS_DAYS_3, {1, 720}}, {IDS_DAYS_4, {1, 720}}}}},  // 擺盪指標
        {1035, {{{IDS_DAYS, {1, 2160}}}, CloseLine}},  // DKX
        {2001, {{{IDS_AVERAGE_1, {0, 360}}, {IDS_AVERAGE_2, {0, 360}},
                 {IDS_AVERAGE_3, {0, 360}}, {IDS_AVERAGE_4, {0, 360}}}, RowSwitches}},  // 成交量
        {2005, {{{IDS_DAYS, {2, 90}}}}},  // VR
        {2010, {{{IDS_DAYS, {1, 360}}}}},  // EMV
        {2011, {{{IDS_DAYS, {1, 360}}}}},  // MFI
        {2016, {{{IDS_DAYS, {1, 360}}}}},  // VRC
        {2017, {{{IDS_DAYS, {1, 360}}}}},  // PVC
        {24, {{{IDS_DAYS, {1, 90}}}}},  // ADR
        {25, {{{IDS_DAYS, {1, 90}}}}},  // OBOS
        {37, {{}, Symbol}},  // 比較商品
        {38, {{}, InfoItem}},  // 經濟指標
        {39, {{}, InfoItem}},  // 國際商品
        {40, {{}, InfoItem}},  // 國際期貨
        {46, {{}, InfoItem}},  // 原物料
        {56, {{}, HoldersAbove}},  // 大戶持股
        {57, {{}, HoldersBelow}},  // 散戶持股
        {58, {{}, DayTradeLine}},  // 現股當沖
        {105, {{{IDS_DAYS, {1, 360}}}}},  // BULL/BEAR RATIO
        {107, {{{IDS_DAYS, {1, 360}}}}},  // STIX
    };
    // clang-format on
    static const ParamLayout none;
    // Uses find because the table is const and an unknown id must not add an entry.
    const auto found = layouts.find(indicatorId);
    // Both branches name static objects of the same const type, so the reference does not point to
    // a temporary.
    return found != layouts.end() ? found->second : none;
}
