#pragma once

// IsFromOtherUser returns true if the caller at the other end of a TCP connection within this machine is another user,
// or has hung up. If the kernel does not tell who has opened a connection, it returns false: then only the keys that
// callers must show protect the server.
bool IsFromOtherUser(int connection);
