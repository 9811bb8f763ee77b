// A broker's configuration, and its records.
#pragma once

#include "platform/core/Result.h"
#include "platform/core/String.h"

#include <map>

struct CMarketInfo {
    CString code;  // the part of a quote id behind its last "."
    CString name;
    int marketNumber = 0;
    int tradeType = 0;
    int marketSubNumber = 0, marketClass = 0;
};

struct CCurrencyInfo {
    CString code, name;
};

struct CExchangeInfo {
    CString code, name;
};

namespace ReportKind {
enum : int { Securities = 1, Derivatives = 2, Currency = 3, Emerging = 4 };
}

namespace ReportFlag {
enum : int {
    Order = 0x01,
    Fill = 0x04,
    NoHoldingRefresh = 0x10,
    Cancel = 0x20,
    QuantityChange = 0x40,
    Failed = 0x80,
    OrderQuantity = 0x1000,
};
}

// How the reports with one ReportCode are treated.
struct CActReportInfo {
    int code = 0;
    int flags = 0;
    CString text;
    int show = 1;
    CString link;
};

// CSourceInfo: the name of a program that sends orders.
struct CSourceInfo {
    CString text;
};

// A web page of the broker.
struct ViewSetting {
    int kind = 0, option = 0;
    CString address;
    int width = 0;
    CString parameter;
    int height = 0;
};

// A message or a footer: the page at the address, or else the text.
struct BrokerMessage {
    CString url, html;
    int width = 0, height = 0;
};

struct TradeDefaultSetting {
    bool hasLongLivedOrders = false;
    int value = 0;  // passed on to the report rows
    bool hasFuturesDayTrade = false;
    bool logsInAfterPasswordChange = false;
    int positionQueryValue = 0;
};

// Settings of the order bar for one deal kind.
struct TradeBarSetting {
    int maxVolume = 99;
    int conditions = 7, offsets = 15;                   // a bit for each choice
    bool limitResetsFok = true, limitResetsIoc = true;  // back to ROD, when a market order becomes a limit order
};

struct CTradeUnitConverter {
    CString smallUnit;

    cstr GetSmallTradeUnit() const { return smallUnit; }
};

// A channel of pushed messages besides those of the accounts.
struct SpecialMessageSetting {
    CString messageId;
    int keyWidth = 0;
};

// An add-in that the broker wants in a certain version.
struct AddInSetting {
    int version = 0;
    bool isForced = false;
};

// BrokerConfig: the broker's file. Values that it leaves out are empty, or as given here.
struct BrokerConfig {
    int tradeBarType = 0;  // others than 0 are web pages
    int creditType = 0;
    bool isSimulation = false, changesStockPrices = false;
    int certificateWarningDays = 14;
    CString tradeExe;
    std::vector<int> symbolTypes, tradeBarOrder;

    CString homeLayout;
    TradeDefaultSetting defaults;
    SpecialMessageSetting specialMessages;
    std::map<int, TradeBarSetting> tradeBars;               // by deal kind
    std::map<int, std::vector<CActReportInfo>> reports;     // by ReportKind
    std::map<int, std::map<CString, CSourceInfo>> sources;  // by ReportKind and source code
    std::map<int, BrokerMessage> messages, footers;         // by number
    std::map<int, ViewSetting> views;                       // by number
    std::map<int, AddInSetting> addIns;                     // by number
    std::map<CString, CTradeUnitConverter> unitConverters;  // by market code
    std::map<CString, CString> extras, extraXml, info;      // by key
    std::map<CString, CString> marketMakers;                // names by code
    // trade codes by market maker; one that isn't here makes them all
    std::map<CString, std::vector<CString>> madeProducts;
    std::vector<CCurrencyInfo> currencies;
    std::vector<CExchangeInfo> exchanges;

    static Result<BrokerConfig> Parse(std::string_view xml);
};
