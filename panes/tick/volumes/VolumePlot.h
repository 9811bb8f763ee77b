#pragma once

#include "platform/core/Geometry.h"

// The places of prices and volumes in the price-volume chart.
struct VolumePlot {
    CRect frame;
    int inset = 0;  // the distance from the frame to the highest and the lowest price, in pixels
    int topPrice = 1;
    int bottomPrice = 0;
    double axisMax = 1;

    int PriceToY(int price) const;
    int VolumeToX(double volume) const;
};

double GetVolumeAxisMax(double largestVolume);  // a round number above `largestVolume`
// The number of equal parts between the labels of the volume axis; 0: not even one label fits.
int GetVolumeLabelCount(double axisMax, int plotWidth, int labelWidth, int gap);
