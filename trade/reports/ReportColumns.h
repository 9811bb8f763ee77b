// The six reports, orders and fills of three markets, each as a table of columns.
#pragma once

#include "platform/core/Types.h"

#include <optional>
#include <span>

enum class ReportMarket { Stock, FutOpt, Overseas };
enum class ReportSide { Orders, Fills };

constexpr ReportMarket reportMarkets[] = {ReportMarket::Stock, ReportMarket::FutOpt, ReportMarket::Overseas};

bool IsAccountOf(ReportMarket market, int accountKind);        // an account of kind 0 serves all markets
std::optional<ReportMarket> MarketOfAccount(int accountKind);  // the first market that the account serves
int GetMarketCode(ReportMarket market);                        // code of the market in WM_TRADE_QUERIED

// ReportField: the value of a column. ReportCells.cpp has a row for each: text, sort key and alignment.
enum class ReportField {
    Tick,
    Buttons,
    Detail,
    OrderNo,
    Session,
    Product,
    Kind,
    Condition,
    Offset,
    Price,
    Average,
    Ordered,
    Open,
    Filled,
    Cancelled,
    Status,
    Time,
    ChangeTime,
    TradeDate,
    Source,
    MarketMaker,
    ExchangeName,
    Currency,
    Settlement,
    LongLived,
    FillPrice,
    FillQuantity,
    Amount,  // amount of what was filled, for an order too
    Fee,
    Tax,
    Count
};

struct ReportColumn {
    ReportField field;
    UINT captionId = 0;
};

struct ReportDefinition {
    ReportMarket market;
    ReportSide side;
    std::span<const ReportColumn> columns;  // a column's index is its item index
};

const ReportDefinition& GetReportDefinition(ReportMarket market, ReportSide side);
