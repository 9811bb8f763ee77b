/*
 * Keeps the row count and fonts of a bar in the registry and lets a dialog edit them. Load and
 * Save must use the same four names after the prefix; Show fills the dialog's boxes and Read takes
 * the choices back. An own size of 0 and an empty face mean that the user's defaults apply, and
 * each step preserves that meaning.
 */
#include "news/bar/BarLook.h"

#include "platform/controls/ComboBox.h"
#include "platform/dialogs/Dialog.h"
#include "platform/drawing/FontFaces.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"

namespace {

constexpr UINT IDS_DEFAULT = 21603;  // 預設
constexpr int IDC_ROWS = 26139, IDC_FONT_SIZE = 26140, IDC_TEXT_FACE = 26141, IDC_DIGIT_FACE = 26142;

// Fills the box with the names of fonts. The first entry is the user's default font, which is stored as an empty name.
void ShowFaces(CComboBox* box, cstr face)
{
    // A dialog may lack a box for a face; ReadFace then returns an empty name. The boxes for rows
    // and size must exist.
    if (!box)
        return;
    box->AddString(LoadString(IDS_DEFAULT));
    for (cstr each : ListFontFaces())
        box->AddString(each);
    // A stored font that is no longer installed is not found (-1), so the default entry 0 is
    // selected.
    box->SetCurSel(face.empty() ? 0 : std::max(box->FindStringExact(-1, face), 0));
}

CString ReadFace(const CComboBox* box)
{
    return box && box->GetCurSel() > 0 ? box->GetWindowText() : CString();
}

}  // namespace

void BarLook::Load(const CRegConfig& reg, cstr section, cstr prefix)
{
    rows = reg.Load(section, prefix + "Rows", FEWEST_ROWS);
    // A value out of range is not moved to the nearest limit: 12 rows become 3, not 10.
    if (rows < FEWEST_ROWS || rows > MOST_ROWS)
        rows = FEWEST_ROWS;
    const int size = reg.Load(section, prefix + "FontSize", 0);
    // A size that the dialog does not offer becomes 0, so the font follows the default size.
    font.SetSize(std::ranges::count(CFontMgr2::SIZES, size) > 0 ? size : 0);
    font.SetTextFace(reg.Load(section, prefix + "TextFontFace", ""));
    font.SetDigitFace(reg.Load(section, prefix + "DigitFontFace", ""));
}

void BarLook::Save(const CRegConfig& reg, cstr section, cstr prefix) const
{
    reg.Save(section, prefix + "Rows", rows);
    // Stores the own size, not GetSize(), which would turn the current default into a fixed
    // choice.
    reg.Save(section, prefix + "FontSize", font.GetOwnSize());
    reg.Save(section, prefix + "TextFontFace", font.GetTextFace());
    reg.Save(section, prefix + "DigitFontFace", font.GetDigitFace());
}

void BarLook::Show(CDialog& dialog) const
{
    CComboBox& rowsBox = *dialog.GetDlgItemAs<CComboBox>(IDC_ROWS);
    for (int count = FEWEST_ROWS; count <= MOST_ROWS; ++count)
        rowsBox.AddString(std::to_string(count));
    // The first entry is FEWEST_ROWS, so 5 rows are entry 2. This needs rows within the limits
    // that Load enforces.
    rowsBox.SetCurSel(rows - FEWEST_ROWS);

    CComboBox& sizeBox = *dialog.GetDlgItemAs<CComboBox>(IDC_FONT_SIZE);
    for (const int size : CFontMgr2::SIZES)
        sizeBox.AddString(std::to_string(size));
    // Shows the size in effect, which Read compares with the box to see whether the user changed
    // it.
    sizeBox.SelectString(-1, std::to_string(font.GetSize()));

    ShowFaces(dialog.GetDlgItemAs<CComboBox>(IDC_TEXT_FACE), font.GetTextFace());
    ShowFaces(dialog.GetDlgItemAs<CComboBox>(IDC_DIGIT_FACE), font.GetDigitFace());
}

void BarLook::Read(const CDialog& dialog)
{
    rows = dialog.GetDlgItemInt(IDC_ROWS);
    // Sets the size only if the user has changed it. Otherwise the font goes on following his default size.
    if (const int size = dialog.GetDlgItemInt(IDC_FONT_SIZE); size != font.GetSize())
        font.SetSize(size);
    font.SetTextFace(ReadFace(dialog.GetDlgItemAs<CComboBox>(IDC_TEXT_FACE)));
    font.SetDigitFace(ReadFace(dialog.GetDlgItemAs<CComboBox>(IDC_DIGIT_FACE)));
}
