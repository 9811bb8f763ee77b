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

// Tab and Enter go to the page, because the dialog has no other controls. The dialog also gets clicks with the left
// button. Clicks with the right button go only to the dialog, unless Ctrl is held.
BOOL CTradeHostHtml::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_KEYDOWN && (message->wParam == VK_TAB || message->wParam == VK_RETURN)) {
        GetHtmlCtrl().SendMessage(WM_KEYDOWN, message->wParam, message->lParam);
        return TRUE;
    }
    const bool isDialogs =
        message->message >= WM_RBUTTONDOWN && message->message <= WM_RBUTTONDBLCLK && !IsKeyDown(VK_CONTROL);
    if (isDialogs || message->message == WM_LBUTTONDOWN)
        GetParent()->SendMessage(message->message, message->wParam, message->lParam);
    return isDialogs;
}
