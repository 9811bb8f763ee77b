// The columns of the six reports: orders and fills of three markets.
#pragma once

#include "platform/core/Types.h"

#include <optional>
#include <span>

enum class ReportMarket { Stock, FutOpt, Overseas };
enum class ReportSide { Orders, Fills };

constexpr ReportMarket reportMarkets[] = {ReportMarket::Stock, ReportMarket::FutOpt, ReportMarket::Overseas};

// true if accounts of this kind belong to the market; kind 0 belongs to all markets
bool IsAccountOf(ReportMarket market, int accountKind);
std::optional<ReportMarket> MarketOfAccount(int accountKind);  // the first market that the account serves
int GetMarketCode(ReportMarket market);                        // code of the market in WM_TRADE_QUERIED

// ReportField: what a column shows. For each field, ReportCells.cpp has a line with its text, sort key and alignment.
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
    Amount,  // the money for which the order was filled so far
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
    std::span<const ReportColumn> columns;  // the report's columns; the index of each is its item number
};

const ReportDefinition& GetReportDefinition(ReportMarket market, ReportSide side);
