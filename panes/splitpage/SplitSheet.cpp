/*
 * Lets the user edit the settings of a split page in a property sheet with one page.
 * EditSplitSettings hands the page a copy of the settings and takes it over only after OK. The
 * choice of a list or a symbol count goes into that copy at once, while kinds and fonts stay in
 * their combo boxes until OnApply reads them. A page for traders uses the same class with another
 * dialog template, without the buttons for the count.
 */
#include "panes/splitpage/SplitSheet.h"

#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "panes/splitpage/SplitSettings.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/FontFaces.h"
#include "platform/resources/Resources.h"
#include "ui/widgets/Buttons.h"

namespace {

constexpr UINT IDD_SPLIT_PAGE = 248, IDD_SPLIT_PAGE_FOR_TRADERS = 249;
constexpr UINT IDS_SPLIT_PAGE = 63538;              // 多商品報價設定
constexpr UINT IDS_SPLIT_PAGE_FOR_TRADERS = 63539;  // 九宮格設定
constexpr UINT IDS_FIRST_COUNT = 63704;             // 2個 ...
constexpr UINT IDB_LAYOUTS = 26046;
constexpr int layoutPixels = 64;
// The ids from IDC_FIRST_COUNT to IDC_LAST_COUNT are consecutive, one for each entry of
// SYMBOL_COUNTS and in the same order. OnCount and DoDataExchange rely on this.
constexpr int IDC_LIST_NAME = 1122, IDC_CHOOSE_LIST = 1102, IDC_FIRST_COUNT = 1103, IDC_LAST_COUNT = 1107;
constexpr int IDC_FIRST_KIND = 26139, IDC_SECOND_KIND = 26140, IDC_FONT_SIZE = 26141, IDC_TEXT_FACE = 26142,
              IDC_DIGIT_FACE = 26143;

class CPagePP_Split_1 : public CPropertyPage {
public:
    explicit CPagePP_Split_1(CSplitSettings& settings)
        : CPropertyPage(settings.IsForTraders() ? IDD_SPLIT_PAGE_FOR_TRADERS : IDD_SPLIT_PAGE)
        , m_settings(settings)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnApply() override;
    void OnChooseList();
    void OnCount(UINT button);

    void ShowListName();
    void ShowCount();
    void FillFonts();
    // The result is dereferenced unchecked, so both dialog templates must contain the combo boxes
    // used here.
    CComboBox& Box(int id) const { return *GetDlgItemAs<CComboBox>(id); }

