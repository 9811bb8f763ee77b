#pragma once

// WATCHES_FREED_MEMORY: a sanitizer has operators of its own, which must stay in place.
#if defined(__has_feature)
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#define WATCHES_FREED_MEMORY
#endif
#endif

// WipeStack: a short text lies in the stack itself, so a password that was typed or sent would stay there when the
// dialog or request has ended.
void WipeStack();
