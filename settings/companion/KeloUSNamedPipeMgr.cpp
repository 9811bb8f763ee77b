#include "settings/companion/KeloUSNamedPipeMgr.h"

#include "app/StockMgrUtil.h"
#include "app/settings/VersionInfo.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/settings/IniFile.h"
#include "platform/system/Launch.h"
#include "settings/companion/SetupProgress.h"
#include "settings/updates/Components.h"
#include "web/download/VerifyDownload.h"

#include <json/json.h>

namespace {

constexpr UINT IDS_LOGGING_IN = 35093;      // 美股策士正在登入中, 請稍候~
constexpr UINT IDS_ALL_US_STOCKS = 51317;   // 全部美股
constexpr UINT IDS_INSTALLING = 51503;      // Kelo美股策士安裝中
constexpr UINT IDS_STARTING = 51504;        // Kelo美股策士啟動中
constexpr UINT IDS_ASK_TO_INSTALL = 51505;  // 尚未安裝Kelo美股策士，是否立即下載安裝？
constexpr UINT IDS_OTHER_ACCOUNT = 51506;   // Kelo美股策士目前已登入其他帳號，...

constexpr DWORD LONGEST_START_MS = 10'000;
constexpr const char* ALL_US_LIST = "ALLUSLIST";

CString LoginKey()
{
    return VELSGetUserInfo(LoginItem::DataKey);
}

CIniFile ComponentIni()
{
    return CIniFile(ReadFile(InstalledComponent::FolderOf(Companion::KEY) / "component.ini").value_or({}));
}

// Returns the program file of the companion, which must be in its own folder. Empty if it is not installed.
Path InstalledProgram()
{
    const Path folder = InstalledComponent::FolderOf(Companion::KEY);
    const Path program = Trimmed(ComponentIni().GetString(Companion::INI_SECTION, Companion::INI_PROGRAM)).c_str();
    return FileExists(program) && program.parent_path() == folder ? program : Path();
}

bool IsLoggedInWithOurKey()
{
    const CString digest = ComponentIni().GetString(Companion::INI_SECTION, Companion::INI_KEY_DIGEST);
    return EqualsNoCase(Trimmed(digest), Companion::DigestOfKey(LoginKey()));
}

CString RightsText()
{
    std::vector<CString> rights;
    for (const LoginRight& right : VELSGetLoginInfoAuth(RightKind::Exchange))
        rights.push_back(right.id + ":" + right.realExchange);
    return Join(rights, ",");
}

CString LaunchText(cstr command)
{
    const std::pair<const char*, CString> members[] = {
        {"Ver", "1.0"},
        {"ID", VELSGetUserInfo(LoginItem::UserName)},
        {"NyDKey", LoginKey()},
        {"APPID", APPID},
        {"TSID", DealMgr()->GetActServiceTSID()},
        {"RealAuth", RightsText()},
        {"VELCVER", GetVersionInfo().executable + " " + GetVersionInfo().version},
        {"Action", command},
    };
    std::vector<CString> texts;
    for (const auto& [name, value] : members)
        texts.push_back(fmt::format("\"{}\":{}", name, Json::valueToQuotedString(value.c_str())));
    return "{" + Join(texts, ",") + "}";
}

bool IsUSSymbol(cstr id)
{
    return EqualsNoCase(id.substr(id.rfind('.') + 1), "US");
}

}  // namespace

const MessageMap CKeloUSNamedPipeMgr::s_messages{&CWnd::s_messages,
                                                 {{WM_TARN_ACTION, &CKeloUSNamedPipeMgr::OnDoTarnAction}}};

CKeloUSNamedPipeMgr::CKeloUSNamedPipeMgr(ICompanionHost& host)
    : m_host(host)
{
    SetCompanion(this);
}

CKeloUSNamedPipeMgr::~CKeloUSNamedPipeMgr()
{
    SetCompanion(nullptr);
    m_receiver.reset();
    m_installer = {};
    DestroyWindow();
}

bool CKeloUSNamedPipeMgr::Init(CWnd& parent)
{
    if (!CreateMessageWindow(&parent))
        return false;
    // Resets the progress of a download or installation that was interrupted in an earlier run.
    if (LoadSetupProgress() != SetupProgress::NoFile)
        SaveSetupProgress(SetupProgress::NoFile);
    m_receiver = std::make_unique<CMessageReceiver>(Companion::NameOfClient(APPID));
    MainLog().Info("CKeloUSNamedPipeMgr::Init() CreatePipe status:{}", m_receiver->IsNameTaken() ? EADDRINUSE : 0);
    m_receiver->Start([window = m_hWnd](CString text) { PostOwned(window, WM_TARN_ACTION, std::move(text)); });
    return true;
}

