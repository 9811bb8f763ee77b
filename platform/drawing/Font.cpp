#include "platform/drawing/Font.h"

#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Typeface.h"

CFont::CFont(const LOGFONT& description)
    : m_typeface(&CTypeface::For(description))
{
}

CFont::CFont(cstr face, int letterPixels, int weight)
    : CFont(LOGFONT{.lfHeight = -letterPixels, .lfWeight = weight, .lfFaceName = face})
{
}

const LOGFONT& CFont::GetLogFont() const
{
    return GetTypeface().GetDescription();
}

int CFont::GetLogFont(LOGFONT* description) const
{
    *description = GetLogFont();
    return TRUE;
}

CFont CFont::WithWeight(int weight) const
{
    LOGFONT description = GetLogFont();
    description.lfWeight = weight;
    return CFont(description);
}

CFont CFont::WithUnderline() const
{
    LOGFONT description = GetLogFont();
    description.lfUnderline = true;
    return CFont(description);
}

const TEXTMETRIC& CFont::GetMetrics() const
{
    return GetTypeface().GetMetrics();
}

int CFont::GetTextWidth(std::string_view text) const
{
    return GetTypeface().GetWidth(text);
}

CTypeface& CFont::GetTypeface() const
{
    return m_typeface ? *m_typeface : *GetThemeFont().m_typeface;
}
