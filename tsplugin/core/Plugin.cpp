#include "tsplugin/core/Plugin.h"

#include "protocol/envelope/EncryptEngine.h"
#include "tsplugin/core/ParserEngine.h"
#include "tsplugin/core/Request.h"
#include "tsplugin/resources/Resources.h"

namespace Ts {
namespace {

constexpr int checkTimeOutSecs = 120;

CTime NextMomentAt(int hhmm)
{
    const CTime now = CTime::GetCurrentTime(), today(now.GetDate(), hhmm * 100);
    return today < now ? today + SECONDS_PER_DAY : today;
}

bool HasTradeServer(int marketType)
{
    return marketType == Market::Securities || marketType == Market::Futures || marketType == Market::SubBrokerage;
}

void AddMissing(Row& known, const Row& ids)
{
    for (cstr id : ids) {
        if (std::ranges::count(known, id) == 0)
            known.push_back(id);
    }
}

RequestArguments RowOrBatch(cstr callerText, const AccountList& accounts, const RowList& rows, const BatchMap& batch)
{
    return {.accounts = accounts, .rows = rows, .batch = callerText.empty() ? &batch : nullptr};
}

}  // namespace

int DUZObj::Init(cstr initData)
try {
    CEncryptEngine::Get();
    return m_state.With([&](State& state) {
        Settings& settings = state.settings;
        if (!settings.Read(initData))
            return 0;
        state.nextStockReset = NextMomentAt(settings.StockResetTime);
        state.nextFutureReset = NextMomentAt(settings.FutureResetTime);

        const Path folder = settings.LogFolder.empty() ? DataFolder() / "Log" : Path(settings.LogFolder.c_str());
        state.logs = std::make_shared<const Logs>(Logs{{folder, "VEL"}, {folder, "TS"}});
        state.logs->transport.Write(
            false, fmt::format("DOZAR Init OK Enc={} EncMethod={}", settings.Encrypt, settings.EncryptMethod));
        return 1;
    });
} catch (const std::exception&) {
    return 0;
}

void DUZObj::Release()
{
    m_state.With([](State& state) {
        state.logs.reset();
        state.lastContact = state.lastHKContact = {};
        std::exchange(state.release, {}).request_stop();
    });
    SetSessionText({});
    m_hasResources = false;
}

int DUZObj::RequestUrl(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                       const RowList& rows, const RowTagList* rowTags, CString& resultXml, ResultHolder* holder)
{
    return Run(Way::Post, marketType, command, resultXml, holder, [&](CRequest& request) {
        request.Post({accounts, rows, &signatures, rowTags});
    });
}

int DUZObj::RequestUrl2(int marketType, int command, cstr callerText, const AccountList& accounts, const RowList& rows,
                        const BatchMap& batch, CString& resultXml, ResultHolder* holder)
{
    return Run(Way::Post, marketType, command, resultXml, holder, [&](CRequest& request) {
        request.SetCallerText(callerText);
        request.Post(RowOrBatch(callerText, accounts, rows, batch));
    });
}

int DUZObj::Request(int marketType, int command, const AccountList& accounts, const SignatureList& signatures,
                    const RowList& rows, const RowTagList* rowTags, SocketReqInfo& socket, CString& resultXml,
                    ResultHolder* holder)
{
    return Run(Way::Build, marketType, command, resultXml, holder, [&](CRequest& request) {
        request.BuildForSocket({accounts, rows, &signatures, rowTags}, socket);
    });
}

int DUZObj::Request2(int marketType, int command, cstr callerText, const AccountList& accounts, const RowList& rows,
                     const BatchMap& batch, SocketReqInfo& socket, CString& resultXml, ResultHolder* holder)
{
    return Run(Way::Build, marketType, command, resultXml, holder, [&](CRequest& request) {
        request.SetCallerText(callerText);
        request.BuildForSocket(RowOrBatch(callerText, accounts, rows, batch), socket);
    });
}

int DUZObj::Request3(int marketType, int command, const SocketReqInfo& socket, CString& resultXml, ResultHolder* holder)
{
    return Run(Way::Read, marketType, command, resultXml, holder,
               [&](CRequest& request) { request.ReadFromSocket(socket); });
}

void DUZObj::CheckTradeConnection(int marketType)
try {
    const State state = m_state.Get();
    if (!state.logs || !IsCheckDue(state, marketType))
        return;

    const bool isHK = marketType == Market::SubBrokerage;
    ReqInfo check{.URL = state.settings.ServerOf(isHK, true) + "/check.aspx",
                  .Timeout = checkTimeOutSecs,
                  .EncryptAllowed = false,
                  .stop = state.release.get_token()};
    const auto start = CServerClock::Uptime();
    bool isSent = false;
    if (Answer answer = CReqMgr(state.settings, *state.logs).Send(check, isSent)) {
        CTrevaneFmt writer(nullptr);
        CParserEngine({.form = AnswerForm::Nothing}, writer, 0).HandleAnswer(*std::move(answer));
        LearnClock(writer.GetResultHolder().serverTime, start);
    } else {
        state.logs->trade.Write(true,
                                fmt::format("CheckTradeConnection Fail Cmd=[{}] Url=[{}]", marketType, check.URL));
    }
    NoteContact(marketType);
} catch (const std::exception&) {
    // A failed check of the connection is not reported, since the next call tries again.
}

int DUZObj::IsResetDue(int marketType)
{
    if (marketType != Market::Securities && marketType != Market::Futures)
        return 0;
    return m_state.With([&](State& state) {
        CTime& next = marketType == Market::Securities ? state.nextStockReset : state.nextFutureReset;
        const bool isDue = state.logs && next <= CTime::GetCurrentTime();
        if (isDue)
            next = next + SECONDS_PER_DAY;
        return isDue;
    });
}

int DUZObj::GetBrokerCode(CString& code)
{
    code = LoadText(Text::BrokerCode);
    return 1;
}

int DUZObj::GetBrokerName(CString& name)
{
    name = LoadText(Text::BrokerName);
    return 1;
}

CString DUZObj::GetText2002()
{
    return LoadText(Text::Text2002);
}

std::string_view DUZObj::GetLogo()
{
    return LoadLogo();
}

int DUZObj::LoadResources()
{
    m_hasResources = true;
    return 1;
}

const char* DUZObj::GetResourceXml(unsigned index)
{
    return m_hasResources ? LoadResourceXml(index) : nullptr;
}

int DUZObj::SetProxy(cstr proxy, cstr bypass, cstr user, cstr password)
{
    return m_state.With([&](State& state) {
        if (state.logs)
            state.settings.proxy = {proxy, bypass, user, password};
        return state.logs != nullptr;
    });
}

void DUZObj::SetTimeOffset(int localMinusServerSecs)
{
    m_state.With(
        [&](State& state) { state.settings.serverClock.Set(CTime::GetCurrentTime() + -localMinusServerSecs); });
}

void DUZObj::SetSessionText(cstr text)
{
    m_state.With([&](State& state) {
        Settings& settings = state.settings;
        settings.sessionText = text;
        if (text.empty()) {
            settings.firstIds = settings.secondIds = {};
            settings.idText.clear();
        }
    });
}

void DUZObj::AddUniqueIDs(const Row& first, const Row& second, cstr text)
{
    m_state.With([&](State& state) {
        AddMissing(state.settings.firstIds, first);
        AddMissing(state.settings.secondIds, second);
        state.settings.idText = text;
    });
}

void DUZObj::SetServers(cstr stock, cstr stockForTrade, cstr hk, cstr hkForTrade)
{
    m_state.With([&](State& state) {
        Settings& settings = state.settings;
        if (!stock.empty()) {
            settings.StockServer = stock;
            CString& forTrade = settings.isSimulation ? settings.StockServerSimForTrade : settings.StockServerForTrade;
            forTrade = FirstOf(stockForTrade, settings.ServerOf(false, false));
        }
        if (!hk.empty()) {
            settings.HKStockServer = hk;
            settings.HKStockServerForTrade = FirstOf(hkForTrade, hk);
        }
    });
}

int DUZObj::Run(Way way, int marketType, int command, CString& resultXml, ResultHolder* holder,
                const std::function<void(CRequest&)>& work) noexcept
try {
    State state = m_state.Get();
    if (!state.logs)
        return 0;
    CRequest request(std::move(state.settings), state.logs, marketType, command, holder);
    CTrevaneFmt& writer = request.Writer();
    writer.GetResultHolder().bodySent = way == Way::Read;

    const auto start = CServerClock::Uptime();
    const auto fail = [&](int code, std::string_view why) {
        writer.Fail(code, way == Way::Read ? CTrevaneFmt::Stage::Reading : CTrevaneFmt::Stage::Sending);
        state.logs->trade.Write(true, fmt::format("Cmd=[{}/{}] Err=[{}] Msg=[{}]", marketType, command, code, why));
    };
    try {
        if (request.IsOffered())
            work(request);
        else
            fail(ResultCode::NotOffered, "no such command");
    } catch (const std::exception& error) {
        fail(ResultCode::BadRequest, error.what());
    }

    if (way == Way::Post)
        LearnClock(writer.GetResultHolder().serverTime, start);
    if (way == Way::Post && request.HasTraded() && HasTradeServer(marketType))
        NoteContact(marketType);
    if (way != Way::Build || writer.GetOutcome() != Outcome::Done)
        resultXml = writer.WriteXml();
    return writer.GetOutcome();
} catch (const std::exception&) {
    if (holder)
        holder->code = ResultCode::BadRequest;
    return 0;
}

bool DUZObj::IsCheckDue(const State& state, int marketType)
{
    const bool isHK = marketType == Market::SubBrokerage;
    const int periodSecs = isHK ? state.settings.HKStockTradeCheckPeriod : state.settings.StockTradeCheckPeriod;
    const auto quietSecs = CTime::GetCurrentTime() - (isHK ? state.lastHKContact : state.lastContact);
    return HasTradeServer(marketType) && periodSecs > 0 && quietSecs > periodSecs;
}

void DUZObj::LearnClock(cstr serverTime, CServerClock::Moment asked)
{
    m_state.With([&](State& state) { state.settings.serverClock.Learn(serverTime, asked); });
}

void DUZObj::NoteContact(int marketType)
{
    m_state.With([&](State& state) {
        (marketType == Market::SubBrokerage ? state.lastHKContact : state.lastContact) = CTime::GetCurrentTime();
    });
}

}  // namespace Ts
