#pragma once

#include "platform/controls/SliderCtrl.h"
#include "platform/controls/TabCtrl.h"
#include "trade/strategy/analysis/AnalysisGraphic.h"
#include "trade/strategy/analysis/NumericalAnalysisListCtrl.h"
#include "trade/strategy/analysis/StrategySummary.h"

// Analyses a combination and shows the result as a graph or a table. The main figures appear in the summary beside it.
class CStrategyAnalysis : public CXTResizeDialog {
public:
    explicit CStrategyAnalysis(CStrategySummary& summary)
        : m_summary(summary)
    {
    }

    bool Create(CWnd& parent);

    const CAnaList& GetModel() const { return m_model; }

    // Replaces the legs or their terms. They are assumed to be held until the first of them expires.
    void SetOrders(std::vector<COrder> legs);
    // Updates the prices of the legs. The analysis isn't repeated, unless it has failed because a price was missing.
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
