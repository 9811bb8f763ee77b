#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Order.h"

namespace Broker {

// Failures that a tester has asked for. Each applies to the next `count` requests.
class COrderFaults {
public:
    void Refuse(int code, std::string text, int count);
    void Drop(int count);  // the next `count` requests are carried out, but not answered
    void Lose(int count);  // the next `count` requests never arrive, and are not answered
    void Deny(int count);  // the next `count` requests are carried out, but answered as refused

    std::optional<Answer> TakeRefusal();
    bool TakeDrop();
    bool TakeLoss();
    bool TakeDenial();

private:
    struct Pending {
        Answer refusal;
        int refusals = 0, drops = 0, losses = 0, denials = 0;
    };

    Guarded<Pending> m_pending;
};

}  // namespace Broker
