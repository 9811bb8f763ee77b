#pragma once

#include "platform/core/Guarded.h"
#include "tsplugin/core/Log.h"
#include "tsplugin/core/Settings.h"

#include <atomic>
#include <functional>

namespace Ts {

class CRequest;

// The only object that the library hands out, as an ITSObj. It starts no thread, and keeps no data of a request.
class DUZObj final : public ITSObj {
public:
    int Init(cstr initData) override;
    void Release() override;

    // Requests
    int RequestUrl(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                   const RowList& rows, const RowTagList* rowTags, CString& resultXml, ResultHolder* holder) override;
    int RequestUrl2(int marketType, int command, cstr callerText, const AccountList& accounts, const RowList& rows,
                    const BatchMap& batch, CString& resultXml, ResultHolder* holder) override;
    int Request(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                const RowList& rows, const RowTagList* rowTags, SocketReqInfo& socket, CString& resultXml,
                ResultHolder* holder) override;
    int Request2(int marketType, int command, cstr callerText, const AccountList& accounts, const RowList& rows,
                 const BatchMap& batch, SocketReqInfo& socket, CString& resultXml, ResultHolder* holder) override;
    int Request3(int marketType, int command, const SocketReqInfo& socket, CString& resultXml,
                 ResultHolder* holder) override;
    void CheckTradeConnection(int marketType) override;
    int IsResetDue(int marketType) override;

    // Resources
    int GetBrokerCode(CString& code) override;
    int GetBrokerName(CString& name) override;
    CString GetText2002() override;
    CString GetLoginScheme() override { return Get(&Settings::loginScheme); }
    std::string_view GetLogo() override;
    int LoadResources() override;
    const char* GetResourceXml(unsigned index) override;

    // Settings
    int GetSocketOrder() override { return Get(&Settings::SocketOrder); }
    int GetVELSEncrypt() override { return Get(&Settings::VELSEncrypt); }
    CString GetVELSEncryptMethod() override { return Get(&Settings::VELSEncryptMethod); }
    int GetStockOrderExpireTime() override { return Get(&Settings::StockOrderExpireTime); }
    int GetFutureOrderExpireTime() override { return Get(&Settings::FutureOrderExpireTime); }
    int GetServiceFlags() override { return Get(&Settings::serviceFlags); }
    void SetServiceFlags(int mask) override { Set(&Settings::serviceFlags, mask); }
    void SetTimeOffset(int localMinusServerSecs) override;
    void SetUserText(cstr text) override { Set(&Settings::userText, text); }
    void SetLotUnitSource(ILotUnits* source) override { Set(&Settings::lotUnits, source); }
    void SetSimulation(int on) override { Set(&Settings::isSimulation, on != 0); }
    int SetProxy(cstr proxy, cstr bypass, cstr user, cstr password) override;
    void SetSessionText(cstr text) override;
    void AddUniqueIDs(const Row& first, const Row& second, cstr text) override;
    void SetServers(cstr stock, cstr stockForTrade, cstr hk, cstr hkForTrade) override;

private:
    struct State {
        Settings settings;
        std::shared_ptr<const Logs> logs;  // the log files; null: the plug-in is not initialised
        std::stop_source release;          // Release stops all requests through this
        CTime nextStockReset, nextFutureReset;
        // when a server for trades was last reached; lastHKContact is for the sub-brokerage
        CTime lastContact, lastHKContact;
    };

    enum class Way { Post, Build, Read };

    int Run(Way way, int marketType, int command, CString& resultXml, ResultHolder* holder,
            const std::function<void(CRequest&)>& work) noexcept;
    static bool IsCheckDue(const State& state, int marketType);
    void NoteContact(int marketType);
    void LearnClock(cstr serverTime, CServerClock::Moment asked);

    template <class Value>
    Value Get(Value Settings::*member) const
    {
        return m_state.With([&](const State& state) { return state.settings.*member; });
    }

    template <class Value>
    void Set(Value Settings::*member, const Value& value)
    {
        m_state.With([&](State& state) { state.settings.*member = value; });
    }

    Guarded<State> m_state;
    std::atomic<bool> m_hasResources = false;
};

}  // namespace Ts
