/*
 * Asks the server for its list of components, then downloads and installs those that are needed
 * while a dialog shows the progress. CheckInBackground fetches the list on the thread pool and
 * hands it to the window's thread, where ReadComponentList filters it and the dialog opens if
 * something is left. The dialog runs Work on a thread of its own, which posts each status line
 * back and finally closes the dialog. OnCancel asks that thread to stop; m_isInstalling tells it
 * whether the user must confirm first.
 */
#include "settings/updates/CheckComponentDlg.h"

#include "app/ThreadPool.h"
#include "app/UrlMacros.h"
#include "app/settings/VersionInfo.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "settings/updates/AppMenuMap.h"
#include "settings/updates/Components.h"
#include "web/download/HttpDownload.h"
#include "web/download/VerifyDownload.h"

namespace {

constexpr UINT IDD_COMPONENTS = 397;
constexpr int IDC_STATUS = 1121, IDC_BUSY = 1152;

constexpr UINT IDS_ASK_TO_BREAK_OFF = 20704;  // 元件正在安裝，中止後可能無法使用。是否中止？
constexpr UINT IDS_DOWNLOADING = 37039;       // 下載更新
constexpr UINT IDS_DOWNLOAD_FAILED = 36073;   // 下載失敗
constexpr UINT IDS_INSTALLING = 36079;        // 安裝更新...
constexpr UINT IDS_INSTALLED = 36080;         // 安裝完成
constexpr UINT IDS_NOT_INSTALLED = 36081;     // 目前狀態:未安裝
constexpr UINT IDS_REMOVING = 36082;          // 移除

constexpr const char* LIST_ADDRESS = "http://[PELM.HTMLSERVER]/quorbit_pelm_aspx/kelowebInstallV2.aspx?A={}&b={}";
constexpr std::size_t MOST_LIST_BYTES = 1 << 20;
constexpr std::chrono::seconds LIST_TIME_LIMIT{5};

CString ListAddress()
{
    // Version "1.13" is sent as 113.
    const int version = static_cast<int>(ToDouble(GetVersionInfo().version) * 100);
    // Only the braces are filled in here. The macro in square brackets remains until
    // CheckInBackground expands it.
    return fmt::format(fmt::runtime(LIST_ADDRESS), APPID, version);
}

std::optional<RequiredComponent> ReadComponent(pugi::xml_node element)
{
    RequiredComponent component;
    int mustRemove = 0, instantInstall = 0;
    CString command;
    CXmlUtil::GetAttr(element, "UnInstallKey", component.key);
    CXmlUtil::GetAttr(element, "Name", component.name);
    CXmlUtil::GetAttr(element, "Command", command);
    // This attribute may be missing. It then stays 0, and the component is downloaded but not
    // installed.
    CXmlUtil::GetAttr(element, "InstantInstall", instantInstall);
    // These three attributes are required, and an entry that lacks one is logged and dropped. So
    // is an entry whose key cannot be a folder name.
    const bool isWhole = CXmlUtil::GetAttr(element, "Version", component.version)
                         && CXmlUtil::GetAttr(element, "MustRemove", mustRemove)
                         && CXmlUtil::GetAttr(element, "Path", component.address);
    if (InstalledComponent::FolderOf(component.key).empty() || !isWhole) {
        MainLog().Error("Modules XML: {} says too little", component.key);
        return std::nullopt;
    }
    const auto installed = InstalledComponent::Find(component.key);
    if (installed) {
        component.installedVersion = installed->version;
        component.uninstaller = installed->uninstaller;
    }
    // Versions are compared as numbers: with 1.12 installed, an offered 1.13 is needed, but an
    // offered 1.12 is not.
    const bool isUpToDate = installed && ToDouble(installed->version) >= ToDouble(component.version);
    // These entries are complete but need no work, so they are left out without a log entry.
    if (mustRemove == 0 || isUpToDate || component.address.empty())
        return std::nullopt;
    component.isInstalledAtOnce = instantInstall == 1;
    // Splits at spaces, and several in a row give no empty argument. Quotation marks are not
    // interpreted here, so an argument cannot contain a space.
    component.arguments = Split(command, ' ', EmptyParts::Skip);
    component.address = ExpandUrlMacros(component.address);
    return component;
}

}  // namespace

std::vector<RequiredComponent> ReadComponentList(std::string_view xml)
{
    CXmlDoc document;
    std::vector<RequiredComponent> components;
    // Text that cannot be parsed gives the same result as a list without needed components: no
    // dialog opens.
    if (!document.LoadStringA(xml))
        return components;
    // If "Modules" is missing, pugixml returns a null node without children, and the loop does not
    // run.
    for (const pugi::xml_node element : document.GetRoot().child("Modules").children()) {
        if (auto component = ReadComponent(element))
            components.push_back(*std::move(component));
    }
    return components;
}

