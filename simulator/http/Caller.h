#pragma once

// True if the caller at the other end of a TCP connection within this machine is another user, or has hung up.
// Kernels that do not tell whose a connection is give false: there the keys that callers must show are the only
// protection.
bool IsFromOtherUser(int connection);
