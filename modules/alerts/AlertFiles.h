// Files of alerts in the user's own folder: AlertList.xml, and AlertHistYYYYMMDD.jsonl for each day.
#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "modules/alerts/AlertItem.h"
#include "platform/core/Files.h"

// A damaged file is kept aside and reported; the alerts in it that are sound are saved again.
std::vector<AlertDefinition> LoadAlertList(const Path& folder);
void SaveAlertList(const Path& folder, const std::vector<AlertDefinition>& alerts);  // a failure is reported

void AppendToAlertHistory(const Path& folder, int day, const KeloSymbolAlertCenterDataItem& alert);
// Oldest first, without the lines that cannot be read, and without what other users had set.
std::vector<KeloSymbolAlertCenterDataItem> LoadAlertHistory(const Path& folder, int day, cstr user);
std::vector<int> ListAlertHistoryDays(const Path& folder);  // newest first
