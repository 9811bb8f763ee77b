#include "trade/web/TradeHostHtml.h"

#include "trade/web/TradeWebLogin.h"

void CTradeHostHtml::Navigate(WebRequest request)
{
    const bool isPrivate = IsPrivateAddress(request.url);
    GetHtmlCtrl().AllowScripts(isPrivate ? request.url : CString());
    GetHtmlCtrl().Load(isPrivate ? std::move(request) : WebRequest{request.url});
}

// Pages also hand over "UID", "ACCTYPE" and "SIGNDATA", which nothing here needs.
void CTradeHostHtml::SetValue(cstr name, cstr)
{
    if (!EqualsNoCase(name, "SIGNUSPAPER"))
        return;
    PostCall(GetSafeHwnd(), [this] {
        if (m_listener)
            m_listener->OnHostNotify("SignUsPaper", "");
    });
}

// The dialog hears the left button too; the right one is the dialog's alone, unless Ctrl is held. The keys that would
// lead through the dialog lead through its page, since there is nothing else.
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
