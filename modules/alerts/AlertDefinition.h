#pragma once

#include "platform/core/String.h"

enum class AlertTest {
    PriceRises,  // the price rises to the value or above
    PriceFalls,
    ChangeAbove,  // the change from the reference price reaches the value, in percent
    ChangeBelow,
    TotalVolumeAbove,
    VolumeAbove,  // a single trade has this volume or more
    LimitUp,      // LimitUp and LimitDown need no value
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
    int triggerDate = 0;  // the last trading day on which the alert triggered
    CString user;         // login ID of the user who has set the alert

    bool operator==(const AlertDefinition&) const = default;
};
