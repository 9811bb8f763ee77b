#pragma once

#include <span>

// The companies and sectors of the embedded market. Names are real; the figures are only typical.

struct Sector {
    const char* indexCode;
    const char* name;
    double indexLevel;
};

struct Company {
    const char* code;
    const char* name;
    int sector;  // index into Sectors()
    double price;
    int dailyLots;
    int millionShares;
    double dailyMovePercent;  // the company's own daily move, without those of the market and its sector
    bool isOverTheCounter = false;
};

std::span<const Sector> Sectors();
std::span<const Company> Companies();
