// The table that leads messages and commands to a class's handlers:
//
//     const MessageMap CMyWnd::s_messages{&CWnd::s_messages, {
//         {WM_SIZE,                          &CMyWnd::OnSize},       // the signature of CWnd::OnSize
//         {WM_MY_OWN,                        &CMyWnd::OnMyOwn},      // see "any other message"
//         {Command{ID_ZOOM},                 &CMyWnd::OnZoom},       // void(), void(UINT id), BOOL(UINT id)
//         {UpdateCommand{ID_ZOOM},           &CMyWnd::OnUpdateZoom}, // void(CCmdUI*)
//         {ControlEvent{EN_CHANGE, ID_NAME}, &CMyWnd::OnNameTyped},  // like a command
//         {Notification{NM_CLICK, ID_LIST},  &CMyWnd::OnListClick},  // void([UINT id,] Record*, LRESULT*)
//     }};
//
// A handler may leave out parameters from the end. One of a command or notification that answers FALSE lets the
// search go on. Every message may also be taken raw, as LRESULT(WPARAM, LPARAM).
// Any other message gives (wParam, lParam), each as the number, enum, HWND or pointer that the handler asks for;
// a single pointer gets lParam. A std::unique_ptr in lParam's place takes over what PostOwned posted.
#pragma once

#include "platform/windows/Messages.h"

#include <array>
#include <bit>
#include <initializer_list>
#include <utility>
#include <vector>

class CCmdTarget;

// Values of `code` for CCmdTarget::OnCmdMsg; all others are events of controls.
constexpr int CN_COMMAND = 0, CN_UPDATE_COMMAND_UI = -1;
// The value of `code` for a WM_NOTIFY that goes through OnCmdMsg.
constexpr int NotificationCode(int code)
{
    return static_cast<int>(WM_NOTIFY << 16) | (code & 0xFFFF);
}

// MessageKey: names the messages that an entry of a message map handles.
struct MessageKey {
    enum class Kind : std::uint8_t { Message, Command, ReflectedMessage, ReflectedCommand };

    constexpr MessageKey(UINT message)
        : MessageKey(Kind::Message, static_cast<int>(message))
    {
    }
    constexpr MessageKey(Kind keyKind, int keyCode, UINT first = 0, UINT last = 0)
        : kind(keyKind)
        , code(keyCode)
        , firstId(first)
        , lastId(last)
    {
    }

    Kind kind;
    int code;
    UINT firstId;
    UINT lastId;
};

// A WM_COMMAND from a menu, an accelerator or a button. A second id makes Command, ControlEvent or Notification a range
// of ids.
struct Command : MessageKey {
    constexpr explicit Command(UINT id)
        : Command(id, id)
    {
    }
    constexpr Command(UINT first, UINT last)
        : MessageKey(Kind::Command, CN_COMMAND, first, last)
    {
    }
};

struct UpdateCommand : MessageKey {
    constexpr explicit UpdateCommand(UINT id)
        : UpdateCommand(id, id)
    {
    }
    constexpr UpdateCommand(UINT first, UINT last)
        : MessageKey(Kind::Command, CN_UPDATE_COMMAND_UI, first, last)
    {
    }
};

// WM_COMMAND from a control.
struct ControlEvent : MessageKey {
    constexpr ControlEvent(int event, UINT id)
        : ControlEvent(event, id, id)
    {
    }
    constexpr ControlEvent(int event, UINT first, UINT last)
        : MessageKey(Kind::Command, event, first, last)
    {
    }
};

// WM_NOTIFY from a control.
struct Notification : MessageKey {
    constexpr Notification(int event, UINT id)
        : Notification(event, id, id)
    {
    }
    constexpr Notification(int event, UINT first, UINT last)
        : MessageKey(Kind::Command, NotificationCode(event), first, last)
    {
    }
};

// ReflectedEvent: lets a control itself handle an event that it reports to its parent. The control gets events and
// notifications before its parent. It gets WM_CTLCOLOR (as HBRUSH(CDC*, UINT kind)), WM_DRAWITEM, WM_MEASUREITEM (the
// record alone), WM_HSCROLL and WM_VSCROLL only if the parent doesn't handle them.
struct ReflectedEvent : MessageKey {
    constexpr explicit ReflectedEvent(int event)
        : MessageKey(Kind::ReflectedCommand, event, 0, ~0U)
    {
    }
};

struct ReflectedNotification : MessageKey {
    constexpr explicit ReflectedNotification(int event)
        : MessageKey(Kind::ReflectedCommand, NotificationCode(event), 0, ~0U)
    {
    }
};

