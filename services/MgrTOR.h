#pragma once

#include "services/MgrObj.h"

// Manager of the order router for sales users. Passes WM_ROUTER_EVENT on to its listeners.
class CMgrTOR : public CMgrObj {
public:
    CMgrTOR()
        : CMgrObj("MgrTOR")
    {
    }

    void TermPre() override;

    void Connect();
    void Disconnect();

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnRouterEvent(WPARAM wParam, LPARAM lParam);
};