    // Refers to the copy in EditSplitSettings, which outlives the page.
    CSplitSettings& m_settings;
    std::array<CVELIconButton, std::size(CSplitSettings::SYMBOL_COUNTS)> m_counts;
    CToolTipCtrl m_tips;
};

const MessageMap CPagePP_Split_1::s_messages{&CPropertyPage::s_messages,
                                             {
                                                 {Command{IDC_CHOOSE_LIST}, &CPagePP_Split_1::OnChooseList},
                                                 {Command{IDC_FIRST_COUNT, IDC_LAST_COUNT}, &CPagePP_Split_1::OnCount},
                                             }};

BOOL CPagePP_Split_1::OnInitDialog()
{
    // Comes first because, as in MFC, the base class runs DoDataExchange, which ties m_counts to
    // the buttons used below.
    CPropertyPage::OnInitDialog();
    m_tips.Create(this);
    // One index serves the tooltip and the picture, so the strings from IDS_FIRST_COUNT and the
    // images in IDB_LAYOUTS must follow the order of SYMBOL_COUNTS.
    for (int image = 0; CVELIconButton & button : m_counts) {
        m_tips.AddTool(&button, LoadString(IDS_FIRST_COUNT + image));
        button.InitBitmap(IDB_LAYOUTS, layoutPixels, image++);
        button.ShowWindow(m_settings.IsForTraders() ? SW_HIDE : SW_SHOWNA);
    }
    for (const auto& [id, shown] :
         {std::pair(IDC_FIRST_KIND, m_settings.firstKind), {IDC_SECOND_KIND, m_settings.secondKind}}) {
        // Each entry carries its kind as item data. OnApply reads that back, so neither the
        // caption nor the position in the box matters.
        for (const int kind : CSplitSettings::KINDS)
            Box(id).AddString(GetTickKindCaption(kind), kind);
        Box(id).SetCurSel(Box(id).FindItemData(shown));
    }
    ShowListName();
    ShowCount();
    FillFonts();
    return TRUE;
}

void CPagePP_Split_1::DoDataExchange(CDataExchange* exchange)
{
    for (int id = IDC_FIRST_COUNT; CVELIconButton & button : m_counts)
        DDX_Control(exchange, id++, button);
}

BOOL CPagePP_Split_1::OnApply()
{
    // A disabled box keeps its selection, so the second kind survives even while the page has a
    // single row.
    m_settings.firstKind = static_cast<int>(Box(IDC_FIRST_KIND).GetItemData(Box(IDC_FIRST_KIND).GetCurSel()));
    m_settings.secondKind = static_cast<int>(Box(IDC_SECOND_KIND).GetItemData(Box(IDC_SECOND_KIND).GetCurSel()));
    // An unchanged size is not set again, so that OK alone does not write a size into the font.
    if (const int size = ToInt(GetDlgItemText(IDC_FONT_SIZE)); size != m_settings.font.GetSize())
        m_settings.font.SetSize(size);
    // Turns the default face into an empty name, which FillFonts reads as the default. The
    // comparison uses GetDrawnFace because that is the name FillFonts selected in the box.
    const auto faceOf = [&](int id, FontKind kind) {
        const CString face = GetDlgItemText(id);
        return face == GetDrawnFace(CFontMgr2::GetDefaultFace(kind)) ? CString() : face;
    };
    m_settings.font.SetTextFace(faceOf(IDC_TEXT_FACE, FontKind::Text));
    m_settings.font.SetDigitFace(faceOf(IDC_DIGIT_FACE, FontKind::Digits));
    return TRUE;
}

void CPagePP_Split_1::OnChooseList()
{
    if (!DoSelectUI(GetStockMgr()->GetSymbolListMgr(), this, m_settings.list))
        return;
    // The old position belonged to the previous list.
    m_settings.base = 0;
    ShowListName();
}

void CPagePP_Split_1::OnCount(UINT button)
{
    // For example, button 1105 gives index 2 and so 4 symbols.
    m_settings.symbolCount = CSplitSettings::SYMBOL_COUNTS[button - IDC_FIRST_COUNT];
    m_settings.base = 0;
    ShowCount();
}

void CPagePP_Split_1::ShowListName()
{
    // The list may not be available; the name is then left blank.
    const auto list = GetStockMgr()->CreateStockList(m_settings.list);
    SetDlgItemText(IDC_LIST_NAME, list ? list->GetName() : "");
}

void CPagePP_Split_1::ShowCount()
{
    // Checks the button of the current count and clears the others.
    for (std::size_t index = 0; index < m_counts.size(); ++index)
        m_counts[index].SetCheck(CSplitSettings::SYMBOL_COUNTS[index] == m_settings.symbolCount);
    // On a page for traders BuildPage chooses the kinds itself. The second kind matters only with
    // two rows, that is, for 2 or 3 symbols.
    EnableDlgItem(IDC_FIRST_KIND, !m_settings.IsForTraders());
    EnableDlgItem(IDC_SECOND_KIND, m_settings.HasTwoRows());
}

void CPagePP_Split_1::FillFonts()
{
    for (const int size : CFontMgr2::SIZES)
        Box(IDC_FONT_SIZE).AddString(std::to_string(size), size);
    Box(IDC_FONT_SIZE).SetCurSel(Box(IDC_FONT_SIZE).FindItemData(m_settings.font.GetSize()));
    const std::tuple<int, FontKind, CString> faces[] = {
        {IDC_TEXT_FACE, FontKind::Text, m_settings.font.GetTextFace()},
        {IDC_DIGIT_FACE, FontKind::Digits, m_settings.font.GetDigitFace()},
    };
    for (const auto& [id, kind, own] : faces) {
        // Shows the face that is really drawn, for an own face as well as for the default.
        const CString shown = GetDrawnFace(own.empty() ? CFontMgr2::GetDefaultFace(kind) : own);
        for (cstr name : ListFontFaces())
            Box(id).AddString(name);
        Box(id).SetCurSel(Box(id).FindStringExact(-1, shown));
    }
}

}  // namespace

bool EditSplitSettings(CWnd* owner, CSplitSettings& settings)
{
    // Edits go to a copy, since the page changes some settings before the user has confirmed
    // anything.
    CSplitSettings edited = settings;
    CPagePP_Split_1 page(edited);
    CPropertySheet sheet(settings.IsForTraders() ? IDS_SPLIT_PAGE_FOR_TRADERS : IDS_SPLIT_PAGE, owner);
    sheet.AddPage(&page);
    if (sheet.DoModal() != IDOK)
        return false;
    settings = edited;
    return true;
}
