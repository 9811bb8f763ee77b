#pragma once

#include "app/CompanionInterface.h"
#include "platform/core/Files.h"
#include "platform/system/MessageSocket.h"
#include "platform/windows/Wnd.h"
#include "protocol/companion/CompanionMessage.h"
#include "protocol/signing/SignedFile.h"

// ICompanionHost: what this class needs from the application manager.
class ICompanionHost {
public:
    virtual void ShowKeloUSInstall() = 0;
    virtual void QuoteToTrade(cstr symbol, char side, double price) = 0;  // fills in an order form, and sends nothing
    virtual CWnd* GetCompanionDialogOwner() = 0;

protected:
    ~ICompanionHost() = default;
};

// Connects the client with the companion program for US stocks: sends it commands, handles its requests, starts and
// installs it. Requests without the key of the present login are ignored.
class CKeloUSNamedPipeMgr : public CWnd, public ICompanion {
public:
    // sent when the installation of the companion has ended; wParam: 1 if it has succeeded
    static constexpr UINT WM_COMPANION_INSTALLED = WM_USER + 555;

    explicit CKeloUSNamedPipeMgr(ICompanionHost& host);
    ~CKeloUSNamedPipeMgr() override;

    bool Init(CWnd& parent);

    // True if the user may not see the exchange's current prices, but only closing prices.
    static bool CheckEOD(int exchange);

    // OnLoggedIn and OnLoggedOut must be called when the user logs in to the broker, and out.
    void OnLoggedIn() { m_isEnabled = m_mayAsk = true; }
    void OnLoggedOut();
    // Offers to install the companion if the user may use it and does not have it. Asks only once after each login, and
    // not while another question is open.
    void AskIfMissing();

    // Checks the installer, and runs it on a worker thread. `notified` then gets WM_COMPANION_INSTALLED.
    void UpgradeKeloUSInstall(const Path& installer, const FileLabel& label, HWND notified);

    // Overrides of ICompanion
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
    static constexpr UINT WM_TARN_ACTION = WM_USER + 553;  // carries the text of a request

    enum class Status { Initial, LoggedOut, Launched, LoggedIn };

    // Messages
    void OnDoTarnAction(std::unique_ptr<CString> text);

    // Sends the companion the command `action`, with `value` in the field `name`. If the companion must be started
    // first, it gets `startAction` instead.
    void Request(const char* action, const char* startAction, const char* name, cstr value);
    bool EnsureCompanion(cstr command);
    bool AskInstall();
    bool Lanch(cstr command);
    void SendToCompanion(const char* action, std::map<CString, CString> params);

    // HandleAction and the functions below handle requests of the companion. They return false if a request is not
    // valid.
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
