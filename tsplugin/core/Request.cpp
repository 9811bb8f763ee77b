#include "tsplugin/core/Request.h"

#include "tsplugin/core/ParserEngine.h"

namespace Ts {
namespace {

using Stage = CTrevaneFmt::Stage;

constexpr int mixedSubBrokerageQuery = 6;
constexpr std::size_t mostLoggedAnswerBytes = 16 << 10;

void Require(bool isSound)
{
    if (!isSound)
        throw std::invalid_argument("the message cannot go this way");
}

bool IsPlainName(View name)
{
    return !name.empty() && std::ranges::all_of(name, [](unsigned char letter) {
        return letter < 0x80 && (std::isalnum(letter) || letter == '_');
    });
}

}  // namespace

CRequest::CRequest(Settings settings, std::shared_ptr<const Logs> logs, int marketType, int command,
                   ResultHolder* holder)
    : m_settings(std::move(settings))
    , m_logs(std::move(logs))
    , m_marketType(marketType)
    , m_command(command)
    , m_message(FindMessage(m_settings.serviceFlags, marketType, command))
    , m_writer(holder)
    , m_isSubBrokerage(marketType == Market::SubBrokerage)
{
}

void CRequest::SetCallerText(cstr text)
{
    m_callerText = text;
    m_isSubBrokerage |= m_marketType == Market::Mixed && m_command == mixedSubBrokerageQuery;
}

void CRequest::Post(const RequestArguments& arguments)
{
    const bool isTrade = m_message->Is(Trade);
    const int tradeTimeOut = m_message->Is(MultiRow) ? m_settings.MultiTradeHttpTimeout : m_settings.TradeHttpTimeout;
    ResultHolder& holder = m_writer.GetResultHolder();
    ReqInfo request{.URL = m_settings.ServerOf(m_isSubBrokerage, isTrade) + PageName() + ".aspx",
                    .Body = BuildBody(arguments),
                    .Timeout = isTrade ? tradeTimeOut : m_settings.HttpTimeout,
                    .stop = holder.stop};

    Answer answer = CReqMgr(m_settings, *m_logs).Send(request, holder.bodySent);
    ReadAnswer(std::move(answer), Stage::Sending, request.Duration,
               fmt::format("Url=[{}?{}]", request.URL, FormForLog(request.Body)));
}

void CRequest::BuildForSocket(const RequestArguments& arguments, SocketReqInfo& socket)
{
    Require(m_message->Is(Trade));
    const CString body = BuildBody(arguments);
    Result<Envelope> envelope = CReqMgr(m_settings, *m_logs).WrapBody(body, m_settings.SocketEncrypt != 0);
    if (!envelope)
        return ReadAnswer(envelope.error(), Stage::Sending, 0,
                          fmt::format("API=[{}?{}]", PageName(), FormForLog(body)));

    const int timeOut = m_message->Is(MultiRow) ? m_settings.MultiTradeSocketTimeout : m_settings.TradeSocketTimeout;
    socket = {PageName(), body, FormForLog(body), std::move(envelope->headers), std::move(envelope->bytes), timeOut};
    m_writer.GetResultHolder().bodySent = true;  // it is out of our hands
}

void CRequest::ReadFromSocket(const SocketReqInfo& socket)
{
    Require(m_message->Is(Trade));
    ReadAnswer(CReqMgr::UnwrapAnswer({socket.Data, socket.Headers}), Stage::Reading, socket.Duration,
               fmt::format("API=[{}?{}]", socket.ApiName, FormForLog(socket.Body)));
}

CString CRequest::PageName() const
{
    Require(m_message->page || IsPlainName(m_callerText));
    return m_message->page ? m_message->page : m_callerText;
}

CString CRequest::BuildBody(const RequestArguments& arguments)
{
    ResultHolder& holder = m_writer.GetResultHolder();
    m_firstSent = holder.records.size();
    std::ranges::transform(arguments.accounts, std::back_inserter(m_tradeKeys), &AccountEntry::tradeKey);

    const int ownLevel = m_marketType == Market::Futures ? m_settings.FuturePwdLevel : m_settings.StockPwdLevel;
    return CFormWriter(*m_message, m_settings, m_isSubBrokerage ? m_settings.HKPwdLevel : ownLevel, holder)
        .BuildFormBody(arguments);
}

void CRequest::ReadAnswer(Answer answer, Stage stage, int durationMs, cstr requestForLog)
{
    m_isAnswered = answer.has_value();
    const std::string start = answer ? answer->substr(0, mostLoggedAnswerBytes) : std::string();
    if (answer)
        CParserEngine(*m_message, m_writer, m_firstSent).HandleAnswer(*std::move(answer));
    else
        m_writer.Fail(ResultCode::Failed, stage, answer.error().detail);

    const ResultHolder& holder = m_writer.GetResultHolder();
    const bool hasFailed = holder.code != ResultCode::Success;
    CString line = fmt::format("Dur=[{:6}] {} Err=[{}] Code=[{}] Msg=[{}] {}", durationMs, requestForLog, holder.code,
                               holder.errorCode, holder.errorText, hasFailed || ShouldLogAnswer() ? start : "");
    // A server may quote the key in its answer.
    for (cstr key : m_tradeKeys) {
        if (!key.empty())
            line.Replace(key, "****");
    }
    m_logs->trade.Write(hasFailed, line);
}

bool CRequest::ShouldLogAnswer() const
{
    constexpr int ofTrades = 1 | 2, ofStatusQueries = 4;
    return (m_message->Is(Trade) && (m_settings.LogLevel & ofTrades))
           || (m_message->Is(StatusQuery) && (m_settings.LogLevel & ofStatusQueries));
}

}  // namespace Ts
