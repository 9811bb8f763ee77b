/*
 * Builds the table of indicators that belong to a single symbol: margin trading, investor groups,
 * orders, holders, lending and day trades, along with rows that compare it with other symbols or
 * economic figures. Nearly all rows compute nothing up front: their series are small functions
 * that pick or combine values of one TARecord, from Words.h or from the three helpers here.
 * Several rows read the same DataType at different positions, so the layout of a record is a
 * contract shared between rows. Rows 12 and 48 go through a formula instead.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

namespace {

// The average of two shares, as a percentage. Row 9 shows it beside the two shares themselves,
// which it reads with InPercent<0> and InPercent<1>, so all three lines have to stay on the same
// percent scale.
double MeanShare(const TARecord& record)
{
    // The factor 50 does two steps at once: it halves the sum and turns a fraction into a
    // percentage. Shares of 0.3 and 0.5 give 50 * 0.8 = 40, midway between 30 and 50. If the data
    // came in percent already, the factor would have to be 0.5.
    return 50 * (record[0] + record[1]);
}

// The second value's part of the sum of both, as a percentage, for row 15. Row 14 draws the same
// data as separate volumes, so both rows depend on value 0 being the inner and value 1 the outer
// volume.
double OuterShare(const TARecord& record)
{
    // With 300 and 500 this gives 100 * 500 / 800 = 62.5, and equal volumes give 50. For volumes
    // that aren't negative the result lies between 0 and 100, which suits the percent axis of row
    // 15. Swapping the two values would give the complement, 37.5, and not an error that shows.
    return 100 * record[1] / (record[0] + record[1]);
}

// The change of value k against the bar before; 0 at the first bar.
template <int k>
double OpeningChange(const TARecord& record)
{
    // At the first bar there is no earlier record, so the value is subtracted from itself; the
    // conditional evaluates only the chosen side, and Before() is not called there. With 120 at
    // the first bar and 150 at the second, the results are 120 - 120 = 0 and 150 - 120 = 30. Keep
    // the IsFirst() test ahead of Before(). The position k is a template argument so that
    // OpeningChange<0> and OpeningChange<1> can be handed to Line as plain functions, like
    // Value<0>.
    return record[k] - (record.IsFirst() ? record[k] : record.Before()[k]);
}

}  // namespace

// Rows are listed in the order of offering, not of id: 58 stands after 60, so sorting would move
// it. In rows 5 to 8 the holding is value 1 and the net buying value 0, so the series order is the
// reverse of the record's; rows 41 to 43 take value 2 of the same data types. Rows 56 and 57
// differ in their first label and defaultText, "400,9999" against "0,400". The arguments of
// Difference run <1, 0> in rows 14 and 16 but <0, 1> in 19, 20, 27 and 45; their order decides the
// sign.
TARows GetSymbolRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // 融資: 差額
        {.id = 1, .name = 44129, .data = {DataType::Margin}, .style = TAStyle::OwnHistogram,
         .series = {Line(NAME, Value<0>), Line(21404, Change<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Margin},
        // 融券: 差額
        {.id = 2, .name = 44130, .data = {DataType::Margin}, .style = TAStyle::OwnHistogram,
         .series = {Line(NAME, Value<1>), Line(21404, Change<1>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::ShortSales},
        // 券資比
        {.id = 3, .name = 44131, .data = {DataType::Margin}, .series = {Line(NAME, Value<2>)},
         .unit = TAUnit::Percent},
        // 當日沖銷
        {.id = 4, .name = 44132, .data = {DataType::Margin}, .series = {Line(NAME, Value<3>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::Lots},
        // 外資: 持股, 買賣超
        {.id = 5, .name = 44133, .data = {DataType::ForeignInvestors}, .lookBack = Bars<365>,
         .origin = TAOrigin::YearStart, .style = TAStyle::OwnHistogram,
         .series = {Line(21400, Value<1>), Line(21402, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::NetBuying, .title = NetBuyingTitle, .make = MakeNetBuying},
        // 投信: 持股, 買賣超
        {.id = 6, .name = 44134, .data = {DataType::InvestmentTrusts}, .lookBack = Bars<365>,
         .origin = TAOrigin::YearStart, .style = TAStyle::OwnHistogram,
         .series = {Line(21400, Value<1>), Line(21402, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::NetBuying, .title = NetBuyingTitle, .make = MakeNetBuying},
        // 自營商: 持股, 買賣超
        {.id = 7, .name = 44135, .data = {DataType::Dealers}, .lookBack = Bars<365>, .origin = TAOrigin::YearStart,
         .style = TAStyle::OwnHistogram, .series = {Line(21400, Value<1>), Line(21402, Value<0>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::NetBuying,
         .title = NetBuyingTitle, .make = MakeNetBuying},
        // 法人: 持股, 買賣超
        {.id = 8, .name = 44136, .data = {DataType::Institutions}, .lookBack = Bars<365>,
         .origin = TAOrigin::YearStart, .style = TAStyle::OwnHistogram,
         .series = {Line(21400, Value<1>), Line(21402, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::NetBuying, .title = NetBuyingTitle, .make = MakeNetBuying},
        // 法人比重: 交易比重, 買進比重, 賣出比重
        {.id = 9, .name = 44137, .data = {DataType::InstitutionShare},
         .series = {Line(21405, MeanShare), Line(21406, InPercent<0>), Line(21407, InPercent<1>)},
         .unit = TAUnit::Percent},
        // 主力: 持股, 買賣超
        {.id = 12, .name = 44140, .data = {DataType::MajorPlayers}, .formula = CalcNetBuying, .lookBack = Bars<365>,
         .origin = TAOrigin::YearStart, .style = TAStyle::OwnHistogram, .series = {Line(21400), Line(21402)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::NetBuying,
         .title = NetBuyingTitle},
        // 營收
        {.id = 13, .name = 44141, .data = {DataType::Revenue}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Revenue, .unit = TAUnit::Revenue},
        // 內外盤量: 內盤量, 外盤量, 差值
        {.id = 14, .name = 44142, .data = {DataType::InnerOuterVolume}, .style = TAStyle::OwnHistogram,
         .series = {Line(21408, Value<0>), Line(21409, Value<1>), Line(21410, Difference<1, 0>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Volume, .unit = TAUnit::Volume},
        // 內外盤比
        {.id = 15, .name = 44143, .data = {DataType::InnerOuterVolume}, .series = {Line(NAME, OuterShare)},
         .axis = TAAxisKind::Percent, .unit = TAUnit::Percent},
        // 內外盤均量: 內盤均量, 外盤均量, 差值
        {.id = 16, .name = 44144, .data = {DataType::InnerOuterAverage}, .style = TAStyle::OwnHistogram,
         .series = {Line(21411, Value<0>), Line(21412, Value<1>), Line(21410, Difference<1, 0>)},
         .number = TANumber::Whole, .unit = TAUnit::Sheets},
        // 開盤委買: 差值
        {.id = 17, .name = 44145, .data = {DataType::OpeningOrders}, .style = TAStyle::OwnHistogram,
         .series = {Line(NAME, Value<0>), Line(21410, OpeningChange<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Lots},
        // 開盤委賣: 差值
        {.id = 18, .name = 44146, .data = {DataType::OpeningOrders}, .style = TAStyle::OwnHistogram,
         .series = {Line(NAME, Value<1>), Line(21410, OpeningChange<1>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Lots},
        // 委買委賣: 委買, 委賣, 差值
        {.id = 19, .name = 44147, .data = {DataType::Orders}, .style = TAStyle::OwnHistogram,
         .series = {Line(21413, Value<0>), Line(21414, Value<1>), Line(21410, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::OrderQuantity, .unit = TAUnit::Orders},
        // 均買均賣: 委買均, 委賣均, 差值
        {.id = 20, .name = 44148, .data = {DataType::AverageOrders}, .style = TAStyle::OwnHistogram,
         .series = {Line(21415, Value<0>), Line(21416, Value<1>), Line(21410, Difference<0, 1>)},
         .unit = TAUnit::Sheets},
        // 成交均量
        {.id = 21, .name = 44149, .data = {DataType::AverageTrade}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits, .unit = TAUnit::Sheets},
        // 漲跌量: 上漲量, 下跌量, 差值
        {.id = 27, .name = 44155, .data = {DataType::UpDownVolume}, .style = TAStyle::OwnHistogram,
         .series = {Line(21417, Value<0>), Line(21418, Value<1>), Line(21410, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::Volume},
        // 資金流向
        {.id = 28, .name = 44156, .data = {DataType::MoneyFlow}, .series = {Line(NAME, InPercent<0>)},
         .number = TANumber::Fine, .unit = TAUnit::Percent},
        // 實質買盤比
        {.id = 29, .name = 44157, .data = {DataType::RealOrderRatio}, .series = {Line(NAME, Value<0>)},
         .unit = TAUnit::Percent},
        // 實質賣盤比
        {.id = 30, .name = 44158, .data = {DataType::RealOrderRatio}, .series = {Line(NAME, Value<1>)},
         .unit = TAUnit::Percent},
        // 強弱指標
        {.id = 36, .name = 44164, .data = {DataType::Strength}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::MayGoNegative},
        // 比較商品
        {.id = 37, .name = 44165, .data = {DataType::ComparedSymbol}, .defaults = TAParams{1},
         .defaultText = "TSE.TW",
         .series = {Line(NAME, NonZero<0>), Line(NAME, NonZero<1>), Line(NAME, NonZero<2>), Line(NAME, NonZero<3>)},
         .title = ComparedSymbolTitle, .make = MakeComparedSymbol},
        // 經濟指標
        {.id = 38, .name = 44166, .data = {DataType::EconomicFigure, InfoTable::EconomicFigures},
         .defaults = TAParams{}, .series = {Line(NAME, NonZero<0>)}, .title = ListEntryTitle},
        // 國際商品
        {.id = 39, .name = 44167, .data = {DataType::Commodity, InfoTable::Commodities}, .defaults = TAParams{},
         .series = {Line(NAME, NonZero<0>)}, .title = ListEntryTitle},
        // 國際期貨
        {.id = 40, .name = 44168, .data = {DataType::ForeignFutures, InfoTable::ForeignFutures},
         .defaults = TAParams{}, .series = {Line(NAME, NonZero<0>)}, .title = ListEntryTitle},
        // 外資持股比例
        {.id = 41, .name = 44218, .data = {DataType::ForeignInvestors}, .series = {Line(NAME, NonZero<2>)},
         .unit = TAUnit::Percent},
        // 投信持股比例
        {.id = 42, .name = 44219, .data = {DataType::InvestmentTrusts}, .series = {Line(NAME, NonZero<2>)},
         .unit = TAUnit::Percent},
        // 自營商持股比例
        {.id = 43, .name = 44220, .data = {DataType::Dealers}, .series = {Line(NAME, NonZero<2>)},
         .unit = TAUnit::Percent},
        // 融資使用率
        {.id = 44, .name = 44222, .data = {DataType::MarginUse}, .series = {Line(NAME, Value<0>)},
         .unit = TAUnit::Percent},
        // 買賣家數: 買進, 賣出, 買賣超
        {.id = 45, .name = 44223, .data = {DataType::BuyersAndSellers}, .style = TAStyle::Parties,
         .series = {Line(21419, Value<0>), Line(21420, Value<1>), Line(21402, Difference<0, 1>)},
         .number = TANumber::Quantity, .unit = TAUnit::Companies},
        // 原物料
        {.id = 46, .name = 44225, .data = {DataType::RawMaterial, InfoTable::RawMaterials}, .defaults = TAParams{},
         .series = {Line(NAME, NonZero<0>)}, .title = ListEntryTitle},
        // 控盤者主動買賣力: 控盤者主動買力, 控盤者主動賣力, 主動性交易比重
        {.id = 47, .name = 21421, .data = {DataType::ControllerPower},
         .series = {Line(21422, Value<0>), Line(21423, Value<1>), Line(21424, Value<2>)}, .listing = TAListing::Hidden},
        // 收集派發指標: MA, OBT
        {.id = 48, .name = 21425, .data = {DataType::Distribution}, .formula = CalcDistriIndex,
         .lookBack = LongestPeriod, .style = TAStyle::Histogram,
         .series = {Line(41173, "{text}{p0}"), Line(41173, "{text}{p1}"), Line(21426)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Volume, .unit = TAUnit::Companies, .listing = TAListing::Hidden},
        // 散戶買賣盤: 累計買賣超, 散戶買賣超
        {.id = 49, .name = 44238, .data = {DataType::RetailNet}, .style = TAStyle::OwnHistogram,
         .series = {Line(21401, Value<1>), Line(21427, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Volume},
        // 實戶買賣盤: 累計買賣超, 實戶買賣超
        {.id = 50, .name = 44239, .data = {DataType::RealTraderNet}, .style = TAStyle::OwnHistogram,
         .series = {Line(21401, Value<1>), Line(21428, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Volume},
        // 控盤者買賣盤: 累計買賣超, 控盤者買賣超
        {.id = 51, .name = 44240, .data = {DataType::ControllerNet}, .style = TAStyle::OwnHistogram,
         .series = {Line(21401, Value<1>), Line(21429, Value<0>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Volume},
        // 三方買盤: 散戶買進, 實戶買進, 控盤者買進
        {.id = 52, .name = 21430, .data = {DataType::BuyingByParty}, .style = TAStyle::Stacked,
         .series = {Line(21431, Value<0>), Line(21432, Value<1>), Line(21433, Value<2>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::Volume,
         .listing = TAListing::Hidden},
        // 三方賣盤: 散戶賣出, 實戶賣出, 控盤者賣出
        {.id = 53, .name = 21434, .data = {DataType::SellingByParty}, .style = TAStyle::Stacked,
         .series = {Line(21435, Value<0>), Line(21436, Value<1>), Line(21437, Value<2>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Quantity, .unit = TAUnit::Volume,
         .listing = TAListing::Hidden},
        // 委買委賣成交差: 委買成交差, 委賣成交差
        {.id = 54, .name = 21438, .data = {DataType::Orders}, .style = TAStyle::TwoBars,
         .series = {Line(21439, Difference<0, 2>), Line(21440, Difference<1, 2>)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Whole, .legendUnit = TALegendUnit::Always, .listing = TAListing::Hidden},
        // 每筆成交數量
        {.id = 55, .name = 44282, .data = {DataType::VolumePerTrade}, .series = {Line(NAME, Value<2>)},
         .number = TANumber::Whole, .unit = TAUnit::Volume, .validity = TAValidity::NotNegative},
        // 大戶持股: 大戶持股比率, 張數, 人數
        {.id = 56, .name = 44285, .data = {DataType::HoldersBySize}, .defaults = TAParams{},
         .defaultText = "400,9999", .style = TAStyle::TrendColumns,
         .series = {Line(21441, Value<2>), Line(21442, Value<1>), Line(21443, Value<0>)}, .number = TANumber::Holding,
         .unit = TAUnit::Holding},
        // 散戶持股: 散戶持股比率, 張數, 人數
        {.id = 57, .name = 44286, .data = {DataType::HoldersBySize}, .defaults = TAParams{}, .defaultText = "0,400",
         .style = TAStyle::TrendColumns,
         .series = {Line(21444, Value<2>), Line(21442, Value<1>), Line(21443, Value<0>)}, .number = TANumber::Holding,
         .unit = TAUnit::Holding},
        // 借券餘額: 借券, 還券
        {.id = 59, .name = 44288, .data = {DataType::Lending}, .style = TAStyle::Lending,
         .series = {Line(NAME, Value<0>), Line(21445, Value<1>), Line(21446, Value<2>)}, .number = TANumber::Quantity,
         .unit = TAUnit::Lots},
        // 借券賣出: 借券賣出餘額, 賣出, 庫存異動
        {.id = 60, .name = 44289, .data = {DataType::LendingSales}, .style = TAStyle::LendingSales,
         .series = {Line(21447, Value<0>), Line(21420, Value<1>), Line(21448, Value<2>)}, .number = TANumber::Quantity,
         .unit = TAUnit::Lots},
        // 現股當沖: 當沖比率
        {.id = 58, .name = 44287, .data = {DataType::DayTrades}, .defaults = TAParams{2},
         .style = TAStyle::ColumnsAndRatio, .series = {Line(NAME, Value<0>), Switched(0, Line(21449, Value<1>))},
         .number = TANumber::DayTrade, .unit = TAUnit::DayTrade},
        // 現股當沖金額: 當沖買進, 當沖賣出, 買賣差額
        {.id = 61, .name = 44290, .data = {DataType::DayTradeAmounts}, .style = TAStyle::Histogram,
         .series = {Line(21450, Value<0>), Line(21451, Value<1>), Line(21452, Value<2>)},
         .number = TANumber::DayTradeMoney, .unit = TAUnit::DayTradeMoney},
    };
    // clang-format on
    return specs;
}
