/*
 * Queries the X server over the connection that Qt already holds, so nothing here opens or closes
 * one. Both lookups send a request, then wait for its reply.
 */
#include "platform/windows/internal/DesktopLink.h"

#include <QGuiApplication>

xcb_connection_t* DesktopLink()
{
    return qGuiApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
}

xcb_window_t DesktopRoot()
{
    return xcb_setup_roots_iterator(xcb_get_setup(DesktopLink())).data->root;
}

xcb_atom_t FindDesktopAtom(std::string_view name)
{
    // With false the server creates an atom that doesn't exist yet, so XCB_NONE means that the
    // request failed.
    const auto question = xcb_intern_atom(DesktopLink(), false, name.size(), name.data());
    const auto answer = Owned(xcb_intern_atom_reply(DesktopLink(), question, nullptr));
    return answer ? answer->atom : XCB_NONE;
}

std::vector<std::uint32_t> ReadDesktopProperty(xcb_window_t window, xcb_atom_t property)
{
    // Counted in units of 32 bits: at most 40,000 bytes are read, and the rest is left out.
    constexpr int mostValues = 10'000;
    const auto question = xcb_get_property(DesktopLink(), false, window, property, XCB_ATOM_ANY, 0, mostValues);
    const auto answer = Owned(xcb_get_property_reply(DesktopLink(), question, nullptr));
    if (!answer || answer->format != 32)
        return {};
    const auto* const values = static_cast<const std::uint32_t*>(xcb_get_property_value(answer.get()));
    return {values, values + answer->value_len};
}
