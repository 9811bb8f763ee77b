#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TABaseWnd.h"
#include "modules/records/StockKey.h"
#include "platform/controls/Button.h"

// The bars and volume of the exchange's index, to look at: only the frequency can be chosen, and nothing is stored.
class CStrategyKChart : public CWnd, private IKChartHost {
public:
    CStrategyKChart();
    ~CStrategyKChart() override;

    bool Create(CWnd& parent);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Implements IKChartHost
    CKChartModeData& GetKChartModeData() const override { return m_settings; }
    CStockKey* GetStockKey() const override { return m_symbol.IsKnown() ? &m_symbol : nullptr; }
    CInspectWnd* GetInspectWnd() override { return nullptr; }
    void UpdateScrollBar(int, int, int) override {}
    void UpdateVertScrollBar(int, int, int) override {}
    void EditFocusedIndicators() override {}

    // Messages
    void OnSize();
    void OnDestroy();
    LRESULT OnQuoteEvent(WPARAM event, LPARAM notice);
    void OnFrequencyButton();
    void OnFrequency(UINT command);

    mutable CKChartModeData m_settings;
    mutable CStockKey m_symbol;
    const std::unique_ptr<CTABaseWnd> m_chart;
    CButton m_frequencyButton;
};
