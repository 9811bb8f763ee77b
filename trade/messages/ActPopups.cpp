/*
 * Builds the popups for order reports and decides which of them are open. Show appends a report to
 * m_told; a success opens at once, while a failure opens through a posted call that gives the one
 * failure popup to the newest failure and lets older ones wait. Clicks, closed popups and settled
 * orders arrive as messages and take entries out of m_told, after which CloseUp can open the next
 * waiting failure. An entry owns its popup, so erasing the entry deletes the popup.
 */
#include "trade/messages/ActPopups.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "trade/messages/ReportRecords.h"

namespace {

constexpr UINT IDS_DETAIL = 37238;     // [ 詳細 ]
constexpr UINT IDS_CLOSE_ALL = 37240;  // 關閉全部
constexpr UINT IDS_AND_MORE = 37241;   //  (另有 %d 筆)

// The links and the cross of a popup carry these ids, by which OnActPopupNotify tells the clicks
// apart.
constexpr UINT closeAllItem = 6698, detailItem = 6701, closeItem = 6702;
constexpr int usualWidth = 300, headHeight = 22, edge = 5, padding = 7;
constexpr int statusPixels = 18;
// Bytes in Big5. A popup with a longer status might find no room on the screen; its detail text has the whole status.
constexpr int longestStatus = 160;
constexpr UINT stayMs = 5000, fadeMs = 500;
constexpr int alpha = 242;

// The colour of failures. One is enough, because popups have a light background in every colour style.
constexpr COLORREF failureInk = RGB(176, 0, 150);

struct SideColors {
    COLORREF ground, ink;
};

SideColors ColorsOf(char side)
{
    switch (side) {
    case NyT_BS::Buy: return {RGB(254, 244, 244), RGB(200, 30, 30)};
    case NyT_BS::Sell: return {RGB(225, 244, 253), RGB(39, 92, 200)};
    default: return {RGB(236, 233, 217), Theme::noticeInk};
    }
}

// Returns a width at which `detail` fits on two lines. An order for two options names two symbols, and a third line
// would make the popup too tall.
int WidthFor(cstr detail)
{
    // Lets the first line break early without pushing text onto a third. A detail of 560 pixels
    // gives 560 / 2 + 40 + 24 = 344, which leaves 320 for each line; up to 472 pixels the usual
    // width of 300 is enough.
    constexpr int lostAtLineEnd = 40;
    return std::max(usualWidth, GetThemeFont().GetTextWidth(detail) / 2 + lostAtLineEnd + 2 * (edge + padding));
}

std::unique_ptr<CXTPPopupControl> MakePopup(const COrder& report, std::ptrdiff_t waiting)
{
    using enum CXTPPopupItem::Kind;
    constexpr int left = edge + padding, linkWidth = 70, closerWidth = 20;
    constexpr UINT oneLine = DT_SINGLELINE | DT_VCENTER;
    ActReportContent content = GetReportContent(report);
    // Shortened before anything is measured, so that the popup's height fits the text that is
    // really shown.
    content.status = GetShortText(content.status, longestStatus);
    CString title = GetReportTitle(report) + " ";
    // After a restart or a lost line the popups can be about an earlier day.
    if (report.updateTime.GetDate() < NyDGetServerDate())
        title += report.updateTime.Format("%m/%d ");
    title += content.time;
    if (waiting > 0)
        title += Format(LoadString(IDS_AND_MORE), waiting);
    // Measured in bold because the title is drawn in bold; the normal weight could give too small
    // a width for its single line.
    const int titleWidth = GetThemeFont().WithWeight(FW_BOLD).GetTextWidth(title);
    // The title line may need more room than the detail. A title of 200 pixels needs 12 + 200 + 7
    // + 70 + 20 + 5 = 314, which leaves its item 207 pixels: the text and the padding.
    const int width = std::max(WidthFor(content.detail), left + titleWidth + padding + linkWidth + closerWidth + edge);
    const int right = width - left;
    const SideColors colors = ColorsOf(report.GetNetSide());
    const COLORREF statusInk = HasFailed(report) ? failureInk : colors.ink;
    auto popup = std::make_unique<CXTPPopupControl>();

    // Kept in a variable because its rectangle is set only at the end, when the heights of the
    // texts are known.
    CXTPPopupItem* const sheet = popup->AddItem({.backgroundColor = colors.ground, .borderColor = RGB(172, 168, 153)});
    const CRect closer(width - edge - closerWidth, 3, width - edge, headHeight - 2);
    popup->AddItem({.rect = {left, 0, closer.left - linkWidth, headHeight},
                    .caption = title,
                    .bold = true,
                    .textFormat = oneLine});
    popup->AddItem({.rect = {closer.left - linkWidth, 0, closer.left, headHeight},
                    .caption = LoadString(IDS_CLOSE_ALL),
                    .kind = Link,
                    .id = closeAllItem,
                    .textFormat = oneLine});
    popup->AddItem({.rect = closer, .kind = CloseButton, .id = closeItem});

    // The account's line shares its row with the detail link, so its text must wrap before this
    // width.
    const int detailWidth = GetThemeFont().GetTextWidth(LoadString(IDS_DETAIL)) + Measure::cellPadding;
    int top = headHeight;
    for (const CString* text : {&content.status, &content.account, &content.detail}) {
        // Compares addresses and not contents, so two texts that happen to be equal still get
        // their own formats.
        const bool isStatus = text == &content.status, isAccount = text == &content.account;
        const int end = isAccount ? right - detailWidth : right;
        CDC dc;
        // Has to match the font settings of the item added below, or the measured height would not
        // fit the drawn text.
        dc.SetFont(isStatus ? CFont(FACE_INTERFACE, statusPixels).WithWeight(FW_BOLD) : GetThemeFont());
        // Starts without height: DT_CALCRECT draws nothing and moves the bottom down to fit the
        // wrapped text. It may move the right side too, which is why the item below takes `end`.
        CRect rect(left, top, end, top);
        dc.DrawText(*text, &rect, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
        popup->AddItem({.rect = {left, top, end, rect.bottom},
                        .caption = *text,
                        .bold = isStatus,
                        .fontPixels = isStatus ? statusPixels : 0,
                        .textColor = isStatus ? statusInk : Theme::noticeInk});
        if (isAccount)
            popup->AddItem({.rect = {right - detailWidth, top, right, rect.bottom},
                            .caption = LoadString(IDS_DETAIL),
                            .kind = Link,
                            .id = detailItem,
                            .textFormat = oneLine | DT_RIGHT});
        top = rect.bottom;
    }

    const int height = top + edge + Measure::cellPadding;
    sheet->rect = {edge, headHeight, width - edge, height - edge};
    popup->SetPopupSize({width, height});
    popup->SetTransparency(alpha);
    popup->SetAnimateDelay(fadeMs);
    return popup;
}

}  // namespace

const MessageMap CActPopups::s_messages{&CWnd::s_messages,
                                        {
                                            {XTPWM_POPUPCONTROL_NOTIFY, &CActPopups::OnActPopupNotify},
                                            {WM_ORDERS_SETTLED, &CActPopups::OnOrdersSettled},
                                            {WM_OTHER_TRADE_USER, &CActPopups::CloseAll},
                                        }};

CActPopups::CActPopups(std::function<void(const COrder&)> showDetail)
    : m_showDetail(std::move(showDetail))
{
    // The window must exist first, because its handle is what gets registered in the next line.
    CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

CActPopups::~CActPopups()
{
    // Done in the body, where m_hWnd is still the registered handle; the base class is destroyed
    // afterwards.
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CActPopups::Show(const COrder& report, bool closesItself)
{
    // The entry is stored before it has a popup. Open relies on that, because it counts the entry
    // among the waiting ones.
    m_told.push_back({nullptr, report, closesItself});
    if (HasFailed(report))
        // ShowNewestFailure is posted, so that it opens only the newest of several failures that arrive together.
        PostCall(m_hWnd, [this] { ShowNewestFailure(); });
    else
        Open(m_told.back());
}

// If failures A, B and C arrive together, three calls are posted. The first opens C and announces
// 2 others; the next two find that C has its popup and return. If the failures were removed in the
// meantime, nothing is found and nothing opens.
void CActPopups::ShowNewestFailure()
{
    const auto hasFailed = [](const Told& told) { return HasFailed(told.report); };
    const auto newest = std::find_if(m_told.rbegin(), m_told.rend(), hasFailed);
    if (newest == m_told.rend() || newest->popup)
        return;
    // Must come before Open. An earlier failure whose popup is reset stays in m_told and so is
    // counted as waiting.
    for (Told& earlier : m_told) {
        if (hasFailed(earlier))
            earlier.popup.reset();
    }
    Open(*newest);
}

void CActPopups::Open(Told& told)
{
    const bool hasFailed = HasFailed(told.report);
    // Subtracts the entry that is being opened, which has no popup yet. The others counted are
    // failures, because Show opens a success immediately.
    const auto waiting = std::ranges::count_if(m_told, &Told::IsWaiting) - 1;
    told.popup = MakePopup(told.report, hasFailed ? waiting : 0);
    told.popup->SetShowDelay(told.closesItself ? stayMs : 0);
    ShowPopupInCorner(*told.popup, this, hasFailed ? PopupRank::Stays : PopupRank::GivesWay);
}

void CActPopups::CloseUp()
{
    const auto next = std::find_if(m_told.rbegin(), m_told.rend(), std::mem_fn(&Told::IsWaiting));
    // Tests for failure as well as for a popup, since open successes must not hold back a waiting
    // failure.
    const auto isShownFailure = [](const Told& told) { return told.popup && HasFailed(told.report); };
    if (next != m_told.rend() && std::ranges::none_of(m_told, isShownFailure))
        Open(*next);
}

// Closes the popups that said "no answer yet" or "not sent" about these orders, because their outcome is known now.
void CActPopups::OnOrdersSettled(const OrderArray* orders)
{
    std::erase_if(m_told, [&](const Told& told) {
        const COrder& report = told.report;
        // Some brokers begin the OIDs anew for each product.
        const auto idOf = [](const COrder& order) {
            return std::tie(order.accountId, order.prodId, order.oid, order.vol, order.price);
        };
        const auto isOfIt = [&](const COrder* order) {
            // Without an OID only the cid can identify the order. With one, all the fields in idOf
            // must agree, so the same OID under another prodId closes nothing.
            return report.oid.empty() ? report.cid == order->cid : idOf(report) == idOf(*order);
        };
        // A refusal is already an outcome, so its popup stays until it is closed, and so do those
        // of successes.
        const bool mayFollow = HasFailed(report) && report.sendState != SendState::Refused;
        return mayFollow && std::ranges::any_of(*orders, isOfIt);
    });
    CloseUp();
}

// The entries in m_told still own these popups, so use the pointers before an entry is erased or
// loses its popup.
std::vector<CXTPPopupControl*> CActPopups::GetShown() const
{
    std::vector<CXTPPopupControl*> popups;
    for (const Told& told : m_told) {
        if (told.popup)
            popups.push_back(told.popup.get());
    }
    return popups;
}

// Closes the popup, but deletes it later: it is still running the code that sent this notification.
void CActPopups::OnActPopupNotify(WPARAM code, LPARAM subject)
{
    // Other changes of state also post this call, but the test for the closed state makes it
    // harmless then. One pass removes every popup that has closed by that time.
    if (code == XTP_PCN_STATECHANGED) {
        return void(PostCall(m_hWnd, [this] {
            std::erase_if(m_told, [](const Told& told) {
                return told.popup && told.popup->GetPopupState() == xtpPopupStateClosed;
            });
            CloseUp();
        }));
    }
    const CXTPPopupItem& item = *FromParam<const CXTPPopupItem>(subject);
    // Waiting failures have to go first; otherwise CloseUp would open the next one as soon as the
    // shown popup closes.
    if (item.id == closeAllItem)
        std::erase_if(m_told, std::mem_fn(&Told::IsWaiting));
    for (const Told& told : m_told) {
        const bool isClicked = told.popup.get() == item.popup;
        // Captures a copy of the report, because the entry may be erased before the posted call
        // runs.
        if (isClicked && item.id == detailItem)
            PostCall(m_hWnd, [this, report = told.report] { m_showDetail(report); });
        // Any item clicked in a popup closes it, the detail link included. The entry itself goes
        // later, when the change of state is reported.
        if (told.popup && (isClicked || item.id == closeAllItem))
            PostCall(told.popup->m_hWnd, [popup = told.popup.get()] { popup->Close(); });
    }
}
