#pragma once

#include "modules/alerts/AlertItem.h"
#include "ui/grid/QuoteCell.h"

// MakeAlertCell returns the cell for one field of a triggered alert. Quote fields have the values of the time of the
// alert. `tab` is only for MonitorField::TriggerCount: the direction of the alerts that are counted.
QuoteCell MakeAlertCell(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab,
                        const CColorSet& colors, const QuoteCellOptions& options);

enum class AlertSortOrder { Descending, Ascending };

// Sorts alerts by a field. Those without a value come last, in both orders.
void SortAlerts(std::vector<SharedAlert>& alerts, int field, AlertDirection tab, AlertSortOrder order);
