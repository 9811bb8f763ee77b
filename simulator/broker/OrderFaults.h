#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Order.h"

namespace Broker {

// Failures that a tester has asked for. Each applies to the next `count` requests.
class COrderFaults {
public:
    void Refuse(int code, std::string text, int count);
    void Drop(int count);  // no answer, but the request is carried out
    void Lose(int count);  // no answer, and the request never arrives

    std::optional<Answer> TakeRefusal();
    bool TakeDrop();
    bool TakeLoss();

private:
    struct Pending {
        Answer refusal;
        int refusals = 0, drops = 0, losses = 0;
    };

    Guarded<Pending> m_pending;
};

}  // namespace Broker
