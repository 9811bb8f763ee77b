/*
 * Extends the small K chart with a volume area and a frequency menu. The button opens the menu,
 * and the chosen command comes back to OnFrequency(), which stores the frequency in the pane's
 * settings and restarts the chart. The chart then gets it through GetFrequency(), so those
 * settings are the one place where the choice is kept.
 */
#include "panekit/framework/PageView.h"
#include "panes/tick/TickKinds.h"
#include "panes/tick/board/TickButton.h"
#include "panes/tick/integrated/PaneKWnd.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT ID_FREQUENCY_BUTTON = 8998;
constexpr UINT IDB_FREQUENCY = 9564;
constexpr UINT IDM_KCHART = 8580;  // the first submenu has the frequencies
constexpr int BUTTON_SIZE = 16;
constexpr int BUTTON_EDGE = 4;  // the distance from the upper left corner

// A small K-line chart with volumes, inspector, and a button for the frequency.
class CTickKWnd : public CPaneKWnd {
public:
    CTickKWnd()
    {
        constexpr double VOLUME_SHARE = 0.25;
        for (const auto& frequency : CFrequencyUtility::ALL) {
            KChartLayout& layout = m_settings.GetLayout(frequency.code);
            // The base constructor has already emptied the sub charts of each frequency, so this
            // is the only one in use.
            CKChartSubSetting& volumes = layout.subs[0];
            volumes.SubChart = true;
            volumes.SetIndicatorID(IndicatorId::Volume);
            m_settings.ApplyFreqDefaults(frequency.code, volumes);
            // Set after the frequency's defaults, so that this share stands. Volumes take a
            // quarter of the height and prices the other three quarters.
            volumes.YRatio = VOLUME_SHARE;
            layout.main.YRatio = 1 - VOLUME_SHARE;
        }
    }

    PaneKind GetPaneKind() const override { return PaneKind::Ticks; }

protected:
    int GetFrequency() const override { return GetModeData().m_freqType; }
    int GetTitleInset() const override { return BUTTON_SIZE; }

    // Keys go to the chart, which moves its inspector.
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override
    {
        if (message != WM_KEYDOWN)
            return CPaneKWnd::OnWndMsg(message, wParam, lParam, result);
        *result = GetChartWnd().SendMessage(message, wParam, lParam);
        return TRUE;
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* cs)
    {
        if (CPaneKWnd::OnCreate(cs) == -1)
            return -1;
        m_button.Create(&GetChartWnd(), ID_FREQUENCY_BUTTON, IDB_FREQUENCY, BUTTON_SIZE);
        // The button lies on the chart as its child, but its command has to reach the message map
        // of this view.
        m_button.SetOwner(this);
        m_button.MoveWindow(CRect(CPoint(BUTTON_EDGE, BUTTON_EDGE), CSize(BUTTON_SIZE, BUTTON_SIZE)));
        m_button.ShowWindow(SW_SHOWNA);
        return 0;
    }

    void OnFrequencyButton()
    {
        // Names the base class, because the override in CPaneKWnd is private.
        const CStockKey* symbol = CTickChildWnd::GetStockKey();
        if (!symbol)
            return;
        CMenu menu = *CMenu::LoadPopup(IDM_KCHART).GetSubMenu(0);
        // Tick frequencies are always taken out, and the adjusted ones only when the symbol has no
        // adjusted data.
        for (const auto& row : CFrequencyUtility::ALL)
            if (CFrequencyUtility::IsTick(row.code)
                || (CFrequencyUtility::IsAdjustDWM(row.code) && !symbol->IsAdjustDataAvailable()))
                menu.DeleteMenu(CFrequencyUtility::SwitchKChartPopupID(row.code));
        // Marks the frequency that the chart has now.
        menu.CheckMenuItem(CFrequencyUtility::SwitchKChartPopupID(GetChartWnd().GetChartFrequency()), MF_CHECKED);
        const CRect button = m_button.GetWindowRect();
        menu.TrackPopupMenu(TPM_NONOTIFY, button.left, button.top, this);
    }

    void OnFrequency(UINT command)
    {
        // Has to be stored before OnSymbolChanged(), which reads it back through GetFrequency().
        GetModeData().m_freqType = CFrequencyUtility::SwitchFrequencyType(command);
        GetHost().MarkPageModified(Modified::View);
        OnSymbolChanged();
    }

    CTickButton m_button;
};

const MessageMap CTickKWnd::s_messages{
    &CPaneKWnd::s_messages,
    {
        {WM_CREATE, &CTickKWnd::OnCreate},
        {Command{ID_FREQUENCY_BUTTON}, &CTickKWnd::OnFrequencyButton},
        {Command{CFrequencyUtility::ID_FIRST_FREQUENCY, CFrequencyUtility::ID_LAST_FREQUENCY}, &CTickKWnd::OnFrequency},
    }};

const TickView<CTickKWnd> view{TickKind::KChart};

}  // namespace
