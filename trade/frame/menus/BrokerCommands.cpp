#include "trade/frame/menus/BrokerCommands.h"

#include "app/UrlMacros.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/XmlDoc.h"
#include "platform/menus/Menu.h"
#include "platform/windows/Wnd.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/web/MenuCustomHandler.h"
#include "ui/html/Browser.h"
#include "web/WebAccess.h"

namespace {

enum Commands : UINT {
    CustomPage = 6433,
    StartPage = 6499,
    FundWeb = 9615,
    CertificateCentre = 9616,
    ChangePasswordPage = 9617,
    GroupOrderSettings = 11070,
    FirstPage = 11101,
    LastPage = 11119,
    VerificationPage = 20004,
    FirstLink = 26110,
    LastLink = 26119,
};

const CString verificationAddress = "http://[PELM.HTMLSERVER]/RERADAROVO/Verifygo.aspx";
constexpr int customPageNumber = 10020, startPageNumber = 6000, groupOrdersNumber = 10008;

int PageNumberOf(UINT command)
{
    return command == CustomPage  ? customPageNumber
           : command == StartPage ? startPageNumber
                                  : static_cast<int>(command);
}

CString PageText(int number, IActReportConfig::ViewField field)
{
    const CActReportConfig* config = GetActReportConfig(DealMgr()->GetActServiceTSID());
    return config ? Trimmed(config->GetViewSettingText(number, field)) : CString();
}

CString AddressOf(UINT command)
{
    const CString address = PageText(PageNumberOf(command), IActReportConfig::ViewField::Address);
    return !address.empty()              ? address
           : command == StartPage        ? DealMgr()->GetConfigObject().homePage
           : command == VerificationPage ? verificationAddress
                                         : CString();
}

}  // namespace

const MessageMap CBrokerCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{CustomPage}, &CBrokerCommands::OnPage},
        {Command{FirstPage, LastPage}, &CBrokerCommands::OnPage},
        {Command{StartPage}, &CBrokerCommands::OnTrustedPage},
        {Command{VerificationPage}, &CBrokerCommands::OnTrustedPage},
        {Command{FirstLink, LastLink}, &CBrokerCommands::OnLink},
        {UpdateCommand{CustomPage}, &CBrokerCommands::OnUpdatePage},
        {UpdateCommand{FirstPage, LastPage}, &CBrokerCommands::OnUpdatePage},
        {UpdateCommand{StartPage}, &CBrokerCommands::OnUpdatePage},
        {UpdateCommand{VerificationPage}, &CBrokerCommands::OnUpdatePage},
        {UpdateCommand{FirstLink, LastLink}, &CBrokerCommands::OnUpdatePage},
        {Command{FundWeb, ChangePasswordPage}, &CBrokerCommands::OnWebFunction},
        {UpdateCommand{FundWeb, ChangePasswordPage}, &CBrokerCommands::OnUpdateWebFunction},
    }};

bool RunBrokerPage(int number, cstr address, cstr handlerClass)
{
    const CString configured = PageText(number, IActReportConfig::ViewField::Address);
    const CString url = configured.empty() ? address : configured;
    const CString tsid = DealMgr()->GetActServiceTSID(),
                  parameter = PageText(number, IActReportConfig::ViewField::Parameter);
    const CActReportConfig* config = GetActReportConfig(tsid);
    const bool option = config && config->GetViewSettingValue(number, IActReportConfig::ViewField::Option) > 0;
    return !url.empty()
           && CMenuCustomHandler::Handle(parameter.empty() ? handlerClass : parameter,
                                         {url, tsid, number, option, parameter});
}

void CBrokerCommands::AdjustMenu(CMenu& menu)
{
    for (MenuItem& item : menu.Items()) {
        if (item.subMenu && item.subMenu->GetMenuItemID(0) == GroupOrderSettings)
            item.visible = DealMgr()->GetViewSetting().contains(groupOrdersNumber);
    }
}

void CBrokerCommands::OpenAnswer(const WebFunctionAnswer& answer)
{
    CXmlDoc document;
    if (!document.LoadString(answer.xml))
        return;
    for (const pugi::xpath_node data : document.GetRoot().select_nodes("/Info/Data/descendant-or-self::*")) {
        if (const CString url = Trimmed(data.node().child_value()); !url.empty())
            return void(OpenBrowser({.request = {ExpandUrlMacros(url)}, .isPersonal = true}));
    }
}

void CBrokerCommands::OnPage(UINT command)
{
    RunBrokerPage(PageNumberOf(command));
}

void CBrokerCommands::OnTrustedPage(UINT command)
{
    RunBrokerPage(PageNumberOf(command), AddressOf(command), "CTrustIE");
}

void CBrokerCommands::OnLink(UINT command)
{
    OpenInUsersBrowser(ExpandUrlMacros(AddressOf(command)));
}

void CBrokerCommands::OnUpdatePage(CCmdUI* item)
{
    item->Enable(!AddressOf(item->m_nID).empty());
}

void CBrokerCommands::OnWebFunction(UINT command)
{
    constexpr const char* names[] = {"eFundWeb", "eCACenterTrust", "eChangPwdTrust"};
    const HWND frame = m_frame.m_hWnd;
    CString problem;
    if (!CTradeCenter::QueryGenAPIMenuDB(frame, names[command - FundWeb], {},
                                         command == FundWeb ? AccountKind::SubBrokerage : AccountKind::Any, problem))
        ShowMessageBox(CWnd::FromHandle(frame), problem);
}

void CBrokerCommands::OnUpdateWebFunction(CCmdUI* item)
{
    item->Enable(DealMgr()->TradeConnState() == ConnState::In);
}
