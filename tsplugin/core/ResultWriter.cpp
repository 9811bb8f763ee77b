#include "tsplugin/core/ResultWriter.h"

#include "protocol/envelope/Texts.h"

namespace Ts {
namespace {

CString RequestXml(const RequestEcho& request)
{
    CString xml = fmt::format("<Request Cmd='{}' SubCmd= '{}'>\r\n\t<ParametersArray Count='1'>\r\n"
                              "\t\t<Parameters Count='{}'>\r\n",
                              request.marketType, request.command, request.row.size());
    for (std::size_t i = 0; i < request.row.size(); ++i)
        xml += fmt::format("\t\t\t<P{0}>{1}</P{0}>\r\n", i, EscapeXml(request.row[i]));
    return xml + "\t\t</Parameters>\r\n\t</ParametersArray>\r\n</Request>\r\n";
}

}  // namespace

CTrevaneFmt::CTrevaneFmt(ResultHolder* callersHolder)
    : m_holder(callersHolder ? *callersHolder : m_ownHolder)
{
    m_holder.code = ResultCode::Success;
    m_holder.errorCode = m_holder.errorText = m_holder.serverTime = {};
    m_holder.clientFlag = m_holder.bodySent = m_holder.isRefusal = false;
    m_holder.followUp.reset();
}

void CTrevaneFmt::Fail(int code, Stage stage, cstr description)
{
    m_holder.code = code;
    m_holder.clientFlag = stage == Stage::Sending;
    m_holder.errorCode = std::to_string(code);
    m_holder.errorText = description;
    m_dataXml.clear();
}

void CTrevaneFmt::Refuse(cstr errorCode, cstr description)
{
    Fail(ResultCode::Failed, Stage::Reading, description);
    m_holder.errorCode = errorCode;
    m_holder.isRefusal = true;
}

void CTrevaneFmt::GiveUp()
{
    Fail(ResultCode::Failed, Stage::Reading, "Time Out");
    m_holder.errorCode.clear();
}

void CTrevaneFmt::SetRequestEcho(RequestEcho followUp)
{
    m_holder.code = ResultCode::FollowUp;
    m_holder.clientFlag = false;
    m_holder.followUp = std::move(followUp);
}

int CTrevaneFmt::GetOutcome() const
{
    if (m_holder.code == ResultCode::FollowUp)
        return Outcome::FollowUp;
    return m_holder.code == ResultCode::Success ? Outcome::Done : Outcome::Failed;
}

CString CTrevaneFmt::WriteXml()
{
    if (m_holder.code == ResultCode::FollowUp)
        return RequestXml(*m_holder.followUp);
    std::string head = fmt::format("<?xml version='1.0' encoding='big5' ?>\r\n<Result Code='{}'>\r\n", m_holder.code);
    if (m_holder.code != ResultCode::Success) {
        head += fmt::format("\t<Error>\r\n\t\t<ErrCode>{}</ErrCode>\r\n\t\t<Desc>{}</Desc>\r\n"
                            "\t\t<ClientError>{:d}</ClientError>\r\n\t</Error>\r\n",
                            EscapeXml(m_holder.errorCode), EscapeXml(m_holder.errorText), m_holder.clientFlag);
    }
    head += fmt::format("\t<Data>\r\n\t\t<ServerTime>{}</ServerTime>\r\n", EscapeXml(m_holder.serverTime));
    return std::move(m_dataXml.insert(0, head).append("\t</Data>\r\n</Result>"));
}

}  // namespace Ts
