#pragma once

#include "platform/core/String.h"

enum class AlertTest {
    PriceRises,  // the price rises to the value or above
    PriceFalls,
    ChangeAbove,  // percent
    ChangeBelow,
    TotalVolumeAbove,
    VolumeAbove,  // volume of one trade
    LimitUp,      // the limits need no value
    LimitDown,
};

enum class AlertRepeat { Once, OnceADay, Always };

// AlertDefinition: an alert that the user has set.
struct AlertDefinition {
    CString id;
    CString name;  // may be empty
    CString symbol;
    bool isEnabled = true;
    AlertTest test = AlertTest::PriceRises;
    double value = 0;
    AlertRepeat repeat = AlertRepeat::Once;
    CString sound;  // a file of the sound folder; empty: the built-in chime
    bool popsUp = true;
    int triggerDate = 0;  // the trading day on which it triggered last
    CString user;         // the login ID that it belongs to

    bool operator==(const AlertDefinition&) const = default;
};
