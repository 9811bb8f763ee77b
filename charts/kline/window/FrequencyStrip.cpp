/*
 * Shows a row of frequency buttons, marks the chosen and the hovered one, and turns a click into a
 * command for the owner. A click doesn't change the marked frequency by itself; that happens when
 * SetFrequency is called. Painting, tooltips and clicks all rely on GetButtonRect, so a button
 * that doesn't fit is neither drawn nor hit.
 */
#include "charts/kline/window/FrequencyStrip.h"

#include "modules/utility/Frequency.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/WindowPicture.h"
#include "ui/style/ColorSet.h"

const MessageMap CFrequencyStrip::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_PAINT, &CFrequencyStrip::OnPaint},
                                                 {WM_MOUSEMOVE, &CFrequencyStrip::OnMouseMove},
                                                 {WM_MOUSELEAVE, &CFrequencyStrip::OnMouseLeave},
                                                 {WM_LBUTTONDOWN, &CFrequencyStrip::OnLButtonDown},
                                             }};

namespace {

constexpr UINT IDB_FREQUENCIES = 77;
constexpr int IMAGE_SIZE = 18;
constexpr int BUTTON_WIDTH = 28;

// In the order of the buttons' images.
constexpr int frequencies[] = {FREQ_1_MIN, FREQ_5_MIN, FREQ_60_MIN,  FREQ_DAY,
                               FREQ_WEEK,  FREQ_MONTH, FREQ_QUARTER, FREQ_YEAR};

}  // namespace

BOOL CFrequencyStrip::Create(CWnd* parent, CWnd* owner)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, parent, 0))
        return FALSE;
    SetOwner(owner);
    m_images.Create(IDB_FREQUENCIES, IMAGE_SIZE, 0, CLR_NONE);
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    return TRUE;
}

void CFrequencyStrip::SetFrequency(int frequency)
{
    m_frequency = frequency;
    Invalidate();
}

void CFrequencyStrip::OnPaint()
{
    constexpr int CHOSEN_PERCENT = 30, HOT_PERCENT = 20;

    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(GetParent());
    const COLORREF ground = colors.GetColor(Color::BG), accent = colors.GetColor(Color::KChartFocus);
    dc.FillSolidRect(GetClientRect(), ground);
    // On paper the strip leaves only its background.
    if (IsOnPaper(dc))
        return;
    // Stops at the first button that doesn't fit, since the later ones lie further right.
    for (int button = 0; button < std::ssize(frequencies) && !GetButtonRect(button).IsRectEmpty(); ++button) {
        const CRect rect = GetButtonRect(button);
        COLORREF ink = colors.GetColor(Color::ChartTimeLabel);
        // The chosen button keeps its look while the mouse is over it, because this case is tested
        // first.
        if (frequencies[button] == m_frequency) {
            ink = accent;
            dc.FillSolidRect(rect, MixColors(ground, accent, CHOSEN_PERCENT));
            dc.FrameSolidRect(rect, accent);
        } else if (button == m_hotButton) {
            ink = colors.GetColor(Color::Text);
            dc.FillSolidRect(rect, MixColors(ground, ink, HOT_PERCENT));
        }
        m_images.DrawTinted(&dc, button, rect.Centered(m_images.GetImageSize()).TopLeft(), ink);
    }
}

// The button's index serves as the tool's id. Off the buttons, the result is NO_BUTTON and info
// stays untouched.
INT_PTR CFrequencyStrip::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int button = HitTest(point);
    if (button != NO_BUTTON)
        *info = {m_hWnd, static_cast<UINT_PTR>(button), GetButtonRect(button),
                 CFrequencyUtility::GetKChartString(frequencies[button])};
    return button;
}

void CFrequencyStrip::OnMouseMove(UINT, CPoint point)
{
    // Windows sends WM_MOUSELEAVE once per request, so the request is renewed with each move.
    // Without it the last hot button would stay marked.
    TrackMouseEvent();
    SetHotButton(HitTest(point));
}

void CFrequencyStrip::OnLButtonDown(UINT, CPoint point)
{
    const int button = HitTest(point);
    if (button == NO_BUTTON)
        return;
    GetOwner()->SetFocus();
    GetOwner()->SendMessage(WM_COMMAND, CFrequencyUtility::SwitchKChartPopupID(frequencies[button]));
}

CRect CFrequencyStrip::GetButtonRect(int button) const
{
    // In a strip 100 pixels wide, three buttons end at 28, 56 and 84. The fourth would end at 112
    // and gets an empty rectangle.
    const CRect rect(CPoint(button * BUTTON_WIDTH, 0), CSize(BUTTON_WIDTH, GetClientRect().Height()));
    return rect.right <= GetClientRect().right ? rect : CRect();
}

int CFrequencyStrip::HitTest(CPoint point) const
{
    const int button = point.x / BUTTON_WIDTH;
    // The index is checked against the table first: x 230 gives 8, one past the last button.
    return button < std::ssize(frequencies) && GetButtonRect(button).PtInRect(point) ? button : NO_BUTTON;
}

void CFrequencyStrip::SetHotButton(int button)
{
    // Repaints only when the hot button changes, not on each mouse move.
    if (std::exchange(m_hotButton, button) != button)
        Invalidate();
}
