#pragma once

#include "protocol/login/LoginServer.h"

class CEmbeddedServices;
struct LoginUser;

// The address of the quote servers of the second server group.
constexpr const char* SECOND_GROUP_HOST = "127.0.0.2";

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services);

// EmbeddedGrantOf returns the rights and settings that a user gets when he logs in to the embedded services or to the
// embedded broker.
LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId);
