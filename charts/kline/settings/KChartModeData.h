#pragma once

#include "charts/kline/settings/ChartRecords.h"
#include "modules/utility/Frequency.h"
#include "panekit/framework/ModeData.h"

// The main chart and the sub-charts of one frequency.
struct KChartLayout {
    static constexpr int INDICATOR_POSITIONS = 5;
    static constexpr int NEWS_POSITION = 5;

    std::vector<int> GetShownPositions() const;  // positions of the shown indicators, from the top

    bool operator==(const KChartLayout&) const = default;

    CKChartMainSetting main;
    std::array<CKChartSubSetting, NEWS_POSITION + 1> subs;
};

// The settings of a K-line pane. Every frequency has its own layout; an invalid frequency code has that of days.
class CKChartModeData : public CModeDataOf<CKChartModeData, PaneMode::KChart, CSymbolModeData> {
public:
    static constexpr int DEFAULT_STATUS_IDX = 3;
    static constexpr int DEFAULT_INSPECTOR_WIDTH = 165;
    static constexpr int MAIN_CHART = -1;  // stands for the main chart where a sub-chart's position is expected

    CKChartModeData();

    // Layouts
    KChartLayout& GetLayout(int frequency);
    const KChartLayout& GetLayout(int frequency) const;
    CKChartMainSetting& GetMainSetting(int frequency) { return GetLayout(frequency).main; }
    const CKChartMainSetting& GetMainSetting(int frequency) const { return GetLayout(frequency).main; }
    CKChartSubSetting& GetSubSetting(int frequency, int position) { return GetLayout(frequency).subs.at(position); }
    // a MainChart; candles when neither a main chart nor a sub-chart is chosen
    int GetMainChartType(int frequency) const;
    bool IsMainChartShown(int frequency) const { return GetMainChartType(frequency) != MainChart::None; }

    // For settings that all frequencies share: SetInAllMainSettings(&CKChartMainSetting::TLB, 4)
    template <class T>
    void SetInAllMainSettings(T CKChartMainSetting::*member, const std::type_identity_t<T>& value)
    {
        for (KChartLayout& layout : m_layouts)
            layout.main.*member = value;
    }
    void SetMainChartTypeAll(int type) { SetInAllMainSettings(&CKChartMainSetting::Type, type); }
    int GetCoord() const { return GetMainSetting(m_freq).Coord; }
    void SetCoordAll(int scale) { SetInAllMainSettings(&CKChartMainSetting::Coord, scale); }
    CString GetCompareSymbol() const;
    bool* GetComparedSymbolPin() override { return &m_userDualSymbol; }
    void SetCompareSymbol(cstr id) { SetInAllMainSettings(&CKChartMainSetting::CompareSymbol, id); }
    void InitCompareSymbol();  // takes the symbol's benchmark when there is no symbol to compare

    // True if one area is maximized, and so takes the room of all areas.
    bool HasMaximizedArea(int frequency) const;
    void MaximizeArea(int frequency, int position);
    void RestoreAreas(int frequency);

    // Parameters of indicators
    void ApplyFreqDefaults(int frequency, CKChartSubSetting& sub) const;  // remembered parameters, else the defaults
    void RememberFreqParams(int frequency);

    // The width of a bar. The StepBarWidth functions return false when there is no further step.
    int GetBarWidth() const;  // pixels
    bool StepBarWidthDown() { return StepBarWidth(-1); }
    bool StepBarWidthUp() { return StepBarWidth(+1); }
    void ResetStatusIdx() { m_statusIdx = DEFAULT_STATUS_IDX; }
    int GetNullSize(int frequency) const { return frequency == FREQ_TICK ? m_tickNullSize : m_nullSize; }
    bool IsShowDR() const { return m_showDR && CFrequencyUtility::IsDayOrLonger(m_freq); }
    bool IsShowTickSignal() const;

    // LoadStyle and SaveStyle read and write an indicator set: a frequency and the layouts, under a name. LoadStyle
    // fails without the attribute "Freq" or "BCheck".
    bool LoadStyle(IAttrSet& set, int version, CString& styleKey, bool& isChecked);
    void SaveStyle(IAttrSet& set, cstr styleKey, bool isChecked) const;

    void Validate() override;
    void SetDefault() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;
    void SetInitSymbolParam(cstr head) override;
    // `tail` is "M_type_scale,S0_id_p0_p1_p2_p3_text,...,N", and sets up the chart of days
    void SetInitModeParam(cstr tail) override;
    int GetFreqType() const override { return m_freq; }
    void ResetUnpinned() override;

    int m_freq = FREQ_DAY;
    int m_statusIdx = DEFAULT_STATUS_IDX;  // number that stands for a bar width
    int m_nullSize = 3;                    // empty places after the last bar
    int m_tickNullSize = 3;
    int m_lineWidth = 1;
    bool m_showTitle = true;
    bool m_showSymbolID = true;
    bool m_showGrid = true;
    bool m_showHighLowPrice = false;
    bool m_showDR = false;  // shows marks on ex-rights and ex-dividend days
    bool m_showTickSignal = false;
    bool m_symbolRotate = false;
    int m_symbolCycleTime = 5;  // with m_symbolRotate, the next symbol is shown after this many seconds
    bool m_fixedShowInspectWnd = false;
    int m_inspWndWidth = DEFAULT_INSPECTOR_WIDTH;
    bool m_userDualSymbol = false;  // true: the compared symbol is pinned
    // allowed pages of the settings dialog: general, main chart, overlays, sub-charts
    std::vector<int> m_showPan{1, 1, 1, 1};
    static const SettingsTable<CKChartModeData> s_settings;

    // Not saved
    int m_focusIndex = 0;  // the area that has the focus: 0 is the main chart, n the n-th sub-chart shown
    bool m_showYCoord = true;
    bool m_showMABackMark = true;
    bool m_showAllTAIndexTitle = true;
    bool m_showMATitle = true;
    CTAParamMemory m_paramMemory;

private:
    bool StepBarWidth(int step);
    void LoadChartRecords(IAttrSet& set, int version);
    void SaveChartRecords(IAttrSet& set) const;

    std::vector<KChartLayout> m_layouts;  // the layout of each frequency, at the index frequency code - 1
};
