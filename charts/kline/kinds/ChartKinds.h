#pragma once

#include "charts/kline/window/TABaseWnd.h"

// Makes the chart object for a MainChart value. The caller creates its window.
std::unique_ptr<CTABaseWnd> MakeChartWnd(int mainChart, IKChartHost& host);
bool ShareChartWnd(int mainChart, int other);
