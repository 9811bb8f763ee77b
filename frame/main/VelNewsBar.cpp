/*
 * Shows one news item in a floating window, with a row of buttons above the page. SetNewsItem
 * hands the item to the page, and the save, print and mail commands work on what the page holds.
 * Colours come from the style of the owner frame and the font size from the stored NewsFont
 * setting. ApplyLook passes both to the page again after a system colour change, a font command or
 * a printout.
 */
#include "frame/main/VelNewsBar.h"

#include "app/MainFrameInterface.h"
#include "app/settings/SysParam.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/drawing/DC.h"
#include "platform/windows/Monitors.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontSize.h"

namespace {

constexpr UINT IDS_NEWS = 44301;      // 新聞
constexpr UINT IDS_WEB_PAGE = 47348;  // 網頁
constexpr UINT IDS_FIRST_BUTTON = 47349;  // 另存新檔, 列印內文, 寄給朋友, 放大字型, 縮小字型, 預設字型, 關閉視窗
constexpr UINT IDC_PAGE = 9580;
constexpr int pictureWidth = 16;
constexpr int firstHeight = 360;       // pixels; enough for a text of a dozen lines
constexpr int mostScreenPercent = 35;  // of the screen's height, which leaves room for a table of quotes

// Takes the style as a parameter, so that OnPrint can ask for white without touching the frame's
// own style.
NewsPageLook LookIn(int style)
{
    const auto color = [style](int number) { return CColorSet::GetStyleColor(number, style); };
    return {color(Color::NewsContentBG), color(Color::Text), color(Color::SymbolIDText),
            CFontMgr2::GetDefaultFace(FontKind::Text), CFontSize(GetSysParam().NewsFont).GetSize()};
}

}  // namespace

const MessageMap CVelNewsBar::s_messages{&CVelDockBarBase::s_messages,
                                         {
                                             {WM_ERASEBKGND, &CVelNewsBar::OnEraseBkgnd},
                                             {WM_SYSCOLORCHANGE, &CVelNewsBar::ApplyLook},
                                             {Command{Save}, &CVelNewsBar::OnSave},
                                             {Command{Print}, &CVelNewsBar::OnPrint},
                                             {Command{Mail}, &CVelNewsBar::OnMail},
                                             {Command{LargerFont, DefaultFont}, &CVelNewsBar::OnFontSize},
                                             {Command{Close}, &CVelNewsBar::OnCloseButton},
                                         }};

BOOL CVelNewsBar::Create(CWnd* frame)
{
    if (!CreateBar(frame, LoadString(IDS_NEWS), 4.0 / 5, 2.0 / 3) || !m_page.Create(this, IDC_PAGE))
        return FALSE;
    // One index picks caption, command and icon: index 3 gives string 47352 and, for both command
    // and icon, LargerFont (9593). The strings must therefore keep the order of the enum.
    for (int index = 0; CXTButton & button : m_buttons) {
        button.Create(LoadString(IDS_FIRST_BUTTON + index), WS_CHILD | WS_VISIBLE, {}, this, Save + index);
        button.SetXButtonStyle(BS_XT_SEMIFLAT, FALSE);
        button.SetIconId(Save + index++);
    }
    // Replaces the size that CreateBar derived from its shares: the width fits the buttons
    // exactly. A work area 1040 pixels high allows 364, so the height is 360; one of 768 pixels
    // gives 268.
    const int width = std::ssize(m_buttons) * GetButtonWidth() + 2 * Measure::cellPadding;
    const int screenHeight = MonitorFromRect(frame->GetWindowRect()).workArea.Height();
    SetWindowPos(nullptr, 0, 0, width, std::min(firstHeight, screenHeight * mostScreenPercent / 100),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    m_page.m_onSymbolClicked = [this](cstr id) { GetMainFrame(this)->OpenSymbolPage(id, SymbolPage::Trend); };
    return TRUE;
}

void CVelNewsBar::SetNewsItem(NewsItemPtr item)
{
    // The title must be read before the item is moved into the page below.
    SetWindowText(item->title);
    ApplyLook();
    m_page.ShowNews(std::move(item));
    ShowClearOfOrders();
    // The bar appears without the focus, so the page has to ask for it.
    m_page.SetFocus();
}

BOOL CVelNewsBar::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || message->wParam != VK_ESCAPE)
        return CVelDockBarBase::PreTranslateMessage(message);
    SendMessage(WM_CLOSE);
    return TRUE;
}

BOOL CVelNewsBar::OnEraseBkgnd(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetTheme().panel);
    return TRUE;
}

void CVelNewsBar::OnSave()
{
    // Taken before the dialog runs its message loop, so the file holds the text that was shown
    // when the command came.
    const CString content = MakeNewsFile(*m_page.GetItem(), m_page.GetText());
    CFileDialog dialog(FALSE, "htm", ProposeFileName(m_page.GetItem()->title, "htm"), OFN_OVERWRITEPROMPT,
                       LoadString(IDS_WEB_PAGE) + " (*.htm)|*.htm||", this);
    if (!AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        return;
    const CString path = dialog.GetPathName();
    if (const Result<> saved = WriteFileAtomically(path + (EndsWithNoCase(path, ".htm") ? "" : ".htm"), content);
        !saved)
        ShowError(this, saved.error());
}

void CVelNewsBar::OnPrint()
{
    m_page.SetLook(LookIn(CColorSet::STYLE_WHITE));  // prints on a white background
    m_page.IEDefaultPrint();
    ApplyLook();
}

void CVelNewsBar::OnFontSize(UINT command)
{
    CFontSize font(GetSysParam().NewsFont);
    // Maps the command by its offset, so both sets of commands need the order larger, smaller,
    // default. The setting is stored before ApplyLook, which reads it.
    font.OnFontSizeCmd(CFontSize::ID_FONT_LARGER + command - LargerFont);
    GetSysParam().NewsFont = font.GetOwnSize();
    GetSysParam().Save();
    ApplyLook();
}

void CVelNewsBar::Arrange(const CRect& client)
{
    const int width = GetButtonWidth();
    for (int left = 0; CXTButton & button : m_buttons)
        button.MoveWindow(std::exchange(left, left + width), 0, width, Measure::control);
    m_page.MoveWindow({0, Measure::control, client.right, client.bottom});
}

int CVelNewsBar::GetButtonWidth() const
{
    // Measures the first caption for all buttons, since each has four characters. A text 64 pixels
    // wide gives 64 + 48 = 112.
    return GetFont()->GetTextExtent(LoadString(IDS_FIRST_BUTTON)).cx + 3 * pictureWidth;
}

void CVelNewsBar::ApplyLook()
{
    m_page.SetLook(LookIn(GetFrameColorSet(GetOwner())->GetStyle()));
}
