#include "trade/reports/AccountDay.h"

#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"
#include "trade/reports/ReportColumns.h"

#include <utility>

namespace {

constexpr UINT IDS_ERROR_CODE = 37438;  // 錯誤代碼
constexpr UINT IDS_ERROR_TEXT = 37439;  // 錯誤訊息
constexpr UINT IDS_NO_RESULT = 37490;   // 系統錯誤-無法取得結果

TSRequestPtr MakeRequest(ITSObject* service, int accountKind)
{
    switch (MarketOfAccount(accountKind).value_or(ReportMarket::Stock)) {
    case ReportMarket::FutOpt: return NyTPRequest_TFXQueryAll(service);
    case ReportMarket::Overseas: return NyTPRequest_HKQueryMergeOrder(service);
    default: return NyTPRequest_QueryAll(service);
    }
}

CString DescribeFailure(const ITSResult* result)
{
    if (!result || result->GetResultCode() == 0)
        return LoadString(IDS_NO_RESULT);
    CString message = result->GetMessage();
    CDealMgr::XferErrorCode(result->GetResultCode(), message);
    const CString code =
        result->GetErrorCode().empty() ? CString(std::to_string(result->GetResultCode())) : result->GetErrorCode();
    return fmt::format("{}:{}\n{}:{}", LoadString(IDS_ERROR_CODE), code, LoadString(IDS_ERROR_TEXT), message);
}

}  // namespace

bool CAccountDay::Query(cstr tsid, const NyTP_ACCOUNT_INFO& account, HWND window)
{
    CancelRequest();
    m_service = DealMgr()->GetTSObject(tsid);
    m_account = {account.kind, account.accountId};

    NyTP_ACCOUNT_INFO asker;
    const TSRequestPtr request = MakeRequest(m_service, account.kind);
    if (request && CDealMgr::BuildRequestAccInfo(m_service, asker, account.accountId, OrderSource::ByHand, account.kind)
        && request->SetAccountInfo(asker) >= 0 && request->Call({window, WM_TRADE_REQUEST_DONE, ++m_cookie}) >= 0) {
        m_request = request;
        return true;
    }
    m_orders.reset();
    m_failure = DescribeFailure(nullptr);
    return false;
}

CAccountDay::Answer CAccountDay::TakeAnswer(LPARAM cookie)
{
    if (!m_request || cookie != m_cookie)
        return Answer::Outdated;
    const TSResultPtr result = std::exchange(m_request, nullptr)->GetResult();
    m_orders = result ? NyTPResult_QueryAll(*result) : std::nullopt;
    for (const auto& [oid, orderNo] : std::exchange(m_noticedMeanwhile, {}))
        LookUp(oid, orderNo);
    if (m_orders)
        return Answer::Arrived;
    m_failure = DescribeFailure(result.get());
    return Answer::Failed;
}

const NyTP_QUERYORDER_RECORD* CAccountDay::LookUp(cstr oid, cstr orderNo)
{
    if (IsAsking())
        m_noticedMeanwhile.emplace_back(oid, orderNo);
    if (!m_orders)
        return nullptr;
    const auto found = oid.empty() ? NyTPGet_QueryOrderMatch2(m_service, m_account, orderNo)
                                   : NyTPGet_QueryOrderMatch(m_service, m_account, oid);
    bool isNew = false;
    return found ? m_orders->GetAt(m_orders->Update(found->order, isNew)) : nullptr;
}

const NyTP_QUERYORDER_RECORD* CAccountDay::Find(cstr key) const
{
    if (!m_orders)
        return nullptr;
    const auto found = std::ranges::find(*m_orders, key, &NyTP_QUERYORDER_RECORD::Key);
    return found != m_orders->end() ? &*found : nullptr;
}

void CAccountDay::Forget()
{
    CancelRequest();
    m_orders.reset();
}

void CAccountDay::CancelRequest()
{
    if (const TSRequestPtr request = std::exchange(m_request, nullptr))
        request->Cancel();
    m_noticedMeanwhile.clear();
}
