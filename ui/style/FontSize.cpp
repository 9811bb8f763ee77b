/*
 * Moves a window's font size along the table of CFontMgr2 when a command asks for it, and looks up
 * the fonts for that size. StepFontSize answers 0 for a size that is not in the table, and
 * ChangeSize refuses it, so such a size is left only by ResetToDefault or SetSize.
 */
#include "ui/style/FontSize.h"

#include "platform/windows/CmdTarget.h"

bool CFontSize::CanShrink() const
{
    // The test for 0 is needed because the answer for an unknown size would otherwise count as
    // smaller.
    const int smaller = CFontMgr2::StepFontSize(GetSize(), -1);
    return smaller > 0 && smaller < GetSize();
}

bool CFontSize::OnFontSizeCmd(UINT command)
{
    switch (command) {
    case ID_FONT_LARGER: return Enlarge();
    case ID_FONT_SMALLER: return Shrink();
    case ID_FONT_DEFAULT: return ResetToDefault();
    default: return false;
    }
}

void CFontSize::OnUpdateFontSizeCmd(CCmdUI* item) const
{
    if (item->m_nID == ID_FONT_LARGER)
        item->Enable(CanEnlarge());
    else if (item->m_nID == ID_FONT_SMALLER)
        item->Enable(CanShrink());
}

const CFontRef& CFontSize::GetLargerFont(FontKind kind, int steps) const
{
    // At the end of the table the size stays: the larger font for 32 pixels has 32 pixels too.
    const int size = CFontMgr2::StepFontSize(GetSize(), steps);
    return GetFontMgr().GetFont(kind, size, kind == FontKind::Text ? m_textFace : m_digitFace);
}

bool CFontSize::ChangeSize(int size)
{
    if (size <= 0 || size == GetSize())
        return false;
    m_size = size;
    return true;
}
