/*
 * Shows a period as text at the right edge with a clock button before it, and opens a popup menu
 * from that button. The period is held as the window's text: SetRange writes it and OnPaint reads
 * it back. OnPaint also places the button, and OnLButtonDown tests clicks against the place found
 * at the last painting.
 */
#include "panes/effect/PFTimeWnd.h"

#include "app/MainFrameInterface.h"
#include "platform/core/Calendar.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PERIOD = 60037;  // 時間區間
constexpr UINT IDM_PERIODS = 60025;
constexpr UINT IDB_CHART_BUTTONS = 57;
constexpr int CLOCK_IMAGE = 10;
constexpr int BUTTON_SIZE = 16;
constexpr int GAP = 4;

}  // namespace

const MessageMap CPFTimeWnd::s_messages{&CWnd::s_messages,
                                        {
                                            {WM_PAINT, &CPFTimeWnd::OnPaint},
                                            {WM_LBUTTONDOWN, &CPFTimeWnd::OnLButtonDown},
                                        }};

void CPFTimeWnd::SetRange(DateRange period)
{
    const auto format = [](int date) { return CTime(date, 0).Format("%Y/%m/%d"); };
    SetWindowText(format(period.start) + " - " + format(period.end));
    Invalidate();
}

void CPFTimeWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const CString text = LoadString(IDS_PERIOD) + "  " + GetWindowText();
    CRect rest = GetClientRect();
    dc.FillSolidRect(rest, colors.GetColor(Color::BG));
    rest.right -= GAP;
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::PFText));
    dc.DrawText(text, rest, DT_RIGHT | DT_VCENTER | DT_SINGLELINE);

    const CSize size(BUTTON_SIZE, BUTTON_SIZE);
    // The button stands left of the text, so its place depends on the text's measured width. With
    // the right edge at 396 and a text of 150 pixels, it starts at 396 - 150 - 4 - 16 = 226.
    m_button = {CPoint(rest.right - dc.GetTextExtent(text).cx - GAP - BUTTON_SIZE, rest.Centered(size).top), size};
    // The images are loaded at the first painting and then kept.
    if (m_images.GetImageCount() == 0)
        m_images.Create(IDB_CHART_BUTTONS, BUTTON_SIZE, 0, CLR_NONE);
    m_images.DrawTinted(&dc, CLOCK_IMAGE, m_button.TopLeft(), colors.GetColor(Color::PFText));
}

void CPFTimeWnd::OnLButtonDown(UINT, CPoint point)
{
    if (!m_button.PtInRect(point))
        return;
    // ClientToScreen changes its argument, so it gets a copy: m_button must stay in client
    // coordinates for the next click.
    CRect button = m_button;
    ClientToScreen(&button);
    IMainFrame* mainFrame = GetMainFrame(this);
    // The menu's bottom edge lies on the button's top edge, so it opens upwards. Its command goes
    // to the frame window, or to the parent when there is no frame.
    CMenu::LoadPopup(IDM_PERIODS)
        .TrackPopupMenu(TPM_BOTTOMALIGN, button.left, button.top,
                        mainFrame ? &mainFrame->GetFrameWindow() : GetParent());
}
