#include "frame/main/VelSectionBar.h"

#include "platform/resources/Resources.h"
#include "web/HtmlViewWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_TIME_SECTION = 7170;  // 控盤券商進出
constexpr UINT IDS_LOADING = 40000;      // 資料讀取中..
constexpr UINT IDS_SECTION_URL = 63527;
constexpr UINT IDC_PAGE = 9608;

// The web page in the bar. Its title becomes the caption of the bar.
class CSectionPage : public CHtmlViewWnd {
    void SetPageUrl(cstr, cstr title) override
    {
        GetParent()->SetWindowText(title.empty() ? LoadString(IDS_TIME_SECTION) : title);
    }
    void OnDocumentComplete(bool) override { SetPageUrl({}, GetHtmlCtrl().GetTitle()); }
};

}  // namespace

CString CVelSectionBar::MakeSectionUrl(cstr symbol, cstr firstDate, cstr lastDate)
{
    CString url = LoadString(IDS_SECTION_URL);
    url.Replace("[PELM.DATE1]", firstDate);
    url.Replace("[PELM.DATE2]", lastDate);
    return MakeWebRequest(url, symbol).url;
}

CVelSectionBar::CVelSectionBar()
    : m_page(std::make_unique<CSectionPage>())
{
}

CVelSectionBar::~CVelSectionBar() = default;

BOOL CVelSectionBar::Create(CWnd* frame)
{
    return CreateBar(frame, "", 4.0 / 5, 2.0 / 3) && m_page->CreateIn(*this, IDC_PAGE);
}

// Shows the bar before its page has loaded: the command would otherwise seem to do nothing while the server is slow or
// absent.
void CVelSectionBar::OpenSection(cstr symbol, cstr firstDate, cstr lastDate)
{
    ApplyCss();
    m_page->NavigateUrl("about:blank");
    m_page->NavigateUrl(MakeSectionUrl(symbol, firstDate, lastDate));
    SetWindowText(LoadString(IDS_LOADING));
    ShowClearOfOrders();
    m_page->SetFocus();
}

void CVelSectionBar::ApplyCss()
{
    m_page->UpdateCSS();
}

void CVelSectionBar::Arrange(const CRect& client)
{
    m_page->MoveWindow(client);
}

void CVelSectionBar::OnDockFrameClose()
{
    m_page->NavigateUrl("about:blank");
}
