/*
 * Draws a text field and keeps its lines, scrolling and caret in step with the text and selection
 * held by m_text. LayOut turns the text into m_lines, ranges of bytes that drawing, scrolling and
 * the search for a clicked character all read, so it must run after a change of text, font or size
 * and before a position is looked up. TextChanged does this, brings the caret into view and then
 * tells of the change. Text is measured and drawn through GetShownText, which puts dots for a
 * password. Text still being composed in an input method is drawn within its line but is not part
 * of m_text.
 */
#include "platform/controls/Edit.h"

#include "platform/core/Encoding.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/Composition.h"

namespace {

constexpr UINT_PTR blinkTimer = 0x7E01;
constexpr UINT blinkMs = 530;
constexpr int sideMargin = 6;
constexpr int caretWidth = 1;
constexpr char32_t passwordDot = U'•';

}  // namespace

const MessageMap CEdit::s_messages{&CRowView::s_messages,
                                   {
                                       {WM_SETTEXT, &CEdit::OnSetText},
                                       {WM_SETFONT, &CEdit::OnSetFont},
                                       {WM_SIZE, &CEdit::OnSize},
                                       {WM_SETFOCUS, &CEdit::OnSetFocus},
                                       {WM_KILLFOCUS, &CEdit::OnKillFocus},
                                       {WM_TIMER, &CEdit::OnTimer},
                                       {WM_GETDLGCODE, &CEdit::OnGetDlgCode},
                                       {WM_CHAR, &CEdit::OnChar},
                                       {WM_KEYDOWN, &CEdit::OnKeyDown},
                                       {WM_LBUTTONDOWN, &CEdit::OnLButtonDown},
                                       {WM_LBUTTONDBLCLK, &CEdit::OnLButtonDblClk},
                                       {WM_MOUSEMOVE, &CEdit::OnMouseMove},
                                       {WM_LBUTTONUP, &CEdit::OnLButtonUp},
                                       {WM_CONTEXTMENU, &CEdit::OnContextMenu},
                                       {WM_MBUTTONDOWN, &CEdit::OnMButtonDown},
                                       {WM_IME_STARTCOMPOSITION, &CEdit::Clear},
                                       {WM_IME_COMPOSITION, &CEdit::CaretMoved},
                                       {WM_IME_ENDCOMPOSITION, &CEdit::CaretMoved},
                                       {WM_CUT, &CEdit::Cut},
                                       {WM_COPY, &CEdit::Copy},
                                       {WM_PASTE, &CEdit::Paste},
                                       {WM_CLEAR, &CEdit::Clear},
                                       {WM_UNDO, &CEdit::Undo},
                                   }};

void CEdit::SetReadOnly(BOOL readOnly)
{
    ModifyStyle(ES_READONLY, readOnly ? ES_READONLY : 0);
    Invalidate();
}

void CEdit::SetCueBanner(cstr hint)
{
    m_hint = hint;
    Invalidate();
}

void CEdit::SetWrongEntry(bool wrong)
{
    // TextChanged comes here at each change of the text, so a state that stays the same returns
    // without a redraw.
    if (std::exchange(m_wrong, wrong) == wrong)
        return;
    InvalidateFrame();
    Invalidate();
}

void CEdit::SetSel(int start, int end, BOOL noScroll)
{
    if (start < 0)
        m_text.Select(m_text.GetCaret(), m_text.GetCaret());
    else
        m_text.Select(start, end < 0 ? GetWindowTextLength() : end);
    if (!noScroll)
        ScrollCaret();
    CaretMoved();
}

void CEdit::GetSel(int& start, int& end) const
{
    start = m_text.GetSelection().begin;
    end = m_text.GetSelection().end;
}

void CEdit::ReplaceSel(cstr text, BOOL canUndo)
{
    if (!m_text.ReplaceSelection(text))
        return;
    // Done before TextChanged, so that a handler of EN_CHANGE already finds the undo state
    // forgotten.
    if (!canUndo)
        m_text.ForgetUndo();
    TextChanged();
}