bool CKeloUSNamedPipeMgr::CheckEOD(int exchange)
{
    const std::vector<LoginRight> rights = VELSGetLoginInfoAuth(RightKind::Exchange);
    const auto right =
        std::ranges::find_if(rights, [&](const LoginRight& known) { return ToInt(known.id) == exchange; });
    return right == rights.end() || right->realExchange.empty();
}

bool CKeloUSNamedPipeMgr::IsOfferedFor(cstr symbol) const
{
    const CStaticKey key(symbol);
    CString text;
    return IsOffered() && CExchAuthUtil::IsEOD(key.GetExchID(), key.GetFieldString(Field::Entitlement, text));
}

void CKeloUSNamedPipeMgr::AskIfMissing()
{
    if (std::exchange(m_mayAsk, false) && IsOffered() && InstalledProgram().empty()
        && LoadSetupProgress() == SetupProgress::NoFile)
        AskInstall();
}

void CKeloUSNamedPipeMgr::OnLoggedOut()
{
    if (std::exchange(m_isEnabled, false) && HasReceiver(Companion::NameOfCompanion()))
        SendToCompanion("closekelous", {});
    m_status = Status::Initial;
}

void CKeloUSNamedPipeMgr::SyncSymbolList(int type, cstr listId, cstr listName, cstr symbols)
{
    if (IsOffered() && HasReceiver(Companion::NameOfCompanion()))
        SendToCompanion(
            "syncSymbollist",
            {{"type", std::to_string(type)}, {"listid", listId}, {"listname", listName}, {"symbols", symbols}});
}

void CKeloUSNamedPipeMgr::UpgradeKeloUSInstall(const Path& installer, const FileLabel& label, HWND notified)
{
    SaveSetupProgress(SetupProgress::Setup);
    m_installer = std::jthread([installer, label, notified](std::stop_token stop) {
        const Path folder = InstalledComponent::FolderOf(Companion::KEY);
        const Result<> installed =
            RunInstaller(installer, label, CTrustedKeys::Now(), {"/S", "/D=" + folder.string()}, stop);
        if (!installed)
            MainLog().Error("The companion was not installed: {}", installed.error().detail);
        std::error_code ignored;
        // The installer is deleted even if it failed, since it is of no use then.
        std::filesystem::remove(installer, ignored);
        SaveSetupProgress(installed ? SetupProgress::End : SetupProgress::NoFile);
        ::PostMessage(notified, WM_COMPANION_INSTALLED, installed.has_value());
    });
}

void CKeloUSNamedPipeMgr::Request(const char* action, const char* startAction, const char* name, cstr value)
{
    if (!value.empty() && EnsureCompanion(CString(startAction) + "?" + value))
        SendToCompanion(action, {{name, value}});
}

// Returns true if the companion is running and can take a command. If not, starts it with `command`, and returns false.
bool CKeloUSNamedPipeMgr::EnsureCompanion(cstr command)
{
    if (!m_isEnabled)
        return false;
    const auto refuse = [&](UINT reason) {
        velShowMessage(m_host.GetCompanionDialogOwner(), reason, MB_OK | MB_ICONINFORMATION);
        return false;
    };
    switch (LoadSetupProgress()) {
    case SetupProgress::Begin: return false;
    case SetupProgress::Download: m_host.ShowKeloUSInstall(); return false;
    case SetupProgress::Setup: return refuse(IDS_INSTALLING);
    default: break;
    }
    if (InstalledProgram().empty()) {
        AskInstall();
        return false;
    }
    if (HasReceiver(Companion::NameOfCompanion())) {
        if (!IsLoggedInWithOurKey())
            return refuse(IDS_OTHER_ACCOUNT);
        return m_status == Status::LoggedIn || refuse(IDS_LOGGING_IN);
    }
    if (m_status == Status::Launched && GetTickCount() - m_launchedAt < LONGEST_START_MS)
        return refuse(IDS_STARTING);
    Lanch(command);
    return false;
}

