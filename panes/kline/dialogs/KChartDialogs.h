// The dialogs of a K-line chart. All are modal and concern the current frequency of the settings.
// Each changes `settings` only when it answers true: hand in a copy, and apply that.
#pragma once

#include "platform/core/String.h"

class CKChartModeData;
class CWnd;

// AskSubChartIndicator lets the user choose the indicator of the sub-chart at `position`, with its parameters. If the
// sub-chart was hidden, it is shown afterwards.
bool AskSubChartIndicator(CWnd* owner, CKChartModeData& settings, int position);
bool AskSubChartParams(CWnd* owner, CKChartModeData& settings, int position);

enum class KChartPages {
    All,
    AllFromAverages,  // all pages, opened at the moving averages
    // MainChart, Overlays and Indicators open only some pages, without the buttons for defaults.
    MainChart,
    Overlays,    // moving averages and the other indicators of the main chart
    Indicators,  // overlays and sub-charts
};

// The settings sheet. Maximized areas are restored in the result.
bool AskKChartSettings(CWnd* owner, CKChartModeData& settings, KChartPages pages = KChartPages::All);

// Indicator sets: named frequencies and layouts that all charts share. Each call reads their file anew.
std::vector<CString> GetListedIndicatorSets();  // names of the sets in the menu, from the top
bool LoadIndicatorSet(cstr name, CKChartModeData& settings);
// AskToSaveIndicatorSet and AskForIndicatorSet return the set's name; nothing when the user cancels.
std::optional<CString> AskToSaveIndicatorSet(CWnd* owner, const CKChartModeData& settings);
std::optional<CString> AskForIndicatorSet(CWnd* owner);  // puts the chosen set into the menu, but does not load it
void ManageIndicatorSets(CWnd* owner);
