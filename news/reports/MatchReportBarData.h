#pragma once

#include "news/bar/BarLook.h"
#include "news/reports/ReportChoice.h"

class CWnd;

// The settings of a main frame's match-report bar. The accounts are stored in a separate file.
struct CMatchReportBarData {
    void Load(const CRegConfig& reg, cstr section, const Path& accountsFile);
    void Save(const CRegConfig& reg, cstr section, const Path& accountsFile) const;

    BarLook look;
    ReportChoice choice;
};

// Lets the user edit the settings in a dialog. Returns nullopt if he cancels.
std::optional<CMatchReportBarData> EditMatchReportBarSettings(CWnd* owner, const CMatchReportBarData& settings);
