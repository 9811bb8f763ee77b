// Converts triggered alerts from the two forms in which the quote service sends them, and from and to a line of the
// history file.
#pragma once

#include "modules/alerts/AlertItem.h"

#include <variant>

// ReadAlertRecord and ReadAlertLine return nullopt for text that is unreadable, another kind of message, or an alert
// without a symbol.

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

// CreatePushMsgData reads a message that the quote service has pushed to the user, and returns monostate if its class
// is unknown. A message consists of three digits for its class, the length of its header in 32 bits, the header, and
// XML.
using PushMsgData = std::variant<std::monostate, KeloSymbolAlertCenterDataItem, AlertsRefresh, CloudUserData>;
PushMsgData CreatePushMsgData(std::string_view message);
