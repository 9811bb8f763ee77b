#pragma once

#include "settings/cloud/VELCloud.h"

#include <functional>

class CNoticeStack;

// CCloudSyncEventImp keeps the user's lists the same here and in the cloud while he is logged in, and tells the program
// what has changed.
class CCloudSyncEventImp final : private ICloudHost {
public:
    CCloudSyncEventImp(CNoticeStack& notices, std::function<CWnd*()> dialogOwner);

    void Init();  // starts the exchange with the cloud after a login
    void Fini() { m_cloud.reset(); }
    void FollowEdits(bool mayAsk);
    void OnPushed(cstr fileType);  // exchanges a list that another client of the user has changed
    void OnLineBack();             // asks for changes that were missed while the connection was lost

    void ShowSyncDialog();
    void ShowSyncHistory();

private:
    void OnListReplaced(CloudFile file) override;
    void OnListCompared(CloudFile file) override;
    void OnSynced(CloudFile file, bool wasAsked) override;
    void OnSyncFailed(CloudFile file, bool wasAsked, UINT reasonId) override;
    CWnd* GetCloudDialogOwner() override { return m_dialogOwner(); }

    void Tell(CloudFile file, cstr outcome);

    CNoticeStack& m_notices;
    const std::function<CWnd*()> m_dialogOwner;
    // The exchange with the cloud; null while nobody is logged in. An open dialog keeps the object until it closes.
    std::shared_ptr<CVELCloud> m_cloud;
};
