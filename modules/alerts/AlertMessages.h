// The two forms in which the quote service delivers a triggered alert.
#pragma once

#include "modules/alerts/AlertItem.h"

// Nothing for any other message, for one that cannot be read, and for an alert that names no symbol.

// Two digits of kind, the sensor's ID, JSON.
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertRecord(std::string_view message);

// Three digits of class, a header behind its 32-bit length, XML.
std::optional<KeloSymbolAlertCenterDataItem> ReadPushedAlert(std::string_view message);
