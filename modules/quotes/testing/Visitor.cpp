/*
 * Opens a visitor session, gives its key to the quote module, connects both channels and closes
 * the session again, which leaves the connections open.
 */
#include "modules/quotes/testing/Visitor.h"

#include "modules/quotes/Connection.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"

bool ConnectAsVisitor(CEmbeddedServices& services)
{
    CLoginService& login = services.Login().Service();
    const CString key = login.OpenSession("visitor", [](SessionEnd, cstr) {});
    NyDSetAuth({key});
    const bool isConnected = NyDDBConnect({}) && NyDRTConnect({});
    login.CloseSession(key);
    return isConnected;
}
