/*
 * Keeps counters of failures to simulate. Each setter overwrites its own counter, and the matching
 * Take function uses up one count and tells whether there was one. The four counters run
 * independently inside one guarded state.
 */
#include "simulator/broker/OrderFaults.h"

namespace Broker {
namespace {

bool TakeOne(int& count)
{
    // The first test keeps a spent counter at 0: a count of 2 yields true, true, then false.
    return count > 0 && count-- > 0;
}

}  // namespace

void COrderFaults::Refuse(int code, std::string text, int count)
{
    m_pending.With([&](Pending& pending) {
        pending.refusal = {code, std::move(text)};
        pending.refusals = count;
    });
}

void COrderFaults::Drop(int count)
{
    m_pending.With([&](Pending& pending) { pending.drops = count; });
}

void COrderFaults::Lose(int count)
{
    m_pending.With([&](Pending& pending) { pending.losses = count; });
}

void COrderFaults::Deny(int count)
{
    m_pending.With([&](Pending& pending) { pending.denials = count; });
}

std::optional<Answer> COrderFaults::TakeRefusal()
{
    // Copies the refusal, because the remaining counts need it again.
    return m_pending.With(
        [](Pending& pending) { return TakeOne(pending.refusals) ? std::optional(pending.refusal) : std::nullopt; });
}

bool COrderFaults::TakeDrop()
{
    return m_pending.With([](Pending& pending) { return TakeOne(pending.drops); });
}

bool COrderFaults::TakeLoss()
{
    return m_pending.With([](Pending& pending) { return TakeOne(pending.losses); });
}

bool COrderFaults::TakeDenial()
{
    return m_pending.With([](Pending& pending) { return TakeOne(pending.denials); });
}

}  // namespace Broker