bool CKeloUSNamedPipeMgr::AskInstall()
{
    if (velShowMessage(m_host.GetCompanionDialogOwner(), IDS_ASK_TO_INSTALL, MB_OKCANCEL | MB_ICONQUESTION) != IDOK) {
        SaveSetupProgress(SetupProgress::NoFile);
        return false;
    }
    SaveSetupProgress(SetupProgress::Begin);
    m_host.ShowKeloUSInstall();
    return true;
}

// Starts the companion. The text with the login's key is not passed as an argument, since all users of the machine
// could read it there.
bool CKeloUSNamedPipeMgr::Lanch(cstr command)
{
    const Path program = InstalledProgram();
    m_status = Status::Launched;
    m_launchedAt = GetTickCount();
    MainLog().Info("KeloUSNamedPipeMgr::Lanch: {}", program.string());
    return StartProgram(program, {DataFolder().string()}, LaunchText(command));
}

void CKeloUSNamedPipeMgr::SendToCompanion(const char* action, std::map<CString, CString> params)
{
    CompanionMessage message{action, std::move(params)};
    message.params[Companion::TOKEN] = LoginKey();
    const bool isSent =
        SendMessageToName(Companion::NameOfCompanion(), message.ToText(CompanionMessage::Sender::Client));
    MainLog().Info("KeloUSNamedPipeMgr::{} Param:[{}] {}", action, message.ForLog(), isSent ? "ok" : "was not sent");
}

void CKeloUSNamedPipeMgr::OnDoTarnAction(std::unique_ptr<CString> text)
{
    const std::optional<CompanionMessage> message = CompanionMessage::Read(CompanionMessage::Sender::Companion, *text);
    if (!message)
        return MainLog().Error("OnDoTarnAction() parse params fail");
    if (!m_isEnabled || LoginKey().empty() || message->Get(Companion::TOKEN) != LoginKey())
        return MainLog().Error("OnDoTarnAction() {}: the key is not that of this login", message->action);
    const bool isHandled = HandleAction(*message);
    MainLog().Info("HandleAction() {} {} bHandle:{}", message->action, message->ForLog(), isHandled);
}

bool CKeloUSNamedPipeMgr::HandleAction(const CompanionMessage& message)
{
    return message.action == "quote2trade"         ? Quote2Trade(message)
           : message.action == "refreshallholding" ? OnRefreshAllHolding()
           : message.action == "loginstate"        ? OnLoginState(message)
           : message.action == "getlist"           ? OnGetList(message)
                                                   : false;
}

bool CKeloUSNamedPipeMgr::Quote2Trade(const CompanionMessage& message)
{
    const auto either = [&](const char* name, const char* other) {
        return message.Get(name).empty() ? message.Get(other) : message.Get(name);
    };
    const CString symbol = either("symbolid", "SymboID"), side = either("bs", "BS");
    if (symbol.empty() || (side != "66" && side != "83")) {
        MainLog().Error("Quote2Trade() Error !! Symbol:{} BS:{}", symbol, side);
        return false;
    }
    m_host.QuoteToTrade(symbol, static_cast<char>(ToInt(side)), ToDouble(message.Get("price")));
    return true;
}

bool CKeloUSNamedPipeMgr::OnLoginState(const CompanionMessage& message)
{
    m_status = message.Get("state") == "1" ? Status::LoggedIn : Status::LoggedOut;
    return true;
}

bool CKeloUSNamedPipeMgr::OnGetList(const CompanionMessage& message)
{
    if (!EqualsNoCase(message.Get("listid"), ALL_US_LIST))
        return false;
    std::vector<CString> symbols;
    for (const CSymbolList& list : GetStockMgr()->GetSymbolListMgr().GetLists(ListType::User)) {
        for (cstr id : list.GetSymbols()) {
            if (IsUSSymbol(id) && std::ranges::find(symbols, id) == symbols.end())
                symbols.push_back(id);
        }
    }
    SyncSymbolList(static_cast<int>(ListType::User), ALL_US_LIST, LoadString(IDS_ALL_US_STOCKS), Join(symbols, ","));
    return true;
}

bool CKeloUSNamedPipeMgr::OnRefreshAllHolding()
{
    for (const CSymbolList& list : GetStockMgr()->GetSymbolListMgr().GetLists(ListType::Holdings))
        SyncSymbolList(static_cast<int>(ListType::Holdings), list.id, list.name, Join(list.GetSymbols(), ","));
    return true;
}
