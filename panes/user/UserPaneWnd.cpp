#include "modules/login/LoginTypes.h"
#include "pages/model/PageData.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/user/UserHtmlSinkEx.h"
#include "panes/user/UserPaneModeData.h"
#include "ui/html/PageTitle.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 21950;  // 一般
constexpr UINT IDS_WEB_ADDRESS = 46811;   // 輸入網頁路徑:
constexpr UINT IDS_SHOW_SCROLL = 46812;   // 顯示捲軸
constexpr UINT IDC_VIEW = 9650;

// A pane with a web page. The content server's are loaded again whenever the user chooses the pane's tab, but not if
// only the whole page of panes was hidden, or if the user comes back to it.
class CUserPaneWnd : public CPaneWnd {
public:
    void InitialUpdate() override
    {
        if (!m_view && ReturnToWebPage())
            return CPaneWnd::InitialUpdate();
        const auto* split = FindAncestor<CPageSplitWnd>();
        if (!m_view) {
            m_view = MakeView(split ? split->GetPage().Content : CString());
            m_view->CreateIn(*this, IDC_VIEW);
            m_view->SetLinkAddrs(split ? split->GetPage().WLinkAddrs : CString());
        }
        CPaneWnd::InitialUpdate();
        ShowLink();
    }

    void SetTabActive(BOOL) override
    {
        const bool isLeft = GetPaneFrame() && GetPaneFrame()->GetActivePaneWnd() != this;
        // A page of another site goes on behind another tab: it may wait for a payment's answer.
        if (std::exchange(m_wasLeft, isLeft) != isLeft && ForeignHostOf(m_view->GetHtmlCtrl().GetUrl()).empty())
            isLeft ? m_view->NavigateUrl("about:blank") : ShowLink();
    }

    void OnViewVisible(BOOL shown) override { m_view->OnViewShown(shown); }
    BOOL PrepareClose() override
    {
        KeepWebPage();
        return CPaneWnd::PrepareClose();
    }
    BOOL CanGoBack() const override { return m_view && m_view->CanGoBack(); }
    void GoBack() override { m_view->GoBack(); }
    std::shared_ptr<IPrintable> MakePrintout() override
    {
        return m_view ? m_view->GetHtmlCtrl().MakePrintout() : nullptr;
    }

    BOOL CopyToClipboard() override
    {
        if (!m_view || !m_view->GetHtmlCtrl().HasSelection())
            return FALSE;
        m_view->GetHtmlCtrl().Copy();
        return TRUE;
    }

    int OnSyncCommand(int key) override { return m_view && m_view->PreviewKey(static_cast<UINT>(key)); }

    void ApplyModeData(CModeData* edited) override
    {
        const CString address = GetSettings<CUserPaneModeData>().m_linkAddr;
        CPaneWnd::ApplyModeData(edited);
        if (!m_view)
            return;
        CVELHtmlCtrl& page = m_view->GetHtmlCtrl();
        // A page of another site stays unless it gets another address: it may wait for a payment's answer.
        if (GetSettings<CUserPaneModeData>().m_linkAddr != address || ForeignHostOf(page.GetUrl()).empty())
            page.AskToLeave([view = m_view.get()] { view->NavigateToLink(); });  // this pane may be gone by then
        page.SetScroll(GetSettings<CUserPaneModeData>().m_showScroll);
    }

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize()
    {
        if (m_view)
            m_view->MoveWindow(GetClientRect());
    }

    void OnAskUsedTabs(WPARAM tabs, LPARAM)
    {
        if (m_view && m_view->IsUsed() && !ForeignHostOf(m_view->GetHtmlCtrl().GetUrl()).empty())
            FromParam<std::set<int>>(tabs)->insert(GetPaneData()->partId);
    }

    void OnSetFocus()
    {
        if (m_view)
            m_view->SetFocus();
    }

    void OnLoginEvent(int kind, const VELS_NOTIFY* notice)
    {
        if (m_view && kind == VelsNotify::Call && notice->code == VelsCall::SymbolListsChanged)
            m_view->FireEvent("OnUserListChange");
    }

