/*
 * Holds the search text and its mode, and passes both to the sink. SetFilter, the timer, the text
 * field and the mode buttons all end in Report, which stops the timer and calls OnFilterChange.
 * The mode has no field of its own: PressMode checks one of the two buttons, and GetMode reads it
 * back from there.
 */
#include "panes/monitor/alerts/RTMonitorFilterWnd.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_BY_SYMBOL_TIP = 64127;      // 依股號/股名過濾
constexpr UINT IDS_BY_ALERT_NAME_TIP = 64128;  // 依警示名稱過濾
constexpr UINT IDS_SYMBOL = 64135;             // 商品
constexpr UINT IDS_ALERT = 64136;              // 警示
constexpr UINT IDB_CLEAR = 26082;

constexpr int LONGEST_TEXT = 50;
constexpr UINT REPORT_DELAY_MS = 700;
constexpr int TEXT_WIDTH = 108;
constexpr int CLEAR_WIDTH = 16;
constexpr int BUTTON_PADDING = 8;

// Measures the label in the button's current font, so a new font or label calls for another
// LayOut.
int ButtonWidth(const CVELTwoStateTextBtn& button)
{
    return button.GetFont()->GetTextExtent(button.GetWindowText()).cx + BUTTON_PADDING;
}

}  // namespace

const MessageMap CRTMonitorFilterWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CRTMonitorFilterWnd::OnCreate},
        {WM_PAINT, &CRTMonitorFilterWnd::OnPaint},
        {WM_SIZE, &CRTMonitorFilterWnd::LayOut},
        {WM_TIMER, &CRTMonitorFilterWnd::OnTimer},
        {WM_COLOR_SET_CHANGED, &CRTMonitorFilterWnd::OnColorSetChanged},
        {ControlEvent{EN_CHANGE, ID_TEXT}, &CRTMonitorFilterWnd::OnTextChanged},
        {Command{ID_SYMBOL, ID_ALERT}, &CRTMonitorFilterWnd::OnMode},
        {Command{ID_CLEAR}, &CRTMonitorFilterWnd::OnClear},
    }};

BOOL CRTMonitorFilterWnd::Create(CWnd* parent, UINT id)
{
    return CWnd::Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, parent, id);
}

void CRTMonitorFilterWnd::SetButtonFont(const CFont& font)
{
    for (CWnd* child : std::initializer_list<CWnd*>{&m_symbolButton, &m_alertButton, &m_text})
        child->SetFont(&font);
    LayOut();
}

// Adds up the widths that LayOut hands out; change both together.
int CRTMonitorFilterWnd::GetMinWidth() const
{
    return ButtonWidth(m_symbolButton) + ButtonWidth(m_alertButton) + TEXT_WIDTH + CLEAR_WIDTH;
}

void CRTMonitorFilterWnd::SetFilter(Mode mode, cstr text)
{
    // The mode comes first because setting the text can raise EN_CHANGE, and a report sent from
    // there must already carry the new mode.
    PressMode(mode);
    m_text.SetWindowText(text);
    // Also stops the timer that OnTextChanged may just have started, so the same search is not
    // reported again after the pause.
    Report();
}

int CRTMonitorFilterWnd::OnCreate(CREATESTRUCT* cs)
{
    const auto makeButton = [this](CVELTwoStateTextBtn& button, UINT textId, UINT id) {
        button.SetNoFocus();
        return button.Create(LoadString(textId), WS_CHILD | WS_VISIBLE | BS_PUSHBUTTON, {}, this, id);
    };
    // Each child is created only if the ones before it succeeded; -1 makes the creation of the
    // whole window fail.
    if (CWnd::OnCreate(cs) == -1 || !makeButton(m_symbolButton, IDS_SYMBOL, ID_SYMBOL)
        || !makeButton(m_alertButton, IDS_ALERT, ID_ALERT)
        || !m_text.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | ES_AUTOHSCROLL, {}, this, ID_TEXT)
        || !m_clearButton.Create("", WS_CHILD | WS_VISIBLE, {}, this, ID_CLEAR) || !m_tips.Create(this))
        return -1;
    m_text.SetLimitText(LONGEST_TEXT);
    m_clearButton.SetNoFocus();
    m_clearButton.InitBitmap(IDB_CLEAR, CLEAR_WIDTH);
    m_tips.AddWindowTool(&m_symbolButton, LoadString(IDS_BY_SYMBOL_TIP));
    m_tips.AddWindowTool(&m_alertButton, LoadString(IDS_BY_ALERT_NAME_TIP));
    PressMode(Mode::BySymbol);
    OnColorSetChanged();
    return 0;
}

void CRTMonitorFilterWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
}

void CRTMonitorFilterWnd::LayOut()
{
    // The parts are taken from the right edge inwards, so the order of the calls is the order on
    // screen from right to left. In a window 300 wide, the clear button gets 284 to 300 and the
    // text 176 to 284. If room runs short, the symbol button loses its space first.
    CRect room = GetClientRect().Deflated(0, 2);
    m_clearButton.MoveWindow(TakeRight(room, CLEAR_WIDTH));
    m_text.MoveWindow(TakeRight(room, TEXT_WIDTH));
    m_alertButton.MoveWindow(TakeRight(room, ButtonWidth(m_alertButton)));
    m_symbolButton.MoveWindow(TakeRight(room, ButtonWidth(m_symbolButton)));
}

void CRTMonitorFilterWnd::OnTimer(UINT_PTR /*id*/)
{
    Report();
}

void CRTMonitorFilterWnd::OnTextChanged()
{
    m_clearButton.SetChecked(m_text.GetWindowTextLength() > 0);
    // An emptied field is reported at once. Otherwise SetTimer with the same ID restarts the
    // pause: keystrokes at 0, 300 and 500 ms give one report at about 1200 ms.
    if (m_text.GetWindowTextLength() == 0)
        Report();
    else
        SetTimer(REPORT_TIMER, REPORT_DELAY_MS);
}

void CRTMonitorFilterWnd::OnMode(UINT id)
{
    PressMode(id == ID_ALERT ? Mode::ByAlertName : Mode::BySymbol);
    // Without text the sink is not told of the new mode; it gets it with the next report.
    if (m_text.GetWindowTextLength() > 0)
        Report();
}

void CRTMonitorFilterWnd::OnColorSetChanged()
{
    ApplySwitchColors(m_symbolButton);
    ApplySwitchColors(m_alertButton);
    Invalidate();
}

void CRTMonitorFilterWnd::PressMode(Mode mode)
{
    m_symbolButton.SetChecked(mode == Mode::BySymbol);
    m_alertButton.SetChecked(mode == Mode::ByAlertName);
}

void CRTMonitorFilterWnd::Report()
{
    // A window timer repeats until it is killed; without this, OnTimer would report the same
    // search every 700 ms.
    KillTimer(REPORT_TIMER);
    m_sink.OnFilterChange(GetMode(), m_text.GetWindowText());
}

void ApplySwitchColors(CVELTwoStateTextBtn& button)
{
    const CColorSet& colors = *GetFrameColorSet(&button);
    const COLORREF border = colors.GetColor(Color::AlertSortTypeBtnEnableFace);
    // One colour is the face and border of the first state and the border of the second, so the
    // outline stays the same when the button switches.
    button.SetStateColors({border, colors.GetColor(Color::AlertSortTypeBtnEnableText), border},
                          {colors.GetColor(Color::AlertSortTypeBtnDisableFace),
                           colors.GetColor(Color::AlertSortTypeBtnDisableText), border});
}
