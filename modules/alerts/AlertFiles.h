// Files of alerts in the user's own folder: AlertList.xml, and AlertHistYYYYMMDD.jsonl for each day.
#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "modules/alerts/AlertItem.h"
#include "platform/core/Files.h"

// Returns the user's alerts. If the file is damaged, renames it, reports this to the user and saves the alerts that are
// still readable.
std::vector<AlertDefinition> LoadAlertList(const Path& folder);
void SaveAlertList(const Path& folder, const std::vector<AlertDefinition>& alerts);  // reports a failure to the user

void AppendToAlertHistory(const Path& folder, int day, const KeloSymbolAlertCenterDataItem& alert);
// Returns the alerts that were triggered on that day, the oldest first. Leaves out unreadable lines and alerts set by
// other users.
std::vector<KeloSymbolAlertCenterDataItem> LoadAlertHistory(const Path& folder, int day, cstr user);
std::vector<int> ListAlertHistoryDays(const Path& folder);  // days with a file of alerts, newest first
