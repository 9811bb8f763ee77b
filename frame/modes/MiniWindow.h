#pragma once

#include "app/QuoteTaker.h"
#include "frame/modes/MiniKeloChartDlg.h"
#include "trade/minitrade/MiniTradeUDQuoteWnd.h"

struct MiniModeSettings;

// The window of the mini mode, with a watch list. A click on a row shows its chart, a click on a price the mini trade
// window. A double click, or closing the window, leads back to the main frames. The window and the chart may fade while
// the pointer is elsewhere.
class CMiniWindow : public CMiniFloatingDlg, public IQuoteTaker {
public:
    static constexpr UINT ID_NORMAL_MODE = 45706, ID_HIDDEN_MODE = 45707, ID_EXIT = 45708;
    static constexpr UINT ID_NO_FADE = 45710, ID_DEEPEST_FADE = 45719;

    explicit CMiniWindow(MiniModeSettings& settings)
        : m_settings(settings)
    {
    }
    ~CMiniWindow() override { DestroyWindow(); }

    bool Open();
    void StoreState();  // writes place and list into the settings
    void Close();       // only hides the window

    bool TakeQuote(CStockKey* symbol, int field, OrderClick click) override;

protected:
    void OnCancel() override { OnSwitchMode(ID_NORMAL_MODE); }
    void OnLookChanged() override { m_list.SetFontSize(GetFontSize()); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize() { m_list.MoveWindow(GetClientRect()); }
    void OnMove() { m_chart.ForgetPlace(); }
    void OnTimer();
    void OnSwitchMode(UINT command);
    void OnUpdateHiddenMode(CCmdUI* item);
    void OnExit();
    void OnFadeLimit(UINT command);
    void OnUpdateFadeLimit(CCmdUI* item);

    int GetFontSize() const;
    void OpenSymbolPage(cstr id);
    void Fade(int step);

    MiniModeSettings& m_settings;
    CMiniTradeUDQuoteWnd m_list{ListType::User};
    CListID m_standIn;  // the list that is shown because this user does not have the stored one
    CMiniKeloChartDlg m_chart;
    int m_fadeStep = 0;  // how transparent the window is now, in tenths
};
