// A broker's configuration, and its records.
#pragma once

#include "platform/core/Result.h"
#include "platform/core/String.h"

#include <map>

struct CMarketInfo {
    CString code;  // the end of the market's symbol IDs: "TW" in "2330.TW"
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

// CActReportInfo: the text, link and flags for order reports with this ReportCode, as the client shows them.
struct CActReportInfo {
    int code = 0;
    int flags = 0;
    CString text;
    int show = 1;
    CString link;
};

// The name of a program that sends orders, shown in order lists.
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

// A message or footer of the broker: the page at `url`, or else the text in `html`.
struct BrokerMessage {
    CString url, html;
    int width = 0, height = 0;
};

struct TradeDefaultSetting {
    bool hasLongLivedOrders = false;
    int value = 0;  // the number that CActReportConfig::GetTradeDefaultValue returns
    bool hasFuturesDayTrade = false;
    bool logsInAfterPasswordChange = false;
    int positionQueryValue = 0;
};

// TradeBarSetting: what the order form offers for one kind of product, such as options.
struct TradeBarSetting {
    int maxVolume = 99;
    int conditions = 7, offsets = 15;  // which conditions and offsets the user can choose, with one bit for each
    // True: the condition returns to "rest of day" when the user changes from a market order to a limit order
    bool limitResetsFok = true, limitResetsIoc = true;
};

struct CTradeUnitConverter {
    CString smallUnit;

    cstr GetSmallTradeUnit() const { return smallUnit; }
};

// A channel of pushed messages that do not concern a single account.
struct SpecialMessageSetting {
    CString messageId;
    int keyWidth = 0;
};

// An add-in that the broker wants in a certain version.
struct AddInSetting {
    int version = 0;
    bool isForced = false;
};

// The contents of the broker's file. Missing values stay empty, or have the defaults given here.
struct BrokerConfig {
    int tradeBarType = 0;  // 0: the program's own order bar; else a web page
    int creditType = 0;
    bool isSimulation = false, changesStockPrices = false;
    int certificateWarningDays = 14;
    CString tradeExe;
    std::vector<int> symbolTypes, tradeBarOrder;

    CString homeLayout;
    TradeDefaultSetting defaults;
    SpecialMessageSetting specialMessages;
    std::map<int, TradeBarSetting> tradeBars;               // what the order form offers, for each NyT_DEAL
    std::map<int, std::vector<CActReportInfo>> reports;     // how order reports are shown, for each ReportKind
    std::map<int, std::map<CString, CSourceInfo>> sources;  // names of sending programs, by ReportKind and sourceCode
    std::map<int, BrokerMessage> messages, footers;         // the broker's messages and footers, by number
    std::map<int, ViewSetting> views;                       // the broker's web pages, by number
    std::map<int, AddInSetting> addIns;                     // the add-ins that the broker wants, by number
    std::map<CString, CTradeUnitConverter> unitConverters;  // name of the small trading unit, by the market's code
    std::map<CString, CString> extras, extraXml, info;      // further settings, by name
    std::map<CString, CString> marketMakers;                // name of each market maker by his code
    // The stocks of each market maker, as trade codes. A market maker who is not listed trades all of them.
    std::map<CString, std::vector<CString>> madeProducts;
    std::map<CString, CString, LessNoCase>
        disposalNotices;  // notice about each stock whose trading is restricted, by ID
    std::vector<CCurrencyInfo> currencies;
    std::vector<CExchangeInfo> exchanges;

    static Result<BrokerConfig> Parse(std::string_view xml);
};
