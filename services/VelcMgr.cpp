#include "services/VelcMgr.h"

#include "modules/log/Log.h"

#include <ranges>

namespace {

constexpr UINT IDS_START_FAILED = 37171;  // 應用程式 %s 開啟失敗

CVelcMgr* s_owner = nullptr;

template <class Step>
Result<> RunStep(const std::vector<CMgrObj*>& managers, const char* stepName, Step step)
{
    const CTickMeter meter(stepName);
    for (CMgrObj* manager : managers) {
        if (!step(*manager))
            return Error{IDS_START_FAILED, fmt::format("{} Failed: {}", stepName, manager->GetName())};
    }
    return {};
}

}  // namespace

CVelcMgr::CVelcMgr()
{
    s_owner = this;
}

CVelcMgr::~CVelcMgr()
{
    Term();
    s_owner = nullptr;
}

Result<> CVelcMgr::Init()
{
    m_order = {&login, &quotes, &quoteApi, &trade, &alerts, &tradeMessages, &router};
    return RunStep(m_order, "CVelcMgr::Init", [](CMgrObj& manager) { return manager.InitPre(); });
}

Result<> CVelcMgr::InitPos(CWnd& parent, ISessionHost& host)
{
    m_host = &host;
    Result<> done =
        RunStep(m_order, "CVelcMgr::InitPos", [&](CMgrObj& manager) { return manager.InitPos(parent, host); });
    profile.Load();
    return done;
}

void CVelcMgr::Term()
{
    const auto managers = std::exchange(m_order, {});
    for (CMgrObj* manager : managers | std::views::reverse)
        manager->TermPre();
    for (CMgrObj* manager : managers | std::views::reverse) {
        manager->TermPos();
        manager->DestroyWindow();  // removes notices that the module has posted and nobody has read
    }
}

// clang-format off
CVelcMgr& GetVelcMgr() { return *s_owner; }
CUserProfile& GetUserProfile() { return s_owner->profile; }
CMgrVels& GetMgrVels() { return s_owner->login; }
CMgrNyd& GetMgrNyd() { return s_owner->quotes; }
CMgrNyT2& GetMgrNyT2() { return s_owner->trade; }
CMgrAlert& GetMgrAlert() { return s_owner->alerts; }
CMgrMsg& GetMgrMsg() { return s_owner->tradeMessages; }
CMgrTOR& GetMgrTOR() { return s_owner->router; }
// clang-format on
