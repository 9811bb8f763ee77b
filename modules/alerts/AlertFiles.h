// What the alerts keep in the user's data folder: AlertList.xml, and AlertHistYYYYMMDD.jsonl for each day.
#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "modules/alerts/AlertItem.h"
#include "platform/core/Files.h"

// A damaged file is kept aside and reported; the alerts in it that are sound are saved again.
std::vector<AlertDefinition> LoadAlertList(const Path& folder);
void SaveAlertList(const Path& folder, const std::vector<AlertDefinition>& alerts);  // a failure is reported

// The same in the file's bytes, where users share a list: what one of them may carry elsewhere, and bring back. A list
// that cannot be read has none.
std::string AlertsOf(cstr user, std::string_view list);
// The new alerts, whoever made them, become the user's; those of others stay in the list. Nothing: there are none.
std::optional<std::string> MergeAlerts(cstr user, std::string_view newOnes, std::string_view present);

void AppendToAlertHistory(const Path& folder, int day, const KeloSymbolAlertCenterDataItem& alert);
// Oldest first, without the lines that cannot be read, and without what other users had set.
std::vector<KeloSymbolAlertCenterDataItem> LoadAlertHistory(const Path& folder, int day, cstr user);
std::vector<int> ListAlertHistoryDays(const Path& folder);  // newest first
