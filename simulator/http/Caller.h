#pragma once

// True when the kernel names another user, or nobody any more, at the other end of a TCP connection within this
// machine. False when the kernel cannot say: then the keys that callers must show have to do.
bool IsFromOtherUser(int connection);