    std::shared_ptr<CUserHtmlSink> MakeView(cstr content)
    {
        using Market = CUserHtmlSinkEx::Market;
        if (!content.Contains("Warrant"))
            return std::make_shared<CUserHtmlSink>();
        return std::make_shared<CUserHtmlSinkEx>(content.Contains("Warrant_HK") ? Market::HongKong : Market::Taiwan);
    }

    // Keeps a page of another site as it is for the way back: the user may have filled in half a form. Pages of the
    // content server speak to their pane, and are loaded again.
    void KeepWebPage()
    {
        const auto* view = FindAncestor<CvelView>();
        if (!view || !m_view || !m_view->GetHtmlCtrl().RunsScripts()
            || ForeignHostOf(m_view->GetHtmlCtrl().GetUrl()).empty())
            return;
        const CNavMgr& history = view->GetDocument()->GetHistory();
        // At the same step, only this pane is closed, or the work-space, unless another window has arranged the panes.
        const bool isArrangedAnew = view->GetDocument()->WhoOpens() == SymbolChange::By::Itself;
        if (history.FindOffset(m_visit).value_or(0) == 0 && !isArrangedAnew)
            return;
        const std::shared_ptr<CUserHtmlSink> left = std::exchange(m_view, nullptr);
        left->GoOutOfSight();
        m_visit->leftWindows[GetPaneData()->partId] = left;
        // Each web page takes some 30 MB, so only those that were left last stay, and those that the user has used.
        const auto isDropped = [](const auto& left) {
            return !static_cast<const CUserHtmlSink&>(*left.second).IsUsed();
        };
        for (int step = 1; step < CNavMgr::CAPACITY; ++step) {
            for (CNavRecord* const visit : {history.GetRecord(step), history.GetRecord(-step)}) {
                if (visit && visit != m_visit)
                    std::erase_if(visit->leftWindows, isDropped);
            }
        }
    }

    // Shows the page that KeepWebPage has kept, or the text that tells of its end: its form may have taken effect.
    // False: there is none.
    bool ReturnToWebPage()
    {
        const auto* view = FindAncestor<CvelView>();
        m_visit = view ? view->GetDocument()->GetHistory().GetRecord() : nullptr;
        if (!m_visit)
            return false;
        const auto left = m_visit->leftWindows.extract(GetPaneData()->partId);
        if (!left)
            return false;
        m_view = std::static_pointer_cast<CUserHtmlSink>(left.mapped());
        m_view->ReturnTo(*this);
        return true;
    }

    void ShowLink()
    {
        m_view->GetHtmlCtrl().SetScroll(GetSettings<CUserPaneModeData>().m_showScroll);
        m_view->NavigateToLink();
    }

    std::shared_ptr<CUserHtmlSink> m_view;  // the web page; null until the pane is first shown
    CNavRecord* m_visit = nullptr;          // the step of the history that shows this pane
    bool m_wasLeft = false;
};

const MessageMap CUserPaneWnd::s_messages{&CPaneWnd::s_messages,
                                          {
                                              {WM_SIZE, &CUserPaneWnd::OnSize},
                                              {WM_SETFOCUS, &CUserPaneWnd::OnSetFocus},
                                              {WM_LOGIN_EVENT, &CUserPaneWnd::OnLoginEvent},
                                              {WM_ASK_USED_TABS, &CUserPaneWnd::OnAskUsedTabs},
                                          }};

std::vector<SettingsPage> UserPages()
{
    return {{IDS_PAGE_GENERAL,
             {TextField(IDS_WEB_ADDRESS, &CUserPaneModeData::m_linkAddr),
              CheckField(IDS_SHOW_SCROLL, &CUserPaneModeData::m_showScroll)}}};
}

constexpr UINT IDS_WINDOW_TYPE = 36014;  // 自訂內容
const WindowType<CUserPaneModeData, CUserPaneWnd> windowType(IDS_WINDOW_TYPE, {.hasFont = false});
const SettingsSheet sheet{PaneMode::User, UserPages};

}  // namespace
