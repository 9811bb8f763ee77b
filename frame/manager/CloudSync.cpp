#include "frame/manager/CloudSync.h"

#include "app/FrameMgrInterface.h"
#include "app/StockMgrUtil.h"
#include "frame/manager/NoticeStack.h"
#include "market/StockMgr.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"
#include "settings/cloud/CloudDialogs.h"

namespace {
constexpr UINT IDS_ANNOUNCEMENT = 37029;  // 系統通告
constexpr UINT IDS_CLOUD_SYNC = 63880;    // 雲端同步
constexpr UINT IDS_ALERTS = 23611;        // 警示
constexpr UINT IDS_WATCH_LISTS = 63881;   // 自選股
constexpr UINT IDS_SYNC_FAILED = 63887;   // 同步失敗！
constexpr UINT IDS_SYNCED = 23623;        // 同步完成，雲端與本機的內容相同。

int NameOf(CloudFile file)
{
    return file == CloudFile::WatchLists ? IDS_WATCH_LISTS : IDS_ALERTS;
}
}  // namespace

CCloudSyncEventImp::CCloudSyncEventImp(CNoticeStack& notices, std::function<CWnd*()> dialogOwner)
    : m_notices(notices)
    , m_dialogOwner(std::move(dialogOwner))
{
}

void CCloudSyncEventImp::Init()
{
    m_cloud.reset();
    GetMgrAlert().AwaitCloud();
    ICloudHost& host = *this;  // converted here, since ICloudHost is a private base and no other class can do this
    m_cloud = std::make_shared<CVELCloud>(host);
}

void CCloudSyncEventImp::FollowEdits(bool mayAsk)
{
    const std::shared_ptr<CVELCloud> cloud = m_cloud;
    if (cloud)
        cloud->FollowEdits();
    // Prevents the user from opening a list editor while SettleChanges asks him something: the editor would overwrite
    // the new lists.
    if (CSingleDBChecker guard; cloud && mayAsk && guard.Check(m_dialogOwner()))
        cloud->SettleChanges();
}

void CCloudSyncEventImp::OnPushed(cstr fileType)
{
    for (const CloudFile file : CVELCloud::files) {
        if (m_cloud && ToInt(fileType) == static_cast<int>(file))
            m_cloud->StartSync(file);
    }
}

void CCloudSyncEventImp::OnLineBack()
{
    for (const CloudFile file : CVELCloud::files) {
        if (m_cloud)
            m_cloud->StartSync(file);
    }
}

void CCloudSyncEventImp::ShowSyncDialog()
{
    const std::shared_ptr<CVELCloud> cloud = m_cloud;
    if (CSingleDBChecker guard; cloud && guard.Check(m_dialogOwner())) {
        CCloudDlg dialog(*cloud, m_dialogOwner());
        GetFrameMgr()->RunModal(dialog);
    }
}

void CCloudSyncEventImp::ShowSyncHistory()
{
    const std::shared_ptr<CVELCloud> cloud = m_cloud;
    if (CSingleDBChecker guard; cloud && guard.Check(m_dialogOwner())) {
        CCloudHistoryDlg dialog(*cloud, m_dialogOwner());
        GetFrameMgr()->RunModal(dialog);
    }
}

void CCloudSyncEventImp::OnListReplaced(CloudFile file)
{
    if (file == CloudFile::WatchLists)
        GetStockMgr()->GetManagerWindow().SendMessage(CStockMgr::WM_LISTS_REPLACED, VelsNotify::Call,
                                                      VelsCall::SymbolListsImported);
    else
        GetMgrAlert().AlertParamUpdate();
}

void CCloudSyncEventImp::OnListCompared(CloudFile file)
{
    if (file == CloudFile::Alerts)
        GetMgrAlert().OnAlertsCompared();
}

void CCloudSyncEventImp::OnSynced(CloudFile file, bool wasAsked)
{
    m_notices.CloseThoseAbout(NameOf(file));  // closes the notice of an earlier failure
    if (wasAsked)
        Tell(file, LoadString(IDS_SYNCED));
}

// Tells the user that the exchange with the cloud has failed: always for the watch lists, for other files only if he
// has asked for the exchange.
void CCloudSyncEventImp::OnSyncFailed(CloudFile file, bool wasAsked, UINT reasonId)
{
    if (file == CloudFile::WatchLists || wasAsked)
        Tell(file, LoadString(IDS_SYNC_FAILED) + "\n" + LoadString(reasonId));
}

void CCloudSyncEventImp::Tell(CloudFile file, cstr outcome)
{
    m_notices.Show({.title = Format("%s [%s]", LoadString(IDS_ANNOUNCEMENT), LoadString(IDS_CLOUD_SYNC)),
                    .text = LoadString(NameOf(file)) + " " + outcome,
                    .subject = NameOf(file)});
}
