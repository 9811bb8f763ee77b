// Sending and posting messages, for workers and service modules, too. Any thread may call these functions unless their
// comment says otherwise.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"
#include "platform/windows/Handle.h"

#include <memory>
#include <type_traits>
#include <typeinfo>

constexpr UINT WM_USER = 0x0400, WM_APP = 0x8000;
constexpr UINT PM_NOREMOVE = 0, PM_REMOVE = 1;

struct MSG {
    HWND hwnd;
    UINT message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    CPoint pt{0, 0};  // where the pointer was on the screen, for key and mouse messages
};

// An object of any type that travels with a posted message.
class PostedObject {
public:
    PostedObject() = default;
    template <class T>
    explicit PostedObject(std::unique_ptr<T> object)
        : m_object(object.release(), Deleter{&s_kind<T>})
    {
    }

    void* Get() const { return m_object.get(); }
    bool Is(const std::type_info& type) const { return m_object && m_object.get_deleter().kind->type == type; }
    void* Release() { return m_object.release(); }

private:
    struct Kind {
        const std::type_info& type;
        void (*destroy)(void*);
    };
    template <class T>
    static constexpr Kind s_kind{typeid(T), [](void* object) { delete static_cast<T*>(object); }};
    struct Deleter {
        const Kind* kind;
        void operator()(void* object) const { kind->destroy(object); }
    };

    std::unique_ptr<void, Deleter> m_object;
};

BOOL IsWindow(HWND hwnd);

// Runs the handler now and returns its result; 0 for a destroyed window. From another thread the call waits for the
// main thread, and gives up when the window is destroyed.
LRESULT SendMessage(HWND hwnd, UINT message, WPARAM wParam = 0, LPARAM lParam = 0);

// Queues the message; FALSE for a destroyed window. The queue has no limit, so threads that report data merge their
// messages.
BOOL PostMessage(HWND hwnd, UINT message, WPARAM wParam = 0, LPARAM lParam = 0);

// Posts an object; lParam is its address. A handler that takes a std::unique_ptr of the very same type gets the object;
// any other may use it while it runs. The object is also freed when the window has gone.
BOOL PostObject(HWND hwnd, UINT message, WPARAM wParam, PostedObject object);

template <class T>
BOOL PostOwned(HWND hwnd, UINT message, std::unique_ptr<T> object, WPARAM wParam = 0)
{
    return PostObject(hwnd, message, wParam, PostedObject(std::move(object)));
}

template <class T>
requires std::is_class_v<T> BOOL PostOwned(HWND hwnd, UINT message, T value, WPARAM wParam = 0)
{
    return PostOwned(hwnd, message, std::make_unique<T>(std::move(value)), wParam);
}

// Finds the first posted message for `hwnd` (null: any) in first ... last (0, 0: any). An object posted with a removed
// message is freed. Main thread only.
BOOL PeekMessage(MSG* found, HWND hwnd, UINT first, UINT last, UINT remove);

// Runs `call` on the main thread, when its turn among the posted messages comes.
void PostCall(std::function<void()> call);
// Runs `call` on the main thread, unless the window has gone by then.
void PostCall(HWND hwnd, std::function<void()> call);

bool IsMainThread();
