#pragma once

#include "app/CompanionInterface.h"
#include "platform/core/Files.h"
#include "platform/system/MessageSocket.h"
#include "platform/windows/Wnd.h"
#include "protocol/companion/CompanionMessage.h"
#include "protocol/signing/SignedFile.h"

// ICompanionHost: what the link needs from the application manager.
class ICompanionHost {
public:
    virtual void ShowKeloUSInstall() = 0;
    virtual void QuoteToTrade(cstr symbol, char side, double price) = 0;  // fills a form and sends nothing
    virtual CWnd* GetCompanionDialogOwner() = 0;

protected:
    ~ICompanionHost() = default;
};

// The link to the companion program for US stocks: sends it commands, takes its requests, starts and installs it.
// A request counts only with the key of the running login.
class CKeloUSNamedPipeMgr : public CWnd, public ICompanion {
public:
    static constexpr UINT WM_COMPANION_INSTALLED = WM_USER + 555;  // wParam: it has succeeded

    explicit CKeloUSNamedPipeMgr(ICompanionHost& host);
    ~CKeloUSNamedPipeMgr() override;

    bool Init(CWnd& parent);

    // True without a right to the exchange's day: the client then has only its closes.
    static bool CheckEOD(int exchange);

    // Call these when the user logs in to the broker, and out.
    void OnLoggedIn() { m_isEnabled = m_mayAsk = true; }
    void OnLoggedOut();
    // AskIfMissing offers the companion to a user who may use it and has not installed it: once after a login, while no
    // other question is open.
    void AskIfMissing();

    // Checks the installer and runs it on a worker; the window then gets WM_COMPANION_INSTALLED.
    void UpgradeKeloUSInstall(const Path& installer, const FileLabel& label, HWND notified);

    // ICompanion
    bool IsOffered() const override { return m_isEnabled && !CheckEOD(UNITED_STATES); }
    bool IsOfferedFor(cstr symbol) const override;
    void Execk(cstr symbol) override { Request("execk", "execk", "id", symbol); }
    void ExecTick(cstr symbol) override { Request("exectick", "exectick", "id", symbol); }
    void OpenPage(cstr pageNumber) override { Request("openpageno", "openpage", "pageno", pageNumber); }
    void SyncSymbolList(int type, cstr listId, cstr listName, cstr symbols) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int UNITED_STATES = 12;
    static constexpr UINT WM_TARN_ACTION = WM_USER + 553;  // carries the text

    enum class Status { Initial, LoggedOut, Launched, LoggedIn };

    // Messages
    void OnDoTarnAction(std::unique_ptr<CString> text);

    // `startAction`: the action for a companion that is only started now
    void Request(const char* action, const char* startAction, const char* name, cstr value);
    bool EnsureCompanion(cstr command);
    bool AskInstall();
    bool Lanch(cstr command);
    void SendToCompanion(const char* action, std::map<CString, CString> params);

    // Requests of the companion; false: not handled
    bool HandleAction(const CompanionMessage& message);
    bool Quote2Trade(const CompanionMessage& message);
    bool OnLoginState(const CompanionMessage& message);
    bool OnGetList(const CompanionMessage& message);
    bool OnRefreshAllHolding();

    ICompanionHost& m_host;
    bool m_isEnabled = false;
    bool m_mayAsk = false;
    Status m_status = Status::Initial;
    DWORD m_launchedAt = 0;
    std::unique_ptr<CMessageReceiver> m_receiver;
    std::jthread m_installer;
};
