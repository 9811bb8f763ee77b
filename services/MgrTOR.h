#pragma once

#include "services/MgrObj.h"

// The order router of a sales user. Listeners get WM_ROUTER_EVENT as it came.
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
