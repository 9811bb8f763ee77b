#include "trade/quickorder/QuickBarWnd4.h"

#include "modules/trade/logic/DealMgr.h"
#include "platform/windows/SeenPicture.h"
#include "trade/quickorder/QuickTradeInterface4.h"
#include "trade/quickorder/settings/QTModeData4.h"
#include "ui/trade/bars/FormControls.h"

namespace {

CString AccountOf(const CQuickBarBase4& page)
{
    AccInfo account;
    page.GetAccount(&account);
    return account.accountId;
}

// Chooses the account on `page`, too, if it is listed there: futures and options are traded with the same accounts.
void TakeAccount(CQuickBarBase4& page, cstr accountId)
{
    CDealHelper& deal = page.GetDealHelper();
    if (std::ranges::count(deal.GetAccounts(), accountId, &AccInfo::accountId) > 0)
        deal.BorrowAccount(accountId);
}

}  // namespace

const MessageMap CQuickBarWnd4::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_CREATE, &CQuickBarWnd4::OnCreate},
                                               {WM_SIZE, &CQuickBarWnd4::OnSize},
                                               {WM_MOUSEACTIVATE, &CQuickBarWnd4::OnMouseActivate},
                                               {CQuickBarBase4::WM_QUICK_CHOICE, &CQuickBarWnd4::OnChoice},
                                               {CQuickBarBase4::WM_QUICK_SIDE_BAR, &CQuickBarWnd4::OnSideBar},
                                               {CQuickBarBase4::WM_QUICK_FOCUS, &CQuickBarWnd4::OnFocusBack},
                                           }};

CQuickBarWnd4::CQuickBarWnd4(CQuickTradeInterface4& host, CQTModeData4& settings)
    : m_host(host)
    , m_settings(settings)
{
}

std::optional<AccInfo> CQuickBarWnd4::GetAccount() const
{
    AccInfo account;
    return m_page->GetAccount(&account) ? std::optional(account) : std::nullopt;
}

int CQuickBarWnd4::GetPageWidth() const
{
    if (!m_page)
        return 0;
    return m_page->GetShowReportWidth(m_settings.fontSize, m_settings.mitEnable)
           * (100 - m_settings.GetSideBarPercent()) / 100;
}

void CQuickBarWnd4::ShowSymbolForKind(int dealType, cstr symbol)
{
    const CQuickBarBase4* const before = m_page;
    if (!SelectPage(dealType))
        return;
    if (m_page != before)
        m_page->Clear();  // drops the quantity of the page's last product, which may be the same one
    m_page->SetSymbol(symbol);
}

void CQuickBarWnd4::ChooseAccount(cstr accountId)
{
    m_settings.lastAccount = accountId;
    for (const auto& [dealType, page] : m_pages)
        TakeAccount(*page, accountId);
}

void CQuickBarWnd4::LayoutPage()
{
    if (!m_page)
        return;
    CUIntArray volumes;
    volumes.assign(m_settings.volList.begin(), m_settings.volList.end());
    m_page->SetVolArray(volumes);
    m_page->MoveWindow(GetClientRect());
    m_page->ChangeFontAndShowHide(m_settings.sideBar, m_settings.fontSize, m_settings.mitEnable);
    m_page->LeaveKeysToLadder(m_settings.keyEnable);
}

void CQuickBarWnd4::SaveChoices()
{
    const CQuickBarBase4::Choices choices = m_page->SaveChoices();
    m_settings.lastVol = choices.volume;
    m_settings.lastOffset = choices.offset;
    m_settings.lastCond = choices.condition;
    m_settings.lastTT = choices.tradeType;
    m_settings.lastOT = choices.orderType;
}

void CQuickBarWnd4::RestoreChoices()
{
    m_page->RestoreChoices(
        {m_settings.lastVol, m_settings.lastOffset, m_settings.lastCond, m_settings.lastTT, m_settings.lastOT});
}

void CQuickBarWnd4::NotifyLogin()
{
    for (const auto& [dealType, page] : m_pages)
        page->GetDealHelper().EnableDeal({}, DealMgr()->TradeConnState() == ConnState::In);
}

int CQuickBarWnd4::OnCreate(CREATESTRUCT*)
{
    return SelectPage(NyT_DEAL::Securities) ? 0 : -1;
}

// Enters a typed code before the mouse press takes effect, because a quantity or term that is pressed belongs to the
// new code. If the code switches to another page, the press only chooses a quantity or sets the focus there.
int CQuickBarWnd4::OnMouseActivate(CWnd* topLevel, UINT hitTest, UINT message)
{
    const int answer = CWnd::OnMouseActivate(topLevel, hitTest, message);
    const CWnd* pressed = WindowFromPoint(GetCursorPos());
    const int id = pressed ? pressed->GetDlgCtrlID() : 0;
    if (id == FormControl::Symbol || id == FormControl::Search)
        return answer;
    const bool isQuantity = id >= FormControl::FirstQuickQuantity && id <= FormControl::LastQuickQuantity;
    const CQuickBarBase4* const before = m_page;
    if (!m_page->TakeCode() || m_page == before)
        return answer;
    if (isQuantity)
        m_page->OnDigitKey(id - FormControl::FirstQuickQuantity + 1);
    else if (id == FormControl::Quantity)
        m_page->GotoDlgCtrl(m_page->GetDlgItem(id));
    else
        DropPress(*m_page);
    return MA_ACTIVATEANDEAT;
}

void CQuickBarWnd4::OnChoice(WPARAM choice, LPARAM)
{
    int dealType = 0;
    if (choice == CQuickBarBase4::AccountChosen) {
        ChooseAccount(AccountOf(*m_page));
        m_host.RefreshAll();
    } else {
        m_host.ChangeSymbol(m_page->GetSymbol(dealType));
    }
    m_host.FocusLadderInKeyMode();
}

void CQuickBarWnd4::OnSideBar()
{
    m_host.ToggleSideBar();
    m_host.FocusLadderInKeyMode();
}

void CQuickBarWnd4::OnFocusBack()
{
    m_host.FocusLadderInKeyMode();
}

bool CQuickBarWnd4::SelectPage(int dealType)
{
    if (!m_pages.contains(dealType)) {
        UINT contextId = 0;
        const CRuntimeClass* pageClass = QTBarCtxHelper::GetQTBarCtx4(dealType, contextId);
        std::unique_ptr<CQuickBarBase4> page = pageClass ? pageClass->CreateObject<CQuickBarBase4>() : nullptr;
        if (!page || !page->CtxCreate(contextId, this))
            return false;
        TakeAccount(*page, m_settings.lastAccount);
        for (const auto& [otherType, other] : m_pages) {
            page->GetDealHelper().ShareChoice(other->GetDealHelper());
            TakeAccount(*page, other->GetDealHelper().GetAccountChosenSince({}));
        }
        m_pages[dealType] = std::move(page);
    }
    CQuickBarBase4* const before = std::exchange(m_page, m_pages[dealType].get());
    const bool hadKeys = before && before != m_page && before->IsChild(GetFocus());
    if (before && before != m_page)
        before->ShowWindow(SW_HIDE);
    LayoutPage();
    m_page->ShowWindow(SW_SHOW);
    if (hadKeys)
        // The page with the focus is hidden now, so the symbol field of the new page gets the focus.
        m_page->GotoDlgCtrl(m_page->GetDlgItem(FormControl::Symbol));
    return true;
}
