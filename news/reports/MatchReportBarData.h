#pragma once

#include "news/bar/BarLook.h"
#include "news/reports/ReportChoice.h"

class CWnd;

// The settings of a main frame's match-report bar. Its accounts lie in a file of the user's.
struct CMatchReportBarData {
    void Load(const CRegConfig& reg, cstr section, const Path& accountsFile);
    void Save(const CRegConfig& reg, cstr section, const Path& accountsFile) const;

    BarLook look;
    ReportChoice choice;
};

// Nothing: cancelled.
std::optional<CMatchReportBarData> EditMatchReportBarSettings(CWnd* owner, const CMatchReportBarData& settings);
