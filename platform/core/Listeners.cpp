#include "platform/core/Listeners.h"

#include "platform/core/Files.h"

#include <dlfcn.h>

std::shared_ptr<const ListenerCaller> FindListenerCaller(const void* listener)
{
    static const auto plain = std::make_shared<const ListenerCaller>([](const std::function<void()>& call) { call(); });
    // An object begins with the address of its class's virtual functions, a table in the library of the class.
    Dl_info library{};
    dladdr(*static_cast<void* const*>(listener), &library);
    const auto found = listenerCallers.find(Path(library.dli_fname ? library.dli_fname : "").filename().string());
    return found == listenerCallers.end() ? plain : found->second;
}
