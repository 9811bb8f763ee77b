#include "services/MgrMsg.h"

#include "app/settings/AppIni.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_SERVER_SILENT = 38986;  // 主動回報：伺服器無回應
constexpr int NO_ACCOUNT = -1;

}  // namespace

const MessageMap CMgrMsg::s_messages{&CWnd::s_messages, {{WM_TRADE_MESSAGE, &CMgrMsg::OnTradeMessage}}};

bool CMgrMsg::AttachModule()
{
    return NyTMInit(m_hWnd, this);
}

void CMgrMsg::TermPre()
{
    NyTMFini();
    m_connections.clear();
    m_symbols.clear();
}

void CMgrMsg::ConnectService(int service, const std::vector<AccInfo>& accounts, cstr specialChannel)
{
    if (!GetAppIni().openMessageChannels)
        return;
    for (const AccInfo& account : accounts) {
        if (account.messageId.empty())
            continue;
        OpenChannel(service, account.messageId, account.kind);
        const SymbolName name{account.messageId, account.messageKey.empty() ? account.accountId : account.messageKey};
        if (m_connections[service].symbols.insert(name).second)
            Subscribe({name.first, name.second, service, account.kind, account.displayText});
    }
    if (!specialChannel.empty() && !accounts.empty())
        OpenChannel(service, specialChannel, accounts.back().kind);
}

// Closes the service's channels, except those that another service uses, too.
void CMgrMsg::DisconnectService(int service)
{
    const auto ended = m_connections.extract(service);
    if (!ended)
        return;
    for (const auto& [messageId, messageKey] : ended.mapped().symbols)
        RemoveMsgRef(messageId, messageKey);
    for (const auto& [name, accountKind] : ended.mapped().channels) {
        if (!FindAccountKind(name))
            NyTMsgDisconnect(name);
    }
    SendToListeners(WM_TRADE_MESSAGE, CHANNELS_SETTLED, 0);
}

void CMgrMsg::ConnectRouterChannels(const std::vector<CString>& names)
{
    for (cstr name : names)
        OpenChannel(ROUTER, name, NO_ACCOUNT);
}

// DisconnectRouterChannels closes the channels of the order router, and clears their records, which the next user must
// not see.
void CMgrMsg::DisconnectRouterChannels()
{
    if (!m_connections.contains(ROUTER))
        return;
    const auto channels = m_connections.at(ROUTER).channels;
    for (const auto& [name, symbol] : std::map(m_symbols)) {
        if (channels.contains(name.first)) {
            symbol->ClearData();
            Tell(TradeMsgNotice::Closed, *symbol);
        }
    }
    DisconnectService(ROUTER);
}

std::map<CString, bool> CMgrMsg::GetChannelStates() const
{
    std::map<CString, bool> states;
    for (const auto& [service, connection] : m_connections) {
        for (const auto& [name, accountKind] : connection.channels)
            states[name] = m_connectedChannels.contains(name);
    }
    return states;
}

bool CMgrMsg::AddMsgRef(cstr messageId, cstr messageKey, int service)
{
    return Subscribe({messageId, messageKey, service});
}

void CMgrMsg::RemoveMsgRef(cstr messageId, cstr messageKey)
{
    if (const SharedSymbol symbol = Find({messageId, messageKey}); symbol && --symbol->references == 0) {
        NyTRemoveMsg(messageId, messageKey);
        m_symbols.erase({messageId, messageKey});
    }
}

// Runs on a thread of the message module, so the notice is posted to the window.
BOOL CMgrMsg::TradeMsgNotify(int kind, LPARAM handle)
{
    return ::PostMessage(m_hWnd, WM_TRADE_MESSAGE, kind, handle);
}

void CMgrMsg::OnTradeMessage(int kind, LPARAM handle)
{
    const TradeMsgNotice notice = NyTMGetNotify(handle);
    if (notice.kind != kind)
        return;
    if (kind == TradeMsgNotice::Channels)
        OnChannelStates(notice);
    else if (kind == TradeMsgNotice::Pushed)
        OnPushedRecord(notice.text);
    else
        OnSymbolNotice(notice);
}

