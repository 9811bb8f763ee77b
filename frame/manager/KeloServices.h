// The quote service and its command service, as add-ins use them.
#pragma once

#include "app/PluginServices.h"
#include "platform/core/Listeners.h"
#include "platform/windows/Wnd.h"

// Passes quote events on to add-ins. A hidden window.
class CKeloQuoteService final : public CWnd, public NyDService::INyDService {
public:
    void Create();

    bool Advise(NyDService::INyDServiceEvent* events) override { return m_sinks.Add(events); }
    void Unadvise(NyDService::INyDServiceEvent* events) override { m_sinks.Remove(events); }
    int AddQuote(cstr symbols) override;
    bool UpdateQuote(int subscription, cstr symbols) override;
    bool RemoveQuote(int subscription) override;
    int GetServerDate() const override;
    int GetServerTime() const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnQuoteEvent(int event, const NyDNotify* notice);

    CListeners<NyDService::INyDServiceEvent> m_sinks;
};

// Sorts the symbol lists of add-ins, each at its own interval. A hidden window, whose timers are the commands.
class CKeloCmdService final : public CWnd, public NyDCmdSvr::INyDCmdService {
public:
    int CreateCommand(const NyDCmdSvr::SortRequest& request, NyDCmdSvr::INyDCmdServiceEvent& events) override;
    bool ResumeCommand(int command) override;
    bool SuspendCommand(int command) override;
    bool RemoveCommand(int command) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Command {
        NyDCmdSvr::SortRequest request;
        CListeners<NyDCmdSvr::INyDCmdServiceEvent> events;
    };

    void OnTimer(UINT_PTR command);

    std::map<int, Command> m_commands;  // by number
    int m_lastCommand = 0;
};
