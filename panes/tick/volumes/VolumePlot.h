#pragma once

#include "platform/core/Geometry.h"

// Where prices and volumes lie in the price-volume chart.
struct VolumePlot {
    CRect frame;
    int inset = 0;  // the way from the frame to the first and the last price
    int topPrice = 1;
    int bottomPrice = 0;
    double axisMax = 1;

    int PriceToY(int price) const;
    int VolumeToX(double volume) const;
};

double GetVolumeAxisMax(double largestVolume);  // a round number some way above the largest volume
// Into how many equal parts the axis is cut; 0: not even one label fits.
int GetVolumeLabelCount(double axisMax, int plotWidth, int labelWidth, int gap);
