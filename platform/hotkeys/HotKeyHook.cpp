#include "platform/hotkeys/HotKeyHook.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/windows/Keys.h"
#include "platform/windows/internal/DesktopLink.h"

#include <QGuiApplication>
#include <QSocketNotifier>
#include <map>

namespace {

constexpr xcb_keysym_t keysymF1 = 0xFFBE;

// The four states of Caps Lock and Num Lock. Both count as modifiers, and a key is only grabbed together with an exact
// set of modifiers, so each key is grabbed once for each state.
constexpr std::uint16_t lockStates[] = {0, XCB_MOD_MASK_LOCK, XCB_MOD_MASK_2, XCB_MOD_MASK_LOCK | XCB_MOD_MASK_2};

}  // namespace

// CConnection: a connection to the X server apart from Qt's, so that the keys do not pass through Qt's windows.
class CHotKeyHook::CConnection {
public:
    CConnection(xcb_connection_t* link, HWND receiver)
        : m_link(link, xcb_disconnect)
        , m_root(xcb_setup_roots_iterator(xcb_get_setup(link)).data->root)
        , m_receiver(receiver)
        , m_notifier(xcb_get_file_descriptor(link), QSocketNotifier::Read)
    {
        QObject::connect(&m_notifier, &QSocketNotifier::activated, [this] { ReadEvents(); });
    }

    bool Grab(UINT key)
    {
        const xcb_keycode_t code = FindKeycode(keysymF1 + key - VK_F1);
        if (code == 0)
            return false;
        m_keys[code] = key;
        bool isOurs = true;
        for (const std::uint16_t locks : lockStates) {
            const xcb_void_cookie_t request = xcb_grab_key_checked(
                m_link.get(), 0, m_root, XCB_MOD_MASK_CONTROL | locks, code, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
            isOurs = !Owned(xcb_request_check(m_link.get(), request)) && isOurs;
        }
        return isOurs;
    }

    void ReleaseAll()
    {
        m_keys.clear();
        xcb_ungrab_key(m_link.get(), XCB_GRAB_ANY, m_root, XCB_MOD_MASK_ANY);
        xcb_flush(m_link.get());
    }

private:
    xcb_keycode_t FindKeycode(xcb_keysym_t symbol) const
    {
        const xcb_setup_t& setup = *xcb_get_setup(m_link.get());
        const int count = setup.max_keycode - setup.min_keycode + 1;
        const auto mapping = Owned(xcb_get_keyboard_mapping_reply(
            m_link.get(), xcb_get_keyboard_mapping(m_link.get(), setup.min_keycode, count), nullptr));
        for (int index = 0; mapping && index < count; ++index) {
            if (xcb_get_keyboard_mapping_keysyms(mapping.get())[index * mapping->keysyms_per_keycode] == symbol)
                return setup.min_keycode + index;
        }
        return 0;
    }

    // Posts each new press of a registered key. A held key repeats itself by a release and a press at the same moment.
    // Such presses are left out.
    void ReadEvents()
    {
        while (const auto event = Owned(xcb_poll_for_event(m_link.get()))) {
            const int kind = event->response_type & 0x7F;
            const auto& stroke = reinterpret_cast<const xcb_key_press_event_t&>(*event);
            if (kind == XCB_KEY_RELEASE)
                m_lastRelease = {stroke.detail, stroke.time};
            else if (kind == XCB_KEY_PRESS && m_keys.contains(stroke.detail)
                     && m_lastRelease != std::pair(stroke.detail, stroke.time))
                ::PostMessage(m_receiver, WM_HOT_KEY, m_keys[stroke.detail]);
        }
        m_notifier.setEnabled(!xcb_connection_has_error(m_link.get()));
    }

    const std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> m_link;
    const xcb_window_t m_root;
    const HWND m_receiver;
    std::map<xcb_keycode_t, UINT> m_keys;
    std::pair<xcb_keycode_t, xcb_timestamp_t> m_lastRelease;
    QSocketNotifier m_notifier;
};

CHotKeyHook::CHotKeyHook(HWND receiver)
{
    if (QGuiApplication::platformName() != "xcb")
        return;
    xcb_connection_t* link = xcb_connect(nullptr, nullptr);
    if (xcb_connection_has_error(link))
        xcb_disconnect(link);
    else
        m_connection = std::make_unique<CConnection>(link, receiver);
}

CHotKeyHook::~CHotKeyHook() = default;

bool CHotKeyHook::Register(UINT key)
{
    if (IsOffscreen())
        return true;
    const bool isOurs = m_connection && key >= VK_F1 && key <= VK_F12 && m_connection->Grab(key);
    // Under Wayland a grabbed key arrives only while a window of an X11 program is active.
    return isOurs && !qEnvironmentVariableIsSet("WAYLAND_DISPLAY");
}

void CHotKeyHook::UnregisterAll()
{
    if (m_connection)
        m_connection->ReleaseAll();
}
