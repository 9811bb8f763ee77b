/*
 * Turns a font kind, a size and an optional face into a font with its column measures, and keeps
 * the result in a map so that later requests get the same object. Size and face fall back in
 * steps: the caller's value, then the user's setting, then one from the screen width or the
 * resources. CFontRef measures once, in its constructor, so painting can read the widths at no
 * cost.
 */
#include "ui/style/FontMgr.h"

#include "app/settings/SysParam.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr UINT IDS_TEXT_FACE = 36021;   // 新細明體
constexpr UINT IDS_DIGIT_FACE = 36022;  // Verdana
constexpr int BOLD_TEXT_FROM_SIZE = 18;

// An eighth of the width of `sample`, rounded up.
int EighthOf(const CFont& font, std::string_view sample)
{
    // Eight digits that are 57 pixels wide together give (57 + 7) / 8 = 8, so a column is never
    // planned too narrow.
    return (font.GetTextWidth(sample) + 7) / 8;
}

}  // namespace

// Four Chinese characters are eight half widths, so the same division by 8 fits them.
CFontRef::CFontRef(const CFont& font)
    : m_font(font)
    , m_cjkWidth(EighthOf(font, "國國國國"))
{
    for (char digit = '0'; digit <= '9'; ++digit)
        m_digitWidth = std::max(m_digitWidth, EighthOf(font, std::string(8, digit)));
}

int CFontMgr2::GetScreenDefaultFontSize()
{
    // Read once: a later change of the screen does not alter the default size while the program
    // runs.
    static const int width = GetMonitors().front().bounds.Width();
    return width < 1024 ? 14 : width == 1024 ? 15 : 16;
}

int CFontMgr2::GetDefaultFontSize()
{
    // Zero steps only test whether the stored size is in SIZES; for 17 the result is 0 and the
    // screen decides.
    const int chosen = StepFontSize(GetSysParam().DefaultFont, 0);
    return chosen > 0 ? chosen : GetScreenDefaultFontSize();
}

int CFontMgr2::StepFontSize(int size, int steps)
{
    const auto found = std::ranges::find(SIZES, size);
    if (found == SIZES.end())
        return 0;
    return SIZES[std::clamp<std::ptrdiff_t>(found - SIZES.begin() + steps, 0, SIZES.size() - 1)];
}

const CFontRef& CFontMgr2::GetFont(FontKind kind, int size, cstr face)
{
    if (size <= 0)
        size = GetDefaultFontSize();
    const bool isBold = kind != FontKind::Text || size >= BOLD_TEXT_FROM_SIZE;
    // The default face is resolved before the search, so a changed setting leads to another entry.
    const std::tuple key(face.empty() ? GetDefaultFace(kind) : face, size, isBold);
    auto found = m_fonts.find(key);
    if (found == m_fonts.end())
        found = m_fonts.emplace(key, CFont(std::get<CString>(key), size, isBold ? FW_BOLD : FW_NORMAL)).first;
    // Nodes of a std::map do not move, so references given out earlier survive later insertions.
    return found->second;
}

CString CFontMgr2::GetBuiltInFace(FontKind kind)
{
    return LoadString(kind == FontKind::Text ? IDS_TEXT_FACE : IDS_DIGIT_FACE);
}

CString CFontMgr2::GetDefaultFace(FontKind kind)
{
    const CString& chosen = kind == FontKind::Text ? GetSysParam().TextFont : GetSysParam().DigitFont;
    return chosen.empty() ? GetBuiltInFace(kind) : chosen;
}

CFontMgr2& GetFontMgr()
{
    static CFontMgr2 manager;
    return manager;
}
