#pragma once

#include "modules/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer();

// The trade login of the embedded broker grants the same.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
