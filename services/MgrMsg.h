#pragma once

#include "modules/trade/TradeMessages.h"
#include "protocol/broker/LoginRecords.h"
#include "services/MgrObj.h"
#include "services/MsgSymbol.h"

#include <set>

// Hears of every pushed record, on the main thread. The record is the symbol's instant data.
class ITradeDataUpdateEvent {
public:
    virtual void OnTradeDataUpdate(int kind, const CMsgSymbol& symbol) = 0;

protected:
    ~ITradeDataUpdateEvent() = default;
};

// Reports that brokers and the order router push. Listening windows get WM_TRADE_MESSAGE with a TradeMsgNotice::Kind
// and a const CMsgSymbol* that lives only during the send.
class CMgrMsg : public CMgrObj, private ITradeMsgEvent {
public:
    static constexpr int CHANNELS_SETTLED = 7;  // a further kind; lParam: a ChannelState, or 0 after a disconnect

    CMgrMsg()
        : CMgrObj("MgrMsg")
    {
    }

    void TermPre() override;

    // Channels. Those of a trade service come with a subscription for each account; connecting again adds new accounts.
    void ConnectService(int service, const std::vector<AccInfo>& accounts, cstr specialChannel = {});
    void DisconnectService(int service);
    void ConnectRouterChannels(const std::vector<CString>& names);
    void DisconnectRouterChannels();

    // Every open channel, and whether it is connected now.
    std::map<CString, bool> GetChannelStates() const;
    bool HasLostChannel() const { return std::ranges::count(GetChannelStates() | std::views::values, false) > 0; }

    // Subscriptions by name are counted. Each is answered with all rows, if there are any.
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
    using SymbolName = std::pair<CString, CString>;    // message ID and key
    using SharedSymbol = std::shared_ptr<CMsgSymbol>;  // a listener may end the subscription that it hears of

    // Connection: the channels and symbols that a trade service, or the router, has opened.
    struct Connection {
        std::map<CString, int> channels;  // name and account kind
        std::set<SymbolName> symbols;
    };
    static constexpr int ROUTER = -1;

    BOOL TradeMsgNotify(int kind, LPARAM handle) override;
    void OnTradeMessage(int kind, LPARAM handle);
    void OnChannelStates(const TradeMsgNotice& notice);
    void OnPushedRecord(cstr record);
    void OnSymbolNotice(const TradeMsgNotice& notice);

    void OpenChannel(int service, cstr name, int accountKind);
    std::optional<int> FindAccountKind(cstr channel) const;  // nothing: nobody has opened the channel
    bool Subscribe(CMsgSymbol wanted);
    SharedSymbol Find(const SymbolName& name) const;
    void Tell(int kind, const CMsgSymbol& symbol) const;

    std::map<int, Connection> m_connections;  // by service
    std::set<CString> m_connectedChannels;
    std::map<SymbolName, SharedSymbol> m_symbols;
    std::vector<ITradeDataUpdateEvent*> m_pushListeners;
};
