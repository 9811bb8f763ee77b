/*
 * Moves colours, width and line style between a drawing's style and two dialogs. Each
 * DoDataExchange serves both directions, filling the controls and reading them back, so a value is
 * converted for the control before the exchange call and converted back after it. The style is
 * held by reference and must outlive the dialog.
 */
#include "panekit/tools/editing/StyleDialogs.h"

namespace {

constexpr UINT IDD_LINE_STYLE = 11065, IDD_LINE_COLOR = 11066;

enum ControlId { linePicker = 1101, fillPicker = 1102, fillLabel = 1152, widthBox = 26139, styleBox = 26140 };

void ExchangeColor(CDataExchange* exchange, int id, CVelColorPicker& picker, COLORREF& color)
{
    // In the style TOOL_COLOR means the default colour, which the picker knows as CLR_DEFAULT.
    COLORREF shown = color == StyleInfo::TOOL_COLOR ? CLR_DEFAULT : color;
    DDX_XTColorPicker(exchange, id, picker, shown);
    color = shown == CLR_DEFAULT ? StyleInfo::TOOL_COLOR : shown;
}

}  // namespace

CToolColorDlg::CToolColorDlg(StyleInfo& style, COLORREF defaultLine, std::optional<COLORREF> defaultFill, CWnd* parent)
    : CDialog(IDD_LINE_COLOR, parent)
    , m_style(style)
    , m_hasFill(defaultFill.has_value())
{
    m_linePicker.SetDefaultColor(defaultLine);
    m_fillPicker.SetDefaultColor(defaultFill.value_or(0));
}

void CToolColorDlg::DoDataExchange(CDataExchange* exchange)
{
    ExchangeColor(exchange, linePicker, m_linePicker, m_style.LineColor);
    ExchangeColor(exchange, fillPicker, m_fillPicker, m_style.FillColor);
    EnableDlgItem(fillLabel, m_hasFill);
    EnableDlgItem(fillPicker, m_hasFill);
}

CToolLineDlg::CToolLineDlg(StyleInfo& style, CWnd* parent)
    : CDialog(IDD_LINE_STYLE, parent)
    , m_style(style)
{
}

void CToolLineDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, widthBox, m_widthBox);
    DDX_Control(exchange, styleBox, m_styleBox);

    // List entries count from 0 but widths from 1: width 1 is entry 0. A stored width of 0 is also
    // shown as entry 0.
    int widthIndex = std::clamp(m_style.LineWidth, 1, StyleInfo::MAX_WIDTH) - 1;
    int styleIndex = std::clamp(m_style.LineStyle, PS_SOLID, PS_DASHDOTDOT);
    DDX_CBIndex(exchange, widthBox, widthIndex);
    DDX_CBIndex(exchange, styleBox, styleIndex);
    m_style.LineWidth = widthIndex + 1;
    m_style.LineStyle = styleIndex;
}
