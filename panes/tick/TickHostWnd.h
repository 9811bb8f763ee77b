#pragma once

#include "panes/tick/TickChildWnd.h"

// Holds one tick view where there is no tick pane, or where the view needs another record or other settings than its
// pane has. It follows the market by itself.
//
//     m_chart.Create(this, ID_CHART, MakeTickView(TickKind::Chart), TickKind::Chart);
//     m_chart.ChangeSettings([](CTickModeData& settings) { settings.m_volume = VolumeDisplay::None; });
//     m_chart.ShowSymbol("TSE.TW");
class CTickHostWnd : public CWnd, public ITickHost {
public:
    CTickHostWnd();
    ~CTickHostWnd() override;

    BOOL Create(CWnd* parent, UINT id, std::unique_ptr<CTickChildWnd> view, int kind);  // creates a hidden window
    CTickChildWnd& GetView() const { return *m_view; }

    void ShowSymbol(cstr id);  // empty: no symbol, and no subscription
    void ChangeSettings(const std::function<void(CTickModeData&)>& change);
    void OnColorSetChanged() { m_view->OnColorSetChanged(); }

    // Overrides of ITickHost
    CStockKey* GetStockKey() const override { return m_symbol.get(); }
    CTickModeData& GetTickSettings() const override { return *m_settings; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize() { m_view->MoveWindow(GetClientRect()); }
    void OnDestroy();
    void OnQuoteEvent(int event, const NyDNotify* notice);

    CString m_symbolID;
    std::unique_ptr<CStockKey> m_symbol;
    std::unique_ptr<CTickModeData> m_settings;
    std::unique_ptr<CTickChildWnd> m_view;  // declared last: it reads the other members
};