void CCheckComponentDlg::CheckInBackground(CWnd& owner, std::function<void()> done)
{
    const WebRequest request{.url = ExpandUrlMacros(ListAddress()), .timeLimit = LIST_TIME_LIMIT};
    // The task keeps the window's handle and not the reference to `owner`, since it runs after
    // this method has returned.
    GetThreadPool().AddTask([request, window = owner.m_hWnd, done] {
        const auto reply = FetchFromWeb(request, MOST_LIST_BYTES, {});
        if (!reply || reply->body.empty())
            return MainLog().Info("ComponentsInfo Is Empty");
        PostCall(window, [window, done, list = reply->body] {
            if (auto components = ReadComponentList(list); !components.empty()) {
                // DoModal returns only when the dialog is closed, so `done` runs after the
                // installation, and also after the user has cancelled it.
                CCheckComponentDlg(std::move(components), CWnd::FromHandle(window)).DoModal();
                done();
            }
        });
    });
}

CCheckComponentDlg::CCheckComponentDlg(std::vector<RequiredComponent> components, CWnd* owner)
    : CDialog(IDD_COMPONENTS, owner)
    , m_components(std::move(components))
{
}

BOOL CCheckComponentDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    if (auto* const busy = GetDlgItemAs<CProgressCtrl>(IDC_BUSY))
        busy->SetMarquee(TRUE);
    // The thread starts here and not in the constructor, because it needs the window's handle for
    // its messages.
    m_worker = std::jthread([this, window = m_hWnd](const std::stop_token& stop) { Work(stop, window); });
    return TRUE;
}

void CCheckComponentDlg::OnCancel()
{
    if (m_isInstalling && !AskUser(this, LoadString(IDS_ASK_TO_BREAK_OFF)))
        return;
    // This does not wait for the thread. The destructor of m_worker does, and as that is the last
    // member, it is destroyed first, while m_components still exists for Work.
    m_worker.request_stop();
    CDialog::OnCancel();
}

void CCheckComponentDlg::Work(const std::stop_token& stop, HWND window)
{
    // Work runs on its own thread, so it posts each line to the window's thread, which alone
    // touches the controls.
    const auto tell = [this, window](cstr line) { PostCall(window, [this, line] { ShowStatus(line); }); };
    for (const RequiredComponent& component : m_components) {
        if (stop.stop_requested())
            return;
        tell(component.name);
        tell(component.installedVersion.empty()
                 ? LoadString(IDS_NOT_INSTALLED)
                 : fmt::format("{} {}({})...", LoadString(IDS_REMOVING), component.name, component.installedVersion));

        CHttpDownload download;
        download.m_request = {component.address};
        download.m_record.key = component.key;
        download.m_record.version = component.version;
        download.m_resumes = true;
        const std::optional<CString> name = GetSafeFileName(component.address);
        // Without a usable name this is only the folder, but the condition below tests `name`
        // first and then fetches nothing.
        download.m_target = DataFolder() / "Download" / name.value_or("").c_str();
        tell(LoadString(IDS_DOWNLOADING));
        if (!name || !MakeFolders(download.m_target.parent_path()) || !download.Fetch(stop)) {
            tell(LoadString(IDS_DOWNLOAD_FAILED));
            continue;
        }
        // A component that is not to be installed at once stays in the download folder.
        if (!component.isInstalledAtOnce || stop.stop_requested())
            continue;

        // Set before the verification, so that from here until the file is deleted, cancelling
        // needs the user's consent.
        m_isInstalling = true;
        const FileLabel label{component.key, component.version};
        Result<> installed = VerifyDownload(download.m_target, label) ? Result<>() : Error{};
        if (installed) {
            tell(LoadString(IDS_INSTALLING));
            // The old version is removed only after the download has been verified, so a bad file
            // leaves it in place. The uninstaller's result is not used: the installer runs in any
            // case.
            if (!component.uninstaller.empty())
                RunProgram(component.uninstaller, {}, stop);
            installed = RunInstaller(download.m_target, label, CTrustedKeys::Now(), component.arguments, stop);
        }
        std::error_code ignored;
        // The file is deleted whether or not the installation has worked, so another attempt
        // downloads it again.
        std::filesystem::remove(download.m_target, ignored);
        m_isInstalling = false;
        tell(LoadString(installed ? IDS_INSTALLED : IDS_DOWNLOAD_FAILED));
        // RegisterComponent reads the component's "component.ini", so it can be called only after
        // the installer has written it.
        if (installed)
            RegisterComponent(component.key);
    }
    // The dialog must be ended on its own thread. If Work returned early because of a stop,
    // OnCancel has already closed it.
    PostCall(window, [this] { EndDialog(IDOK); });
}

void CCheckComponentDlg::ShowStatus(cstr line)
{
    // Line breaks go between the lines, not after them: "A" and then "B" give "A\nB".
    if (auto* const status = GetDlgItemAs<CEdit>(IDC_STATUS))
        status->AppendText(status->GetWindowText().empty() ? line : CString('\n' + line));
}
