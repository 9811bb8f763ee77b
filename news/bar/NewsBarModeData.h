#pragma once

#include "news/bar/BarLook.h"
#include "news/filter/NewsFilter.h"

class CWnd;

// The settings of a main frame's news bar.
struct CNewsBarModeData {
    void LoadFromRegistry(const CRegConfig& reg, cstr section);
    void SaveToRegistry(const CRegConfig& reg, cstr section) const;

    BarLook look;
    NewsFilter filter;
};

// Lets the user edit the settings in a dialog. Returns nullopt if he cancels.
std::optional<CNewsBarModeData> EditNewsBarSettings(CWnd* owner, const CNewsBarModeData& settings);
