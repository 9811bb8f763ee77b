#pragma once

// WATCHES_FREED_MEMORY: a sanitizer is on. It has its own operator delete, which must not be replaced.
#if defined(__has_feature)
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#define WATCHES_FREED_MEMORY
#endif
#endif

// WipeStack clears the stack below its caller: a password that was typed or sent would stay there after its dialog or
// request has ended.
void WipeStack();