struct Reflected : MessageKey {
    constexpr explicit Reflected(UINT message)
        : MessageKey(Kind::ReflectedMessage, static_cast<int>(message))
    {
    }
};

// HandlerParameter converts wParam or lParam to the type that a handler's parameter has.
template <class T>
struct HandlerParameter {
    static constexpr bool isAddress = std::is_pointer_v<T>;
    static constexpr const std::type_info* ownedType = nullptr;

    static T From(std::intptr_t word)
    {
        if constexpr (std::is_pointer_v<T>)
            return reinterpret_cast<T>(word);
        else if constexpr (std::is_same_v<T, CPoint>)
            return UnpackPoint(word);
        else
            return static_cast<T>(word);
    }
};

template <class T>
struct HandlerParameter<std::unique_ptr<T>> {
    static constexpr bool isAddress = true;
    static constexpr const std::type_info* ownedType = &typeid(T);

    static std::unique_ptr<T> From(std::intptr_t word) { return std::unique_ptr<T>(reinterpret_cast<T*>(word)); }
};

// MessageEntry: a row of a message map. Its code depends only on the handler's signature, not on its class, which keeps
// message maps cheap to compile.
class MessageEntry {
public:
    using Arguments = std::array<std::intptr_t, 4>;

    struct Signature {
        LRESULT (*call)(const MessageEntry&, CCmdTarget&, const Arguments&);
        std::size_t parameterCount;
        bool answers;
        bool isRaw;
        bool startsWithAddress;
        const std::type_info* ownedType;
    };

    template <class Class, class Answer, class... Parameters>
    MessageEntry(MessageKey key, Answer (Class::*handler)(Parameters...))
        : m_key(key)
        , m_handler(std::bit_cast<AnyHandler>(static_cast<Answer (CCmdTarget::*)(Parameters...)>(handler)))
        , m_signature(&s_signature<Answer, Parameters...>)
    {
    }

    template <class Class, class Answer, class... Parameters>
    MessageEntry(MessageKey key, Answer (Class::*handler)(Parameters...) const)
        : MessageEntry(key, std::bit_cast<Answer (Class::*)(Parameters...)>(handler))
    {
    }

    const MessageKey& GetKey() const { return m_key; }
    const Signature& GetSignature() const { return *m_signature; }
    LRESULT Call(CCmdTarget& target, const Arguments& arguments) const
    {
        return m_signature->call(*this, target, arguments);
    }

private:
    using AnyHandler = void (CCmdTarget::*)();

    template <class Answer, class... Parameters>
    static LRESULT CallAs(const MessageEntry& entry, CCmdTarget& target, const Arguments& arguments)
    {
        const auto handler = std::bit_cast<Answer (CCmdTarget::*)(Parameters...)>(entry.m_handler);
        const auto call = [&]<std::size_t... index>(std::index_sequence<index...>)
        {
            return (target.*handler)(HandlerParameter<std::remove_cvref_t<Parameters>>::From(arguments[index])...);
        };
        constexpr std::index_sequence_for<Parameters...> indexes;
        if constexpr (std::is_void_v<Answer>)
            return call(indexes), 0;
        else if constexpr (std::is_pointer_v<Answer>)
            return ToParam(call(indexes));
        else
            return static_cast<LRESULT>(call(indexes));
    }

    template <class Answer, class... Parameters>
    static constexpr Signature Describe()
    {
        static_assert(sizeof...(Parameters) <= Arguments().size());
        const bool isAddress[] = {HandlerParameter<Parameters>::isAddress..., false};
        const std::type_info* ownedType = nullptr;
        // after this, ownedType is that of the last parameter
        ((ownedType = HandlerParameter<Parameters>::ownedType), ...);
        const bool isRaw = std::is_same_v<void(Parameters...), void(WPARAM, LPARAM)>;
        return {&CallAs<Answer, Parameters...>,
                sizeof...(Parameters),
                !std::is_void_v<Answer>,
                isRaw,
                isAddress[0],
                ownedType};
    }

    template <class Answer, class... Parameters>
    static constexpr Signature s_signature = Describe<Answer, Parameters...>();

    MessageKey m_key;
    AnyHandler m_handler;
    const Signature* m_signature;
};

class MessageMap {
public:
    MessageMap(const MessageMap* base, std::initializer_list<MessageEntry> entries);

    // The first entry that fits, of this table or else of its bases; null when there is none.
    const MessageEntry* Find(MessageKey::Kind kind, int code, UINT id = 0) const;

private:
    const MessageMap* m_base;
    std::vector<MessageEntry> m_entries;
};
