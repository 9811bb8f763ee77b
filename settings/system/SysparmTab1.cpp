/*
 * Shows the general parameters in the controls when the page opens and reads them back in
 * OnApply(), which writes only to the m_values that the sheet's pages share. Two tables, ownPages
 * and faces, tie values to their controls, and the methods loop over them. Hotkeys are an
 * exception: they belong to GetViewModes() and not to m_values, so OnApply() only compares them
 * and TakeHotkeys() sets them later.
 */
#include "settings/system/SysparmTab1.h"

#include "app/UrlMacros.h"
#include "app/ViewModes.h"
#include "modules/common/Messages.h"
#include "pages/dialogs/PageDialogs.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/FontFaces.h"
#include "platform/resources/Resources.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDD_GENERAL = 219;
constexpr UINT IDS_BAD_TREND_PAGE = 43505;      // 請輸入有效的走勢圖頁面路徑
constexpr UINT IDS_BAD_TECHNICAL_PAGE = 43506;  // 請輸入有效的技術分析圖頁面路徑
constexpr UINT IDS_SAME_HOT_KEYS = 62714;  // 請將切換迷你報價和完全隱藏快捷鍵設置為不同快捷鍵！

// The ids in a range must stay consecutive, since the code counts from the first one: the radio
// button for InvalidIDType is IDC_FIRST_ACTION plus its value, so value 2 checks 1200.
constexpr int IDC_FIRST_ACTION = 1198, IDC_LAST_ACTION = 1200;
constexpr int IDC_FIRST_PAGE_CHOICE = 1201, IDC_LAST_PAGE_CHOICE = 1204;
constexpr int IDC_BROWSE_TREND = 1101, IDC_BROWSE_TECHNICAL = 1102;
constexpr int IDC_FONT_SIZE = 26139, IDC_TEXT_FACE = 26140, IDC_DIGIT_FACE = 26141;
constexpr int IDC_MINI_QUOTE_KEY = 26142, IDC_HIDE_KEY = 26143;
constexpr int IDC_BY_ACCOUNT = 1216, IDC_SET_CLOCK = 1217;

// The rows must keep the order of the browse buttons, since OnBrowse() takes the button's distance
// from IDC_BROWSE_TREND as the index: 1102 - 1101 = 1 picks the second row.
constexpr struct {
    CString SysParamValues::*path;
    int builtInRadio, ownRadio, edit, browse;
    UINT complaintId;
} ownPages[] = {
    {&SysParamValues::CustomPage0, 1201, 1202, 1121, IDC_BROWSE_TREND, IDS_BAD_TREND_PAGE},
    {&SysParamValues::CustomPage1, 1203, 1204, 1122, IDC_BROWSE_TECHNICAL, IDS_BAD_TECHNICAL_PAGE},
};

constexpr struct {
    CString SysParamValues::*face;
    int box;
    FontKind kind;
} faces[] = {
    {&SysParamValues::TextFont, IDC_TEXT_FACE, FontKind::Text},
    {&SysParamValues::DigitFont, IDC_DIGIT_FACE, FontKind::Digits},
};

}  // namespace

const MessageMap CSysparmTab1::s_messages{
    &CPropertyPage::s_messages,
    {
        {Command{IDC_BROWSE_TREND, IDC_BROWSE_TECHNICAL}, &CSysparmTab1::OnBrowse},
        {Command{IDC_FIRST_PAGE_CHOICE, IDC_LAST_PAGE_CHOICE}, &CSysparmTab1::EnablePathFields},
    }};

CSysparmTab1::CSysparmTab1(SysParamValues& values)
    : CPropertyPage(IDD_GENERAL)
    , m_values(values)
{
}

BOOL CSysparmTab1::OnInitDialog()
{
    CheckRadioButton(IDC_FIRST_ACTION, IDC_LAST_ACTION, IDC_FIRST_ACTION + static_cast<int>(m_values.InvalidIDType));
    for (const auto& page : ownPages) {
        // An empty path stands for the built-in page. TakeOwnPages() stores it that way.
        cstr path = m_values.*page.path;
        CheckRadioButton(page.builtInRadio, page.ownRadio, path.empty() ? page.builtInRadio : page.ownRadio);
        SetDlgItemText(page.edit, path);
    }
    EnablePathFields();
    FillFonts();
    CheckDlgButton(IDC_BY_ACCOUNT, m_values.SaveSettingByAcc);
    FillHotkeys();
    EnableDlgItem(IDC_SET_CLOCK, false);  // disabled, since the desktop sets the machine's clock
    return CPropertyPage::OnInitDialog();
}

