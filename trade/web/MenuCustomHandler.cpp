#include "trade/web/MenuCustomHandler.h"

#include "app/UrlMacros.h"
#include "app/settings/VersionInfo.h"
#include "modules/trade/logic/UrlReplace.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/NetUtil.h"
#include "platform/windows/WinApp.h"
#include "protocol/broker/TradeCodes.h"
#include "services/VelcMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "trade/web/SelAccountDlg.h"
#include "trade/web/SignUsPaperDlg.h"
#include "trade/web/TradeWebLogin.h"
#include "ui/html/Browser.h"

namespace {

constexpr int purchaseFooter = 7001, firstCertificateFooter = 7005, lastCertificateFooter = 7006, futuresFooter = 7020;

// A script that fills in and submits each form with a field for the name and one for the password.
constexpr const char* formFiller = R"((nameField, name, passwordField, password) => {
    for (const form of document.forms) {
        const inputs = [...form.querySelectorAll('input')].filter(input => input.name == nameField || input.name == passwordField);
        inputs.forEach(input => input.value = input.name == nameField ? name : password);
        if (inputs.length == 2)
            HTMLFormElement.prototype.submit.call(form);
    }
})";

CString LoginName()
{
    return GetVelcMgr().session.GetSnapshot().user;
}

CString LoginPassword()
{
    return GetVelcMgr().session.GetPassword();
}

BOOL OpenPersonal(BrowserPage page)
{
    page.title = GetAppTitle();
    page.isPersonal = true;
    return OpenBrowser(std::move(page));
}

BOOL OpenPlainly(const BrokerMenuPage& page)
{
    return OpenPersonal({{page.address}});
}

BOOL OpenWithForm(const WebRequest& request)
{
    return request.postData && IsPrivateAddress(request.url) && OpenPersonal({request});
}

BOOL OpenLoggedIn(const BrokerMenuPage& page, cstr message, cstr actingUid = {})
{
    WebRequest request{page.address};
    request.postData = MakeTradeWebLogin(page.tsid, request.headers, message, actingUid);
    return OpenWithForm(request);
}

BOOL OpenByName(const BrokerMenuPage& page)
{
    WebRequest request{page.address};
    request.postData = MakeTradeWebLoginToken(request.headers, {});
    return OpenWithForm(request);
}

BOOL OpenForSigning(const BrokerMenuPage& page)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(page.tsid);
    const CString headers = service ? service->GetHttpHeaders({}, {}) : CString();
    if (headers.empty() || !IsPrivateAddress(page.address))
        return FALSE;
    CSignUsPaperDlg({page.address, headers}, fmt::format("{}_{}", page.tsid, page.footerId)).DoModal();
    return TRUE;
}

BOOL OpenAsOnlyUser(const BrokerMenuPage& page)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(page.tsid);
    const bool namesUser = page.option || !service || service->GetUsers().size() <= 1;
    return namesUser ? OpenLoggedIn(page, LoginPassword(), LoginName()) : OpenLoggedIn(page, "");
}

std::optional<AccInfo> ChooseAccount(const std::vector<AccInfo>& accounts)
{
    if (accounts.size() <= 1)
        return accounts.empty() ? std::nullopt : std::optional(accounts.front());
    return CSelAccountDlg::Choose(accounts);
}

BOOL OpenForAccount(const BrokerMenuPage& page)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(page.tsid);
    std::vector<AccInfo> accounts = service ? service->GetAccounts() : std::vector<AccInfo>();
    std::erase_if(accounts, [&](const AccInfo& account) {
        return page.footerId == futuresFooter ? account.kind != AccountKind::Futures
                                              : !EqualsNoCase(account.uid, LoginName());
    });
    if (page.footerId != futuresFooter && !accounts.empty())
        accounts.resize(1);
    const std::optional<AccInfo> account = ChooseAccount(accounts);
    return account && OpenPlainly({CUrlReplace::UrlReplace(*account, page.address, page.parameter)});
}

BOOL OpenAndFill(const BrokerMenuPage& page, cstr nameField, cstr passwordField)
{
    if (!IsPrivateAddress(page.address))
        return OpenPlainly(page);
    return OpenPersonal({.request = {page.address},
                         .firstScript = formFiller,
                         .arguments = {nameField, LoginName(), passwordField, LoginPassword()}});
}

BOOL OpenWithDigest(const BrokerMenuPage& page)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(page.tsid);
    return OpenPlainly(service ? BrokerMenuPage{CMenuCustomHandler::MakeDigestAddress(
                           page.address, page.footerId, service->GetMainUID(), CTime::GetCurrentTime())}
                               : page);
}

const std::map<CString, BOOL (*)(const BrokerMenuPage&)> handlers{
    {"CMenuPurchaseHandler", [](const BrokerMenuPage& page) { return OpenLoggedIn(page, LoginPassword()); }},
    {"CHideMenuPurchaseHandler", OpenAsOnlyUser},
    {"CTrustIE", OpenByName},
    {"CMenuPSCCustomHandler", OpenForAccount},
    {"CMenuDayReportHandler", [](const BrokerMenuPage& page) { return OpenAndFill(page, "CustId", "CustPwd"); }},
    {"CMenuFBFFormFiller", [](const BrokerMenuPage& page) { return OpenAndFill(page, "_idno", "_passwd"); }},
    {"CMenuCAHandler", OpenWithDigest},
    {"CSignUsPaperDlg", OpenForSigning},
};

}  // namespace

BOOL CMenuCustomHandler::Handle(cstr className, const BrokerMenuPage& page)
{
    BrokerMenuPage expanded = page;
    expanded.address = ExpandUrlMacros(page.address);
    const auto handler = handlers.find(className);
    return handler == handlers.end() ? OpenPlainly(expanded) : handler->second(expanded);
}

// Fills ID, date, time and digest into the address. `divisor` and `modulus` must be those that the broker's site uses.
CString CMenuCustomHandler::MakeDigestAddress(cstr address, int footerId, cstr id, CTime now)
{
    constexpr int divisor = 7, modulus = 99991;
    const int date = now.GetDate(), time = now.GetHhmmss();
    CString text;
    if (footerId == purchaseFooter)
        text = id + std::to_string(ToInt(id.Right(4)) + MonthOf(date) * DayOf(date) + time % 10000);
    else if (footerId >= firstCertificateFooter && footerId <= lastCertificateFooter)
        text = std::to_string((date + ToInt64(id.Mid(1)) / divisor) % modulus);
    else
        return address;

    CString filled = address;
    std::size_t at = 0;
    for (cstr value : {UrlEncode(id), now.Format("%Y%m%d"), now.Format("%H%M%S"), ToLower(EncryptMD5(text))}) {
        if (at = filled.find("%s", at); at != CString::npos) {
            filled.replace(at, 2, value);
            at += value.size();
        }
    }
    return filled;
}