void CEdit::AppendText(cstr text)
{
    m_text.Select(GetWindowTextLength(), GetWindowTextLength());
    ReplaceSel(text);
}

int CEdit::LineFromChar(int position) const
{
    const auto after =
        std::ranges::upper_bound(m_lines, position < 0 ? m_text.GetCaret() : position, {}, &TextRange::begin);
    return static_cast<int>(after - m_lines.begin()) - 1;
}

int CEdit::LineIndex(int line) const
{
    return line >= 0 && line < CountRows() ? m_lines[line].begin : -1;
}

CString CEdit::GetLine(int line) const
{
    return LineIndex(line) < 0 ? CString() : m_text.Get(m_lines[line]);
}

void CEdit::ScrollCaret()
{
    const CRect area = GetRowsArea();
    // std::clamp below needs a left bound that is not beyond the right one.
    if (area.IsRectEmpty())
        return;
    ScrollIntoView(LineFromChar());
    const int x = PosFromChar(m_text.GetCaret()).x;
    // x already includes the present scroll, so only the distance outside the area is added. In an
    // area from 6 to 106, a caret at 130 scrolls by 25, and one in view by 0.
    SetScrollX(GetScrollX() + x - std::clamp(x, area.left, area.right - caretWidth));
}

CPoint CEdit::PosFromChar(int position) const
{
    const int line = LineFromChar(position);
    const int height = MeasureRow(line);
    return {GetLineLeft(line) + GetShownWidth({m_lines[line].begin, position}),
            GetRowsArea().top + (line - GetTopIndex()) * height + (height - GetFont()->GetHeight()) / 2};
}

int CEdit::CharFromPos(CPoint point) const
{
    const int below = point.y - GetRowsArea().top;
    // Division rounds towards zero, so a point 5 pixels above the rows would count as inside the
    // top one. Taking off 1 more gives the line above it, as far as there is one.
    const int line = std::clamp(GetTopIndex() + below / MeasureRow(0) - (below < 0 ? 1 : 0), 0, CountRows() - 1);
    // A click beyond the end of a wrapped line places the caret before the line's last character. The position after it
    // already belongs to the next line.
    const int end = LineIndex(line + 1) == m_lines[line].end ? m_text.Previous(m_lines[line].end) : m_lines[line].end;
    int position = m_lines[line].begin;
    for (int x = GetLineLeft(line); position < end; position = m_text.Next(position)) {
        const int width = GetShownWidth({position, m_text.Next(position)});
        // A click on the left half of a character places the caret before it, and one on the right
        // half after it.
        if (point.x < x + width / 2)
            break;
        x += width;
    }
    return position;
}

int CEdit::MeasureRow(int) const
{
    // A single line fills the height of the field. It counts as at least 1 high because
    // CharFromPos divides by this value.
    return HasStyle(ES_MULTILINE) ? GetFont()->GetHeight() + 2 : std::max(GetClientRect().Height(), 1);
}

void CEdit::DrawRow(CDC& dc, int row, const CRect& rect)
{
    const TextRange line = m_lines[row];
    const CPoint at = PosFromChar(line.begin);
    if (const CString composition = HasFocus() ? GetCompositionText() : "";
        !composition.IsEmpty() && row == LineFromChar(m_text.GetSelection().begin))
        return DrawComposingLine(dc, line, at, composition);

    const TextRange selection = m_text.GetSelection();
    // The part of the selection on this line. Its length is zero or negative if the selection lies
    // elsewhere: a line from 10 to 20 and a selection from 25 to 30 give 25 to 20.
    const TextRange chosen{std::max(selection.begin, line.begin), std::min(selection.end, line.end)};
    if (chosen.GetLength() > 0 && (HasFocus() || HasStyle(ES_NOHIDESEL))) {
        // The width is measured from the text, because PosFromChar at the end of a wrapped line
        // already gives a place on the next line.
        const CRect mark(CPoint(PosFromChar(chosen.begin).x, at.y),
                         CSize(GetShownWidth(chosen), GetFont()->GetHeight()));
        dc.FillSolidRect(mark & rect, MixColors(GetTheme().select, GetTheme().accent, 25));
    }
    dc.TextOut(at.x, at.y, GetShownText(line));
}

