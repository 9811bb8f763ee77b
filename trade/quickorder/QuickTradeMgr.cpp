/*
 * Opens quick order windows in numbered slots, where a slot, its window and its settings share one
 * index, and hands them orders from elsewhere in the program. The first opening after a login
 * loads the user's settings and shows the risk warning; CloseAll saves those settings, then
 * forgets the files and the consent. The windows write into m_settings by reference and report
 * through Keeper, which saves the whole set. A closed window's object stays in its slot until the
 * slot is used again, so GetDialog, not the pointer, tells whether a window is open.
 */
#include "trade/quickorder/QuickTradeMgr.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/frame/OrderEntry.h"

namespace {

constexpr UINT IDS_TOUCH_ORDERS_GO_ON = 38893;  // 已有觸價條件單在洗價中，關閉閃電下單洗價會繼續進行。...
constexpr UINT IDS_ALL_ARE_OPEN = 22616;  // 閃電下單最多可開啟 %d 個視窗

const CTradeWindows::Registration<CQuickTradeMgr> registration{TradeWindowKind::QuickTrade};

bool IsLoggedInToBroker()
{
    return DealMgr()->TradeConnState() == ConnState::In;
}

}  // namespace

bool CQuickTradeMgr::OpenQuickTrade(CWnd& parent)
{
    if (!IsLoggedInToBroker())
        return false;
    if (!m_files) {
        m_files = QuickTradeFiles::OfTradeUser();
        m_settings = m_files->Load();
    }
    const CRect over = parent.GetWindowRect();
    if (!m_hasAcceptedRisks) {
        // The question serves messages, so this object, the parent or the login may be gone
        // afterwards. These local copies let the condition below find that out before a member is
        // touched.
        const HWND alive = m_touchOrders.m_hWnd, owner = parent.m_hWnd;
        const CString user = TradeHub()->GetTradeUser();
        if (!CQuickTradeDlg4::ShowMsg(parent, m_settings[0].keyEnable) || !IsWindow(alive) || !IsWindow(owner)
            || !IsLoggedInToBroker() || TradeHub()->GetTradeUser() != user)
            return false;
        // Set before the repeated call, which would otherwise show the warning again.
        m_hasAcceptedRisks = true;
        // Begins again, because the user may have logged in anew while the question was open.
        return OpenQuickTrade(parent);
    }
    for (int index = 0; index < std::ssize(m_dialogs); ++index) {
        if (GetDialog(index))
            continue;
        const bool isNew = m_settings[index].lastProdId.empty();
        // Read before the old object is replaced below.
        const auto closedAt = m_dialogs[index] ? m_dialogs[index]->GetClosedAt() : CDealHelper::Time();
        const std::vector<CQuickTradeDlg4*> others = GetOpenDialogs();
        m_dialogs[index] =
            std::make_unique<CQuickTradeDlg4>(index + 1, m_settings[index], m_touchOrders, static_cast<Keeper&>(*this));
        if (!m_dialogs[index]->Open(GetFrameMgr() ? &GetFrameMgr()->GetManagerWindow() : &parent, over, others))
            return false;
        // A window used for the first time gets the product and account that the user is looking at. Later it keeps its
        // product, but gets the account that he has chosen meanwhile. Otherwise a click would order on the old account.
        const auto* entry = dynamic_cast<const COrderEntry*>(GetOrderEntry(&parent));
        const COrder chosen = entry ? entry->GetChosenOrder(closedAt) : COrder();
        // A slot that last showed A ignores a chosen B, but takes a chosen A.
        if (!chosen.prodId.empty() && (isNew || chosen.prodId == m_settings[index].lastProdId))
            m_dialogs[index]->AcceptOrder(chosen);
        return true;
    }
    velShowMessage(&parent, IDS_ALL_ARE_OPEN, MB_ICONINFORMATION, m_dialogs.size());
    return false;
}

bool CQuickTradeMgr::RouteOrderToQuickTrade(const COrder& order, CWnd& parent)
{
    UINT pageId = 0;
    // Opening a window stands last, so that a refused order opens none.
    if (!QTBarCtxHelper::GetQTBarCtx4(order.dealType, pageId) || order.IsOddLot()
        || order.tradeType == NyT_TT::FixedPrice || order.HasEnded()
        || (GetOpenDialogs().empty() && !OpenQuickTrade(parent)))
        return false;
    // Counting, unlike any_of, doesn't stop at the first window that accepts.
    return std::ranges::count_if(GetOpenDialogs(), [&](CQuickTradeDlg4* dialog) { return dialog->AcceptOrder(order); })
           > 0;
}

CQuickTradeDlg4* CQuickTradeMgr::GetDialog(int index) const
{
    return HandleOf(m_dialogs[index].get()) ? m_dialogs[index].get() : nullptr;
}

void CQuickTradeMgr::Open(IMainFrame& frame)
{
    OpenQuickTrade(frame.GetFrameWindow());
}

bool CQuickTradeMgr::TakeOrder(const COrder& order, IMainFrame& frame)
{
    return RouteOrderToQuickTrade(order, frame.GetFrameWindow());
}

void CQuickTradeMgr::OnTradeAccounts(cstr tsid, TradeAccounts news)
{
    if (news == TradeAccounts::Gone && EqualsNoCase(tsid, DealMgr()->GetActServiceTSID()))
        CloseAll();
}

void CQuickTradeMgr::OnQuickTradeSettingsChanged(const CQTModeData4& settings)
{
    for (CQTModeData4& other : m_settings) {
        if (&other != &settings)
            other.CopySharedFrom(settings);
    }
    // The window that was edited is among these; it relies on this call to show its own changes.
    for (CQuickTradeDlg4* dialog : GetOpenDialogs())
        dialog->ApplySharedSettings();
    m_files->Save(m_settings);
}

void CQuickTradeMgr::OnQuickTradeClosed()
{
    m_files->Save(m_settings);
    // Posted, so that the message box doesn't hold up the closing window's handler.
    if (GetOpenDialogs().empty() && m_touchOrders.GetTaskCount() > 0)
        PostCall(m_touchOrders.m_hWnd, [] { ShowMessageBoxById(nullptr, IDS_TOUCH_ORDERS_GO_ON); });
}

std::vector<CQuickTradeDlg4*> CQuickTradeMgr::GetOpenDialogs() const
{
    std::vector<CQuickTradeDlg4*> open;
    for (int index = 0; index < std::ssize(m_dialogs); ++index) {
        if (CQuickTradeDlg4* dialog = GetDialog(index))
            open.push_back(dialog);
    }
    return open;
}

// Closes all windows after a logout. The next user has his own settings, and is shown the warning about risks again.
void CQuickTradeMgr::CloseAll()
{
    // Destroying a window stores its state in m_settings, so the save must follow.
    for (CQuickTradeDlg4* dialog : GetOpenDialogs())
        dialog->DestroyWindow();
    // Emptying m_files makes a second call, as from the destructor after a logout, save nothing.
    if (const auto files = std::exchange(m_files, std::nullopt))
        files->Save(m_settings);
    m_hasAcceptedRisks = false;
}
