#pragma once

// Does the kernel name another user, or nobody any more, at the other end of a TCP connection within this machine? TCP
// itself does not tell. A kernel that cannot say leaves callers to the keys that they must show.
bool IsFromOtherUser(int connection);
