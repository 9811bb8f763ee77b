#include "tsplugin/core/Request.h"

#include "tsplugin/core/ParserEngine.h"

namespace Ts {
namespace {

using Stage = CTrevaneFmt::Stage;

constexpr int mixedSubBrokerageCommands[] = {3, 4, 6};
constexpr std::size_t mostLoggedAnswerBytes = 16 << 10;

void Require(bool isSound)
{
    if (!isSound)
        throw std::invalid_argument("the message cannot go this way");
}

bool IsMultiTrade(const CXMLParser& message)
{
    return message.IsMultiRow() || message.form == AnswerForm::Blocks;
}

bool IsPlainName(View name)
{
    return !name.empty() && std::ranges::all_of(name, [](unsigned char letter) {
        return letter < 0x80 && (std::isalnum(letter) || letter == '_');
    });
}

// Returns the part of an answer that may be logged. It ends before the first "Cookie", wherever that stands, since this
// ticket is as good as a login.
std::string AnswerForLog(const CXMLParser& message, View answer)
{
    const View start = answer.substr(0, message.HasSecrets() ? 0 : mostLoggedAnswerBytes);
    return std::string(start.substr(0, start.find("Cookie")));
}

}  // namespace

CRequest::CRequest(Settings settings, std::shared_ptr<const Logs> logs, int marketType, int command,
                   ResultHolder* holder)
    : m_settings(std::move(settings))
    , m_logs(std::move(logs))
    , m_marketType(marketType)
    , m_command(command)
    , m_messages(CreateMessageParsers(m_settings.serviceFlags, marketType, command))
    , m_writer(holder)
    , m_isSubBrokerage(marketType == Market::SubBrokerage)
{
}

void CRequest::SetCallerText(cstr text)
{
    m_callerText = text;
    m_isSubBrokerage |= m_marketType == Market::Mixed && std::ranges::count(mixedSubBrokerageCommands, m_command) > 0;
}

// Builds all messages before sending the first one, and waits for all answers before reading the first one.
void CRequest::Post(const RequestArguments& arguments)
{
    std::vector<ReqInfo> requests;
    for (const CXMLParser* message : m_messages)
        requests.push_back(BuildPost(*message, arguments));

    std::vector<Answer> answers;
    const auto read = [&](std::size_t i) {
        ReadAnswer(*m_messages[i], std::move(answers[i]), Stage::Sending, requests[i].Duration,
                   fmt::format("Url=[{}?{}]", requests[i].URL, requests[i].BodyForLog));
    };
    for (ReqInfo& request : requests) {
        if (!answers.emplace_back(CReqMgr(m_settings, *m_logs).Send(request, m_writer.GetResultHolder().bodySent)))
            return read(answers.size() - 1);
    }
    for (std::size_t i = 0; i < answers.size() && m_writer.GetOutcome() == Outcome::Done; ++i)
        read(i);
}

void CRequest::BuildForSocket(const RequestArguments& arguments, SocketReqInfo& socket)
{
    Require(IsTrade());
    const CXMLParser& message = *m_messages.front();
    const CString name = message.socketName ? message.socketName : PageName(message);
    const CString body = BuildBody(message, arguments);
    Result<Envelope> envelope = CReqMgr(m_settings, *m_logs).WrapBody(body, m_settings.SocketEncrypt != 0);
    if (!envelope)
        return ReadAnswer(message, envelope.error(), Stage::Sending, 0,
                          fmt::format("API=[{}?{}]", name, FormForLog(body)));

    const int timeOut = IsMultiTrade(message) ? m_settings.MultiTradeSocketTimeout : m_settings.TradeSocketTimeout;
    socket = {name, body, FormForLog(body), std::move(envelope->headers), std::move(envelope->bytes), timeOut};
    // true: the caller now sends the request, so the broker may get it
    m_writer.GetResultHolder().bodySent = true;
}

void CRequest::ReadFromSocket(const SocketReqInfo& socket)
{
    Require(IsTrade());
    ReadAnswer(*m_messages.front(), CReqMgr::UnwrapAnswer({socket.Data, socket.Headers}), Stage::Reading,
               socket.Duration, fmt::format("API=[{}?{}]", socket.ApiName, FormForLog(socket.Body)));
}

CString CRequest::PageName(const CXMLParser& message) const
{
    Require(message.page || IsPlainName(m_callerText));
    return message.page ? message.page : m_callerText;
}

CString CRequest::BuildBody(const CXMLParser& message, const RequestArguments& arguments)
{
    ResultHolder& holder = m_writer.GetResultHolder();
    m_firstSent = message.form == AnswerForm::Blocks ? holder.blocks.size() : holder.records.size();
    std::ranges::transform(arguments.accounts, std::back_inserter(m_tradeKeys), &AccountEntry::tradeKey);

    const int ownLevel = m_marketType == Market::Futures ? m_settings.FuturePwdLevel : m_settings.StockPwdLevel;
    return CFormWriter(message, m_settings, m_isSubBrokerage ? m_settings.HKPwdLevel : ownLevel, holder)
        .BuildFormBody(arguments);
}

ReqInfo CRequest::BuildPost(const CXMLParser& message, const RequestArguments& arguments)
{
    const int tradeTimeOut = IsMultiTrade(message) ? m_settings.MultiTradeHttpTimeout : m_settings.TradeHttpTimeout;
    const CString body = BuildBody(message, arguments);
    return {.URL = m_settings.ServerOf(m_isSubBrokerage, message.IsTradeRequest()) + PageName(message) + ".aspx",
            .Body = body,
            .BodyForLog = message.HasSecrets() ? CString("****") : FormForLog(body),
            .Timeout = message.IsTradeRequest() ? tradeTimeOut : m_settings.HttpTimeout,
            .stop = m_writer.GetResultHolder().stop};
}

void CRequest::ReadAnswer(const CXMLParser& message, Answer answer, Stage stage, int durationMs, cstr requestForLog)
{
    m_isAnswered = answer.has_value();
    const std::string start = answer ? AnswerForLog(message, *answer) : std::string();
    if (answer)
        CParserEngine(message, m_writer, m_firstSent).HandleAnswer(*std::move(answer));
    else
        m_writer.Fail(ResultCode::Failed, stage, answer.error().detail);

    const ResultHolder& holder = m_writer.GetResultHolder();
    const bool hasFailed = m_writer.GetOutcome() == Outcome::Failed;
    CString line = fmt::format("Dur=[{:6}] {} Err=[{}] Code=[{}] Msg=[{}] {}", durationMs, requestForLog, holder.code,
                               holder.errorCode, holder.errorText, hasFailed || ShouldLogAnswer(message) ? start : "");
    // Removes the user's keys from the line for the log: the server may have repeated them in its answer.
    for (cstr key : m_tradeKeys) {
        if (!key.empty())
            line.Replace(key, "****");
    }
    m_logs->trade.Write(hasFailed, line);
}

bool CRequest::ShouldLogAnswer(const CXMLParser& message) const
{
    constexpr int ofTrades = 1 | 2, ofStatusQueries = 4;
    return (message.IsTradeRequest() && (m_settings.LogLevel & ofTrades))
           || (message.IsStatusQuery() && (m_settings.LogLevel & ofStatusQueries));
}

}  // namespace Ts
