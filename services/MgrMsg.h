#pragma once

#include "modules/trade/TradeMessages.h"
#include "protocol/broker/LoginRecords.h"
#include "services/MgrObj.h"
#include "services/MsgSymbol.h"

#include <set>

// Gets every pushed record on the main thread. The record's text is in symbol.instantData.
class ITradeDataUpdateEvent {
public:
    virtual void OnTradeDataUpdate(int kind, const CMsgSymbol& symbol) = 0;

protected:
    ~ITradeDataUpdateEvent() = default;
};

// The reports that brokers and the order router send. Listening windows get WM_TRADE_MESSAGE with a
// TradeMsgNotice::Kind and a const CMsgSymbol* that is valid only during the call.
class CMgrMsg : public CMgrObj, private ITradeMsgEvent {
public:
    // CHANNELS_SETTLED is the kind of the WM_TRADE_MESSAGE that is sent when GetChannelStates has changed. Its lParam
    // is the channels' new ChannelState, or 0 after DisconnectService.
    static constexpr int CHANNELS_SETTLED = 7;

    CMgrMsg()
        : CMgrObj("MgrMsg")
    {
    }

    void TermPre() override;

    // ConnectService opens a service's channels and subscribes the messages of each account. A second call adds new
    // accounts.
    void ConnectService(int service, const std::vector<AccInfo>& accounts, cstr specialChannel = {});
    void DisconnectService(int service);
    void ConnectRouterChannels(const std::vector<CString>& names);
    void DisconnectRouterChannels();

    // Returns the names of all open channels, with true for those that are connected.
    std::map<CString, bool> GetChannelStates() const;
    bool HasLostChannel() const { return std::ranges::count(GetChannelStates() | std::views::values, false) > 0; }

    // Subscribes the message with this ID and key, whose existing records arrive at once. Each call needs a
    // RemoveMsgRef.
    bool AddMsgRef(cstr messageId, cstr messageKey, int service = 0);
    void RemoveMsgRef(cstr messageId, cstr messageKey);

    using CMgrObj::AddListener;
    using CMgrObj::RemoveListener;
    void AddListener(ITradeDataUpdateEvent* listener) { m_pushListeners.push_back(listener); }
    void RemoveListener(ITradeDataUpdateEvent* listener) { std::erase(m_pushListeners, listener); }

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using SymbolName = std::pair<CString, CString>;  // message ID and key
    // Shared, so that a subscription stays valid while a listener handles a notice about it, even if the listener ends
    // it.
    using SharedSymbol = std::shared_ptr<CMsgSymbol>;

    // Connection: the message channels that a trade service or the order router has opened, and the messages that it
    // has subscribed.
    struct Connection {
        std::map<CString, int> channels;  // the kind of account that each channel is for, by the channel's name
        std::set<SymbolName> symbols;
    };
    static constexpr int ROUTER = -1;

    BOOL TradeMsgNotify(int kind, LPARAM handle) override;
    void OnTradeMessage(int kind, LPARAM handle);
    void OnChannelStates(const TradeMsgNotice& notice);
    void OnPushedRecord(cstr record);
    void OnSymbolNotice(const TradeMsgNotice& notice);

    void OpenChannel(int service, cstr name, int accountKind);
    // Returns the kind of account that the channel is for; nothing if it is not open.
    std::optional<int> FindAccountKind(cstr channel) const;
    bool Subscribe(CMsgSymbol wanted);
    SharedSymbol Find(const SymbolName& name) const;
    void Tell(int kind, const CMsgSymbol& symbol) const;

    // The open channels and subscriptions of each trade service, by its number.
    std::map<int, Connection> m_connections;
    std::set<CString> m_connectedChannels;
    std::map<SymbolName, SharedSymbol> m_symbols;
    std::vector<ITradeDataUpdateEvent*> m_pushListeners;
};