BOOL CSysparmTab1::OnApply()
{
    m_values.InvalidIDType = static_cast<SysParamValues::InvalidSymbolAction>(
        GetCheckedRadioButton(IDC_FIRST_ACTION, IDC_LAST_ACTION) - IDC_FIRST_ACTION);
    m_values.SaveSettingByAcc = IsDlgButtonChecked(IDC_BY_ACCOUNT);
    TakeFonts();
    if (!TakeOwnPages())
        return FALSE;
    // Without view modes both hotkey boxes stay disabled and without a selection, and would count
    // as equal. So they are compared only if GetViewModes() returns an object.
    return !GetViewModes() || GetChosenHotkey(IDC_MINI_QUOTE_KEY) != GetChosenHotkey(IDC_HIDE_KEY)
           || Refuse(IDC_HIDE_KEY, LoadString(IDS_SAME_HOT_KEYS));
}

void CSysparmTab1::OnBrowse(UINT button)
{
    if (const std::optional<Path> file = AskPageToOpen(this))
        SetDlgItemText(ownPages[button - IDC_BROWSE_TREND].edit, file->string());
}

void CSysparmTab1::EnablePathFields()
{
    for (const auto& page : ownPages) {
        for (const int id : {page.edit, page.browse})
            EnableDlgItem(id, IsDlgButtonChecked(page.ownRadio));
    }
}

void CSysparmTab1::FillFonts()
{
    CComboBox& sizes = *GetDlgItemAs<CComboBox>(IDC_FONT_SIZE);
    for (const int size : CFontMgr2::SIZES)
        sizes.AddString(std::to_string(size), size);
    sizes.SetCurSel(sizes.FindItemData(CFontMgr2::GetDefaultFontSize()));

    for (const auto& row : faces) {
        CComboBox& box = *GetDlgItemAs<CComboBox>(row.box);
        for (cstr name : ListFontFaces())
            box.AddString(name);
        // Selects the default face through the same GetDrawnFace() call with which TakeFonts()
        // later finds out whether the user has picked another.
        box.SetCurSel(box.FindStringExact(-1, GetDrawnFace(CFontMgr2::GetDefaultFace(row.kind))));
    }
}

// Stores only the fonts that the user has changed. The others go on following the screen and the language.
void CSysparmTab1::TakeFonts()
{
    const int size = ToInt(GetDlgItemText(IDC_FONT_SIZE));
    m_values.DefaultFont = size == CFontMgr2::GetDefaultFontSize() ? GetSysParam().DefaultFont : size;
    for (const auto& row : faces) {
        const CString name = GetDlgItemText(row.box);
        if (name != GetDrawnFace(CFontMgr2::GetDefaultFace(row.kind)))
            m_values.*row.face = name;
    }
}

void CSysparmTab1::FillHotkeys()
{
    for (const int id : {IDC_MINI_QUOTE_KEY, IDC_HIDE_KEY}) {
        CComboBox& box = *GetDlgItemAs<CComboBox>(id);
        // The item at index n stands for VK_F1 + n, so index 4 is F5. GetChosenHotkey() relies on
        // this order.
        for (UINT key = VK_F1; key <= VK_F12; ++key)
            box.AddString(fmt::format("F{}", key - VK_F1 + 1), key);
        EnableDlgItem(id, GetViewModes() != nullptr);
        // The distance between the two ids serves as the hotkey's number: 0 for the mini quote
        // key, 1 for the hide key.
        if (GetViewModes())
            box.SetCurSel(box.FindItemData(GetViewModes()->GetHotkey(id - IDC_MINI_QUOTE_KEY)));
    }
}

UINT CSysparmTab1::GetChosenHotkey(int id) const
{
    return VK_F1 + GetDlgItemAs<CComboBox>(id)->GetCurSel();
}

void CSysparmTab1::TakeHotkeys()
{
    if (CHotkeySetting* keys = GetViewModes()) {
        keys->ChangeHotkey(CHotkeySetting::MiniKey, GetChosenHotkey(IDC_MINI_QUOTE_KEY));
        keys->ChangeHotkey(CHotkeySetting::HideKey, GetChosenHotkey(IDC_HIDE_KEY));
    }
}

bool CSysparmTab1::TakeOwnPages()
{
    for (const auto& page : ownPages) {
        const bool isOwn = IsDlgButtonChecked(page.ownRadio);
        const CString path = isOwn ? Trimmed(GetDlgItemText(page.edit)) : CString();
        std::error_code ignored;
        // Macros are expanded only for this test, and the path is stored with them still in it.
        // Thanks to the error_code, is_regular_file() answers false instead of throwing when the
        // file cannot be examined.
        if (isOwn && !std::filesystem::is_regular_file(ResolvePath(ExpandUrlMacros(path)), ignored))
            return Refuse(page.edit, LoadString(page.complaintId));
        // If a later row is refused, this one has changed only the sheet's copy, which is not
        // saved until the pages are accepted.
        m_values.*page.path = path;
    }
    return true;
}
