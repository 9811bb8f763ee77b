#pragma once

#include "platform/windows/CmdTarget.h"

class CMenu;
struct WebFunctionAnswer;

// The commands that lead to the active broker's web pages. Those that he has no page for are grey.
class CBrokerCommands : public CCmdTarget {
public:
    explicit CBrokerCommands(CWnd& frame)
        : m_frame(frame)
    {
    }

    static void AdjustMenu(CMenu& menu);  // hides what the broker does not offer

    void OpenAnswer(const WebFunctionAnswer& answer);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPage(UINT command);
    void OnTrustedPage(UINT command);
    void OnLink(UINT command);
    void OnUpdatePage(CCmdUI* item);
    void OnWebFunction(UINT command);
    void OnUpdateWebFunction(CCmdUI* item);

    CWnd& m_frame;
};

// Opens the broker's page `number`. `address` and `handlerClass` are used where the broker's configuration names none.
bool RunBrokerPage(int number, cstr address = {}, cstr handlerClass = {});
