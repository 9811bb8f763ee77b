#pragma once

#include "charts/kline/window/TABaseWnd.h"

// The window for a MainChart, not yet created.
std::unique_ptr<CTABaseWnd> MakeChartWnd(int mainChart, IKChartHost& host);
bool ShareChartWnd(int mainChart, int other);
