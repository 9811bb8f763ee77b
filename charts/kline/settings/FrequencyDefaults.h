// The parameters that suit a frequency: 20 bars are a month of days, but only minutes of a minute chart.
#pragma once

#include "charts/kline/settings/ChartRecords.h"

void SetDefaultMAPeriods(int frequency, CKChartMainSetting& setting);

// The default parameters of any indicator, whether or not they depend on the frequency.
TADefaultParams GetDefaultIndicatorParams(int frequency, int id);
