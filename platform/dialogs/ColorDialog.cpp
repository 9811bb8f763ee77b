/*
 * Keeps one colour in two forms, the number that GetColor returns and a shade of hue, saturation
 * and brightness, and lets the mouse and three number boxes change it. A drag sets the shade and
 * derives the colour and the boxes from it; typing sets the colour and derives the shade. Painting
 * reads both and changes neither. A dragged colour is not turned back into a shade, since a grey
 * would lose its hue.
 */
#include "platform/dialogs/ColorDialog.h"

#include "platform/controls/Edit.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

#include <cmath>

namespace {

constexpr UINT IDD_CHOOSE_COLOR = 20001;

// The loops and the message map need the boxes to have consecutive ids in the order red, green,
// blue, and the spin buttons to follow firstSpin without gaps.
enum ControlId { redBox = 1121, greenBox, blueBox, shadeField = 1151, hueStrip, sample, firstSpin = 26109 };

constexpr int fullChannel = 255;
constexpr COLORREF black = RGB(0, 0, 0), white = RGB(255, 255, 255);

// Dividing by length - 1 lets the last pixel give exactly 1: with start 10 and length 101, 60
// gives 0.5 and 110 gives 1. The clamp serves drags that leave the field.
double ShareAlong(int at, int start, int length)
{
    return std::clamp(1.0 * (at - start) / (length - 1), 0.0, 1.0);
}

void DrawMarker(CDC& dc, const CRect& rect)
{
    dc.FrameSolidRect(rect, black);
    dc.FrameSolidRect(rect.Deflated(1, 1), white);
}

}  // namespace

const MessageMap CColorDialog::s_messages{&CDialog::s_messages,
                                          {
                                              {WM_PAINT, &CColorDialog::OnPaint},
                                              {WM_LBUTTONDOWN, &CColorDialog::OnLButtonDown},
                                              {WM_MOUSEMOVE, &CColorDialog::OnMouseMove},
                                              {WM_LBUTTONUP, &CColorDialog::OnLButtonUp},
                                              {ControlEvent{EN_CHANGE, redBox, blueBox}, &CColorDialog::OnNumberTyped},
                                          }};

CColorDialog::CColorDialog(COLORREF color, CWnd* parent)
    : CDialog(IDD_CHOOSE_COLOR, parent)
    , m_color(color)
    , m_shade(ShadeOf(color))
{
}

BOOL CColorDialog::OnInitDialog()
{
    for (int spin = firstSpin; spin <= firstSpin + blueBox - redBox; ++spin)
        GetDlgItemAs<CSpinButtonCtrl>(spin)->SetRange(0, fullChannel);
    return CDialog::OnInitDialog();
}

void CColorDialog::DoDataExchange(CDataExchange* exchange)
{
    // Keeps OnNumberTyped from taking the filling of a box for typing: it would read boxes of
    // which only some hold the new colour.
    const ScopedValue showing(m_showingNumbers, true);
    // These are copies. Saving only checks the boxes, as OnNumberTyped puts what is typed into
    // m_color.
    int channels[] = {GetRValue(m_color), GetGValue(m_color), GetBValue(m_color)};
    for (int id = redBox; id <= blueBox; ++id) {
        DDX_Text(exchange, id, channels[id - redBox]);
        DDV_MinMaxInt(exchange, channels[id - redBox], 0, fullChannel);
    }
}

