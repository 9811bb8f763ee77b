#pragma once

#include "protocol/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services);

// EmbeddedGrantOf returns the rights and settings that a user gets when he logs in to the embedded services or to the
// embedded broker.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
