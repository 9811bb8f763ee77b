#pragma once

#include "protocol/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services);

// The grant of a login to the embedded services. Their trade login grants the same.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
