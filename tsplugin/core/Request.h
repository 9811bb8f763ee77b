#pragma once

#include "tsplugin/core/FormWriter.h"
#include "tsplugin/core/ReqMgr.h"
#include "tsplugin/core/ResultWriter.h"

namespace Ts {

// One call of the trade layer, from its arguments to its result.
class CRequest {
public:
    CRequest(Settings settings, std::shared_ptr<const Logs> logs, int marketType, int command, ResultHolder* holder);

    // Sets the broker's page to which the request goes, for commands that do not name one themselves. Some commands of
    // Market::Mixed reach the server of the sub-brokerage only after this call.
    void SetCallerText(cstr text);

    // The three ways to make a request. They throw when the arguments do not fit the message.
    void Post(const RequestArguments& arguments);
    void BuildForSocket(const RequestArguments& arguments, SocketReqInfo& socket);
    void ReadFromSocket(const SocketReqInfo& socket);

    bool IsOffered() const { return !m_messages.empty(); }
    bool HasTraded() const { return IsTrade() && m_isAnswered; }
    CTrevaneFmt& Writer() { return m_writer; }

private:
    bool IsTrade() const { return m_messages.size() == 1 && m_messages.front()->IsTradeRequest(); }
    CString PageName(const CXMLParser& message) const;
    CString BuildBody(const CXMLParser& message, const RequestArguments& arguments);
    ReqInfo BuildPost(const CXMLParser& message, const RequestArguments& arguments);
    void ReadAnswer(const CXMLParser& message, Answer answer, CTrevaneFmt::Stage stage, int durationMs,
                    cstr requestForLog);
    bool ShouldLogAnswer(const CXMLParser& message) const;

    const Settings m_settings;
    const std::shared_ptr<const Logs> m_logs;
    const int m_marketType, m_command;
    const std::vector<const CXMLParser*> m_messages;
    CTrevaneFmt m_writer;

    CString m_callerText;
    bool m_isSubBrokerage;
    bool m_isAnswered = false;
    // where the orders of this request begin in ResultHolder::records or, for AnswerForm::Blocks, in
    // ResultHolder::blocks
    std::size_t m_firstSent = 0;
    Row m_tradeKeys;
};

}  // namespace Ts
