#pragma once

#include "modules/quotes/QuoteTypes.h"

enum class AlertDirection { Any = 0, Long = 1, Short = 2 };

// where an alert comes from; General: from an alert that the user has set
enum class AlertSource { StrategyCenter = 0, General = 1, WarrantStrategy = 2 };

CString GetSourceName(AlertSource source);

// A triggered alert, from whatever source. Prices are in dollars or points.
struct KeloSymbolAlertCenterDataItem {
    CString symbol;
    int triggerDate = 0;
    int triggerClock = 0;  // hhmmss
    int timeDate = 0;      // trading date of the quote that triggered the alert
    int timeClock = 0;
    CString sensorId;
    CString sensorName;
    CString message;
    AlertSource source = AlertSource::StrategyCenter;
    int groupIndex = 0;
    AlertDirection direction = AlertDirection::Any;
    CString user;  // the user who had set the alert; empty: everybody's

    double price = NO_DOUBLE;
    double change = NO_DOUBLE;
    double changeFraction = NO_DOUBLE;
    double reference = NO_DOUBLE;
    double bid = NO_DOUBLE;
    double ask = NO_DOUBLE;
    double limitUp = NO_DOUBLE;
    double limitDown = NO_DOUBLE;
    double volume = NO_DOUBLE;
    double barVolume = NO_DOUBLE;
    double totalVolume = NO_DOUBLE;

    // Set by IKeloSymbolAlertData::AddRecord.
    int sequence = 0;      // from 1 within the day
    int triggerCount = 0;  // alerts of this symbol today, this one included
};

using SharedAlert = std::shared_ptr<const KeloSymbolAlertCenterDataItem>;
