#pragma once

#include "protocol/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services);

// What a login to the embedded services grants a user. A login at the embedded broker grants the same.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
