#pragma once

#include "platform/controls/SliderCtrl.h"
#include "platform/controls/TabCtrl.h"
#include "trade/strategy/analysis/AnalysisGraphic.h"
#include "trade/strategy/analysis/NumericalAnalysisListCtrl.h"
#include "trade/strategy/analysis/StrategySummary.h"

// Works out a combination and shows it as a graphic or a list; the figures go to the summary beside it.
class CStrategyAnalysis : public CXTResizeDialog {
public:
    explicit CStrategyAnalysis(CStrategySummary& summary)
        : m_summary(summary)
    {
    }

    bool Create(CWnd& parent);

    const CAnaList& GetModel() const { return m_model; }

    // Takes other legs, or other terms of them. They are held until the first expires.
    void SetOrders(std::vector<COrder> legs);
    // Changes the prices of the legs for the next calculation, which comes at once when only a price was missing.
    void UpdateLegPrices(std::vector<COrder> legs);
    void Recalculate();

protected:
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLineChosen();
    void OnValueKindChosen();
    void OnTabChosen();
    void OnDaysTyped();
    void OnDaysSlid();

    bool ShowsGraphic() const { return m_tabs.GetCurSel() == 0; }
    void FillLineList();
    void ShowDays();
    void ShowResult();

    CStrategySummary& m_summary;
    CAnaList m_model;
    int m_days = 0, m_mostDays = 0;

    CTabCtrl m_tabs;
    CSliderCtrl m_slider;
    CAnalysisGraphic m_graphic{m_model};
    CNumericalAnalysisListCtrl m_numbers{m_model};
};
