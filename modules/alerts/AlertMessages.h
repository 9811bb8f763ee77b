// A triggered alert as a text: the two forms in which the quote service delivers it, and a line of the history.
#pragma once

#include "modules/alerts/AlertItem.h"

#include <variant>

// Nothing for any other message, for one that cannot be read, and for an alert that names no symbol.

// Two digits of kind, the sensor's ID, JSON.
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertRecord(std::string_view message);

// JSON, without a line break.
std::string WriteAlertLine(const KeloSymbolAlertCenterDataItem& alert);
std::optional<KeloSymbolAlertCenterDataItem> ReadAlertLine(std::string_view line);

// Another program of the user has changed what he keeps in the cloud.
struct CloudUserData {
    CString applicationId, userId, fileType, lastUpdate;
};

struct AlertsRefresh {};  // the day's alerts are to be shown afresh

// Messages that the quote service pushes to the user: three digits of class, a header behind its 32-bit length, XML.
// Other classes give monostate.
using PushMsgData = std::variant<std::monostate, KeloSymbolAlertCenterDataItem, AlertsRefresh, CloudUserData>;
PushMsgData CreatePushMsgData(std::string_view message);
