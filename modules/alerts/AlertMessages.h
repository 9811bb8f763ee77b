// Converts triggered alerts from the two forms in which the quote service sends them, and from and to a line of the
// history file.
#pragma once

#include "modules/alerts/AlertItem.h"

#include <variant>

// The functions return nullopt for unreadable text, for other kinds of messages, and for alerts without a symbol.

// Reads an alert from a message: two digits for the kind, then the sensor's ID, then the alert as JSON.
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertRecord(std::string_view message);

// Writes the alert as JSON without line breaks.
std::string WriteAlertLine(const KeloSymbolAlertCenterDataItem& alert);
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertLine(std::string_view line);

// Tells that another program has changed the data that the user keeps in the cloud.
struct CloudUserData {
    CString applicationId, userId, fileType, lastUpdate;
};

struct AlertsRefresh {};  // tells the client to show the day's alerts anew

// What the quote service pushes to the user: three digits for the class, a 32-bit header length, the header, and XML.
// Unknown classes give monostate.
using PushMsgData = std::variant<std::monostate, KeloSymbolAlertCenterDataItem, AlertsRefresh, CloudUserData>;
PushMsgData CreatePushMsgData(std::string_view message);
