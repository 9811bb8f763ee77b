#pragma once

#include "settings/companion/KeloUSNamedPipeMgr.h"
#include "settings/companion/UserKeloUSDlg.h"

#include <functional>

// The link to the companion program, and the window that downloads it. The companion's requests go to the first main
// frame.
class CCompanionKeeper final : private ICompanionHost {
public:
    CCompanionKeeper(CWnd& manager, std::function<CWnd*()> dialogOwner);

    CKeloUSNamedPipeMgr& GetLink() { return m_link; }
    void AskToReinstall();
    void ShowKeloUSInstall() override;

private:
    void QuoteToTrade(cstr symbol, char side, double price) override;
    CWnd* GetCompanionDialogOwner() override { return m_dialogOwner(); }

    const std::function<CWnd*()> m_dialogOwner;
    CKeloUSNamedPipeMgr m_link;
    CUserKeloUSDlg m_download;
};