CRect CEdit::GetRowsArea() const
{
    return GetClientRect().Deflated(sideMargin, HasStyle(ES_MULTILINE) ? Measure::cellPadding : 0);
}

bool CEdit::HasScrollBar(int bar) const
{
    return HasStyle(ES_MULTILINE) && (bar == SB_VERT || HasStyle(ES_AUTOHSCROLL));
}

void CEdit::Paint(CDC& dc)
{
    const bool hasCursor = HasFocus() && IsWindowEnabled();
    FillGround(dc, IsEditable() ? CTLCOLOR_EDIT : CTLCOLOR_BTN);
    DrawRows(dc);
    const bool isComposing = HasFocus() && !GetCompositionText().IsEmpty();
    if (m_text.Get().IsEmpty() && !isComposing && !m_hint.IsEmpty()) {
        const CColorText color(dc, GetTheme().faint);
        dc.DrawText(m_hint, GetRowRect(0), DT_CELL);
    }
    if (!hasCursor)
        return;
    // A read-only field with the focus gets its frame but no caret.
    if (m_caretLit && IsEditable())
        dc.FillSolidRect(GetCaretRect(), dc.GetTextColor());
    if (HasStyle(WS_BORDER) || (GetExStyle() & WS_EX_CLIENTEDGE))
        dc.FrameSolidRect(GetClientRect(), m_wrong ? GetTheme().state : GetTheme().accent, Measure::focusLine);
}

COLORREF CEdit::GetBorderColor() const
{
    return m_wrong ? GetTheme().state : CRowView::GetBorderColor();
}

BOOL CEdit::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.cursor = HCURSOR(IDC_IBEAM);
    return CRowView::PreCreateWindow(cs);
}

void CEdit::PreSubclassWindow()
{
    // The base method is named explicitly, since the override in this class returns m_text, which
    // is yet to be filled here.
    m_text.Set(CWnd::GetWindowText());
    LayOut();
}

LRESULT CEdit::OnSetText(WPARAM, LPARAM text)
{
    m_text.Set(FromParam<const char>(text));
    Default();
    TextChanged();
    return TRUE;
}

LRESULT CEdit::OnSetFont(WPARAM, LPARAM)
{
    // The new font must be in place before LayOut measures with it.
    Default();
    LayOut();
    return 0;
}

void CEdit::OnSize(UINT, int, int)
{
    LayOut();
}

void CEdit::OnSetFocus(CWnd*)
{
    CaretMoved();
    Tell(EN_SETFOCUS);
}

void CEdit::OnKillFocus(CWnd*)
{
    KillTimer(blinkTimer);
    Tell(EN_KILLFOCUS);
}

void CEdit::OnTimer(UINT_PTR id)
{
    if (id != blinkTimer)
        return CRowView::OnTimer(id);
    m_caretLit = !m_caretLit;
    InvalidateRect(GetCaretRect());
}

void CEdit::TextChanged()
{
    SetWrongEntry(false);
    LayOut();
    ScrollCaret();
    CaretMoved();
    // EN_CHANGE follows only if Tell returns true for EN_UPDATE. Both come last, when the lines
    // and the caret already match the new text.
    if (Tell(EN_UPDATE))
        Tell(EN_CHANGE);
}

