#pragma once

#include "modules/alerts/AlertItem.h"
#include "ui/grid/QuoteCell.h"

// A field of a triggered alert: a quote field with its value at that moment, or a MonitorField. The trigger count is
// that of `tab`.
QuoteCell MakeAlertCell(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab,
                        const CColorSet& colors, const QuoteCellOptions& options);

enum class AlertSortOrder { Descending, Ascending };

// Rows without a value come last, in both orders.
void SortAlerts(std::vector<SharedAlert>& alerts, int field, AlertDirection tab, AlertSortOrder order);
