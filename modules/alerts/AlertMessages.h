// A triggered alert as a text: the two forms in which the quote service delivers it, and a line of the history.
#pragma once

#include "modules/alerts/AlertItem.h"

// Nothing for any other message, for one that cannot be read, and for an alert that names no symbol.

// Two digits of kind, the sensor's ID, JSON.
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertRecord(std::string_view message);

// Three digits of class, a header behind its 32-bit length, XML.
std::optional<KeloSymbolAlertCenterDataItem> ReadPushedAlert(std::string_view message);

// JSON, without a line break.
std::string WriteAlertLine(const KeloSymbolAlertCenterDataItem& alert);
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertLine(std::string_view line);

// The push message that asks for the day's alerts to be shown afresh.
bool IsMarketRefreshNotice(std::string_view message);
