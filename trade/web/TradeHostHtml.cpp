#include "trade/web/TradeHostHtml.h"

#include "trade/web/TradeWebLogin.h"

void CTradeHostHtml::Navigate(WebRequest request)
{
    const bool isPrivate = IsPrivateAddress(request.url);
    GetHtmlCtrl().AllowScripts(isPrivate ? request.url : CString());
    GetHtmlCtrl().Load(isPrivate ? std::move(request) : WebRequest{request.url});
}

// Handles "SIGNUSPAPER". The page also sends "UID", "ACCTYPE" and "SIGNDATA", which are not needed.
void CTradeHostHtml::SetValue(cstr name, cstr)
{
    if (!EqualsNoCase(name, "SIGNUSPAPER"))
        return;
    PostCall(GetSafeHwnd(), [this] {
        if (m_listener)
            m_listener->OnHostNotify("SignUsPaper", "");
    });
}

// Passes Tab and Enter to the page, which fills the dialog. The dialog is told of clicks, too. A click with the right
// button doesn't reach the page, unless Ctrl is held.
BOOL CTradeHostHtml::PreTranslateMessage(MSG* message)
{
    // At its end the page sends Tab to this window. Without the first condition it would get the key again, for ever.
    if (message->hwnd != m_hWnd && message->message == WM_KEYDOWN
        && (message->wParam == VK_TAB || message->wParam == VK_RETURN)) {
        GetHtmlCtrl().SendMessage(WM_KEYDOWN, message->wParam, message->lParam);
        return TRUE;
    }
    const bool isDialogs =
        message->message >= WM_RBUTTONDOWN && message->message <= WM_RBUTTONDBLCLK && !IsKeyDown(VK_CONTROL);
    if (isDialogs || message->message == WM_LBUTTONDOWN)
        GetParent()->SendMessage(message->message, message->wParam, message->lParam);
    return isDialogs || CHtmlViewWnd::PreTranslateMessage(message);
}
