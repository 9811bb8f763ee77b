#pragma once

#include "modules/alerts/AlertItem.h"
#include "ui/grid/QuoteCell.h"

// Makes the cell of a triggered alert. `field` is a MonitorField, or a quote field, whose value is that of the time of
// the alert. `tab`: the direction of the alerts that MonitorField::TriggerCount counts.
QuoteCell MakeAlertCell(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab,
                        const CColorSet& colors, const QuoteCellOptions& options);

enum class AlertSortOrder { Descending, Ascending };

// Sorts alerts by a field. Those without a value come last, in both orders.
void SortAlerts(std::vector<SharedAlert>& alerts, int field, AlertDirection tab, AlertSortOrder order);