void CEdit::CaretMoved()
{
    Invalidate();
    if (!HasFocus())
        return;
    // Lighting the caret and starting the timer again keeps it visible for a full interval after
    // each move.
    m_caretLit = true;
    SetTimer(blinkTimer, blinkMs);
    // A password must not pass through the input method, which shows and learns what is typed.
    if (IsEditable() && !HasStyle(ES_PASSWORD | ES_NUMBER | ES_NOIME))
        SetInputCaret(GetCaretRect());
    else
        KeepInputMethodOff(*this);
}

void CEdit::LayOut()
{
    const bool breaks = HasStyle(ES_MULTILINE) && !HasStyle(ES_AUTOHSCROLL);
    // Wrapping leaves room for the caret after the last character of a full line.
    if (HasStyle(ES_MULTILINE))
        m_lines = m_text.BreakIntoLines(*GetFont(), breaks ? std::max(GetRowsArea().Width() - caretWidth, 0) : 0);
    else
        m_lines = {{0, GetWindowTextLength()}};
    // Wrapped lines leave this at 0, as they are broken to fit the width. For others the caret's
    // width is added, so that ScrollCaret can show it after the last character.
    m_contentWidth = 0;
    if (!breaks) {
        for (const TextRange line : m_lines)
            m_contentWidth = std::max(m_contentWidth, GetShownWidth(line) + caretWidth);
    }
    RowsChanged();
}

CString CEdit::GetShownText(TextRange range) const
{
    const CString text = m_text.Get(range);
    // One dot stands for a character, not for a byte, so "é" with its two bytes shows as a single
    // dot.
    return HasStyle(ES_PASSWORD) ? ToUtf8(std::u32string(ToUtf32(text).size(), passwordDot)) : text;
}

int CEdit::GetLineLeft(int line) const
{
    const CRect area = GetRowsArea();
    if (!HasStyle(ES_CENTER | ES_RIGHT))
        return area.left - GetScrollX();
    // A line wider than the area has no spare room and starts at the left edge. With an area of
    // 100 and a text of 59, a centred line moves by 20 and a right-aligned one by 40.
    const int spare = std::max(area.Width() - GetShownWidth(m_lines[line]) - caretWidth, 0);
    return area.left - GetScrollX() + (HasStyle(ES_CENTER) ? spare / 2 : spare);
}

CRect CEdit::GetCaretRect() const
{
    const CString composition = HasFocus() ? GetCompositionText() : "";
    // The composition is drawn from where the selection begins, so during one the caret is
    // measured from there and not from the caret of m_text.
    const int start = composition.empty() ? m_text.GetCaret() : m_text.GetSelection().begin;
    const CSize inComposition(GetFont()->GetTextWidth(composition.Left(GetCompositionMarks().caret)), 0);
    return {PosFromChar(start) + inComposition, CSize(caretWidth, GetFont()->GetHeight())};
}

void CEdit::DrawComposingLine(CDC& dc, TextRange line, CPoint at, cstr composition)
{
    const TextRange replaced = m_text.GetSelection();
    const CString before = GetShownText({line.begin, replaced.begin});
    const CSize size = dc.GetTextExtent(composition);
    const int left = at.x + dc.GetTextExtent(before).cx;
    const CompositionMarks marks = GetCompositionMarks();
    const auto x = [&](int position) { return left + dc.GetTextExtent(composition.Left(position)).cx; };
    if (marks.clauseEnd > marks.clauseBegin)
        dc.FillSolidRect(x(marks.clauseBegin), at.y, x(marks.clauseEnd) - x(marks.clauseBegin), size.cy,
                         MixColors(GetTheme().select, GetTheme().accent, 25));
    // The composition takes the place of the selection on the screen only. If the selection ends
    // on a later line, the lower of the two ends leaves nothing to draw after the composition.
    dc.TextOut(at.x, at.y, before + composition + GetShownText({std::min(replaced.end, line.end), line.end}));
    dc.FillSolidRect(left, at.y + size.cy - 1, size.cx, 1, GetTheme().accent);
}
