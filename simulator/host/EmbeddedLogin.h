#pragma once

#include "protocol/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services);

// The rights and settings that a user gets by a login to the embedded services. A login at the embedded broker brings
// the same.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