void CColorDialog::OnPaint()
{
    CPaintDC dc(this);
    const CRect field = GetDlgItemRect(shadeField);
    const CRect strip = GetDlgItemRect(hueStrip);
    // The strip is painted by the rows of the field, and OnMouseMove reads it the same way, so
    // both controls need the same top and height.
    for (int y = field.top; y < field.bottom; ++y) {
        const double down = ShareAlong(y, field.top, field.Height());
        dc.FillGradient({field.left, y, field.right, y + 1}, ColorOf({0, 0, 1 - down}),
                        ColorOf({m_shade.hue, 1, 1 - down}), GradientDirection::Across);
        dc.FillSolidRect(strip.left, y, strip.Width(), 1, ColorOf({down, 1, 1}));
    }
    dc.FillSolidRect(GetDlgItemRect(sample), m_color);
    for (const int id : {shadeField, hueStrip, sample})
        dc.FrameSolidRect(GetDlgItemRect(id).Inflated(1, 1), GetTheme().line);

    const auto heightOf = [&](double share) { return field.top + static_cast<int>(share * field.Height()); };
    const CPoint shade(field.left + static_cast<int>(m_shade.saturation * field.Width()),
                       heightOf(1 - m_shade.brightness));
    DrawMarker(dc, CRect(shade, shade).Inflated(5, 5));
    DrawMarker(dc, CRect(strip.left, heightOf(m_shade.hue), strip.right, heightOf(m_shade.hue)).Inflated(2, 3));
}

void CColorDialog::OnLButtonDown(UINT flags, CPoint point)
{
    for (const int id : {shadeField, hueStrip}) {
        if (GetDlgItemRect(id).PtInRect(point)) {
            m_draggedId = id;
            // The function puts back the copies from before the press. It needs both, because the
            // hue cannot be regained from a grey.
            SetCapture([this, shade = m_shade, color = m_color] {
                m_shade = shade;
                m_color = color;
                UpdateData(FALSE);
                Invalidate();
            });
            // Lets a press without movement pick a colour too. It relies on m_draggedId and the
            // capture, which are set above.
            OnMouseMove(flags, point);
        }
    }
}

void CColorDialog::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    const CRect field = GetDlgItemRect(shadeField);
    const double down = ShareAlong(point.y, field.top, field.Height());
    if (m_draggedId == hueStrip)
        m_shade.hue = down;
    else
        m_shade = {m_shade.hue, ShareAlong(point.x, field.left, field.Width()), 1 - down};
    m_color = ColorOf(m_shade);
    UpdateData(FALSE);
    Invalidate();
}

void CColorDialog::OnNumberTyped()
{
    if (m_showingNumbers)
        return;
    const auto channel = [this](int id) { return std::clamp(GetDlgItemInt(id), 0, fullChannel); };
    m_color = RGB(channel(redBox), channel(greenBox), channel(blueBox));
    m_shade = ShadeOf(m_color);
    Invalidate();
}

// The largest channel picks a third of the colour circle, the other two the place in it. RGB(200,
// 100, 50) has a spread of 150: 6 + 50 / 150 sixths, less a full turn, give hue 0.056; saturation
// is 150 / 200 = 0.75, brightness 200 / 255 = 0.784. The added 6 keeps the value positive when
// blue exceeds green.
CColorDialog::Shade CColorDialog::ShadeOf(COLORREF color)
{
    const double red = GetRValue(color), green = GetGValue(color), blue = GetBValue(color);
    const auto [least, most] = std::minmax({red, green, blue});
    const double spread = most - least;
    // Also avoids both divisions by zero below: black has neither a spread nor a largest channel
    // above 0.
    if (spread == 0)
        return {0, 0, most / fullChannel};
    const double sixths = most == red     ? 6 + (green - blue) / spread
                          : most == green ? 2 + (blue - red) / spread
                                          : 4 + (red - green) / spread;
    return {std::fmod(sixths, 6) / 6, spread / most, most / fullChannel};
}

// Undoes ShadeOf. `missing` is the share of the saturation that a channel loses by its place on
// the circle. For the shade of RGB(200, 100, 50) it is 0 for red, 0.667 for green and 1 for blue,
// which gives 200, 200 * (1 - 0.75 * 0.667) = 100 and 200 * 0.25 = 50.
COLORREF CColorDialog::ColorOf(Shade shade)
{
    const auto channel = [&](int sixthsAhead) {
        const double place = std::fmod(sixthsAhead + 6 * shade.hue, 6);
        const double missing = std::clamp(std::min(place, 4 - place), 0.0, 1.0);
        return static_cast<int>(std::lround(fullChannel * shade.brightness * (1 - shade.saturation * missing)));
    };
    return RGB(channel(5), channel(3), channel(1));
}
