#pragma once

#include "platform/core/Types.h"
#include "ui/style/FontMgr.h"

class CCmdUI;

// The fonts that a window uses: one size, a face for texts and a face for digits.
class CFontSize {
public:
    static constexpr UINT ID_FONT_LARGER = 6105;
    static constexpr UINT ID_FONT_SMALLER = 6106;
    static constexpr UINT ID_FONT_DEFAULT = 6107;

    CFontSize() = default;
    explicit CFontSize(int size)
        : m_size(size)
    {
    }

    int GetSize() const { return m_size > 0 ? m_size : CFontMgr2::GetDefaultFontSize(); }
    int GetOwnSize() const { return m_size; }  // returns the size set for this window; 0: it has the default size
    void SetSize(int size) { m_size = size; }

    // Empty: the user's default face.
    const CString& GetTextFace() const { return m_textFace; }
    const CString& GetDigitFace() const { return m_digitFace; }
    void SetTextFace(cstr face) { m_textFace = face; }
    void SetDigitFace(cstr face) { m_digitFace = face; }

    bool CanEnlarge() const { return CFontMgr2::StepFontSize(GetSize(), 1) > GetSize(); }
    bool CanShrink() const;

    // True: the size has changed.
    bool Enlarge() { return ChangeSize(CFontMgr2::StepFontSize(GetSize(), 1)); }
    bool Shrink() { return ChangeSize(CFontMgr2::StepFontSize(GetSize(), -1)); }
    bool ResetToDefault() { return ChangeSize(CFontMgr2::GetDefaultFontSize()); }
    bool OnFontSizeCmd(UINT command);
    void OnUpdateFontSizeCmd(CCmdUI* item) const;

    // GetFont searches a map: call it once for each paint, not for each cell.
    const CFontRef& GetFont(FontKind kind) const { return GetLargerFont(kind, 0); }
    const CFontRef& GetLargerFont(FontKind kind, int steps = 1) const;
    const CFontRef& GetSmallerFont(FontKind kind, int steps = 1) const { return GetLargerFont(kind, -steps); }

    bool operator==(const CFontSize&) const = default;

private:
    bool ChangeSize(int size);

    int m_size = 0;  // pixels; 0: the default size
    CString m_textFace;
    CString m_digitFace;
};
