#pragma once

#include "simulator/login/Line.h"
#include "simulator/login/LoginService.h"

struct ServiceContext;

// The login service as one of the embedded services: its settings, its simulated connection, and the tester's commands
// for both.
class CLoginHost {
public:
    explicit CLoginHost(ServiceContext& context);

    // Checks a user's name and password. Blocks for as long as the simulated connection takes.
    LoginVerdict LogIn(const Credentials& credentials, std::stop_token stop);

    // True after a login was refused because the program must be updated first.
    bool HasDemandedUpdate() const { return m_hasDemandedUpdate; }

    CLoginService& Service() { return m_service; }
    CLine& Line() { return m_line; }

private:
    void AddLoginCommands();
    void AddLineCommands();

    ServiceContext& m_context;
    CLoginService m_service;
    CLine m_line;
    std::atomic<bool> m_hasDemandedUpdate = false;
};