// Tells the listeners which channels are connected. When one has just been connected, all its records are read, since
// some may have arrived without a notice.
void CMgrMsg::OnChannelStates(const TradeMsgNotice& notice)
{
    for (cstr channel : Split(notice.channels, ',', EmptyParts::Skip)) {
        if (notice.state == ChannelState::Connected)
            m_connectedChannels.insert(channel);
        else
            m_connectedChannels.erase(channel);
        Tell(notice.kind, {.messageId = channel,
                           .accountKind = FindAccountKind(channel).value_or(NO_ACCOUNT),
                           .state = notice.state});
        for (const auto& [name, symbol] : std::map(m_symbols)) {
            if (name.first == channel && notice.state == ChannelState::Connected && FindAccountKind(channel)
                && symbol->UpdateData(1, NyTGetMsgSymbolCount(name.first, name.second)))
                Tell(TradeMsgNotice::Records, *symbol);
        }
    }
    if (notice.state == ChannelState::ServerSilent)
        Host().ShowNotice({}, LoadString(IDS_SERVER_SILENT));
    SendToListeners(WM_TRADE_MESSAGE, CHANNELS_SETTLED, notice.state);
}

void CMgrMsg::OnPushedRecord(cstr record)
{
    auto head = PushRecord::Read(record).head;
    const SharedSymbol symbol = Find({head[PushRecord::MessageId], head[PushRecord::MessageKey]});
    if (!symbol)
        return;
    symbol->instantData = record;
    for (ITradeDataUpdateEvent* listener : std::vector(m_pushListeners)) {
        if (std::ranges::count(m_pushListeners, listener) > 0)
            listener->OnTradeDataUpdate(TradeMsgNotice::Pushed, *symbol);
    }
}

void CMgrMsg::OnSymbolNotice(const TradeMsgNotice& notice)
{
    const SharedSymbol symbol = Find({notice.messageId, notice.messageKey});
    if (!symbol)
        return;
    if (notice.kind == TradeMsgNotice::NewDay || notice.kind == TradeMsgNotice::Closed)
        symbol->ClearData();
    else if (notice.kind == TradeMsgNotice::InstantText)
        symbol->instantData = notice.text;
    else if (!symbol->UpdateData(notice.first, notice.count))
        return;
    Tell(notice.kind, *symbol);
}

void CMgrMsg::OpenChannel(int service, cstr name, int accountKind)
{
    const bool isOpen = FindAccountKind(name).has_value();
    m_connections[service].channels.emplace(name, accountKind);
    if (!isOpen)
        NyTMsgConnect(name);
}

std::optional<int> CMgrMsg::FindAccountKind(cstr channel) const
{
    for (const auto& [service, connection] : m_connections) {
        if (connection.channels.contains(channel))
            return connection.channels.at(channel);
    }
    return std::nullopt;
}

bool CMgrMsg::Subscribe(CMsgSymbol wanted)
{
    const SymbolName name{wanted.messageId, wanted.messageKey};
    SharedSymbol symbol = Find(name);
    if (symbol) {
        symbol->MarkAllChanged();
    } else if (NyTAddMsg(name.first, name.second)) {
        symbol = m_symbols[name] = std::make_shared<CMsgSymbol>(std::move(wanted));
        symbol->UpdateData(1, NyTGetMsgSymbolCount(name.first, name.second));
    } else {
        return false;
    }
    ++symbol->references;
    if (!symbol->rows.empty())
        Tell(TradeMsgNotice::Records, *symbol);
    return true;
}

CMgrMsg::SharedSymbol CMgrMsg::Find(const SymbolName& name) const
{
    const auto found = m_symbols.find(name);
    return found == m_symbols.end() ? nullptr : found->second;
}

void CMgrMsg::Tell(int kind, const CMsgSymbol& symbol) const
{
    SendToListeners(WM_TRADE_MESSAGE, kind, reinterpret_cast<LPARAM>(&symbol));
}
