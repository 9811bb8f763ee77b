/*
 * Carries attributes and child elements that the caller doesn't know from a loaded element to a
 * saved one. Take copies them below a helper element in a document of their own, and WriteTo
 * appends them to the target.
 */
#include "modules/xml/UnknownParts.h"

#include <pugixml.hpp>

namespace {

bool IsAmong(std::string_view name, CUnknownParts::Names names)
{
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

void CUnknownParts::Take(const pugi::xml_node& element, Names knownAttributes, Names knownChildren)
{
    std::shared_ptr<pugi::xml_document> parts;
    const auto keep = [&](auto part) {
        // The document is made for the first unknown part, so a null pointer means that nothing
        // was kept.
        if (!parts)
            (parts = std::make_shared<pugi::xml_document>())->append_child("Kept");
        parts->first_child().append_copy(part);
    };
    for (const pugi::xml_attribute attribute : element.attributes()) {
        if (!IsAmong(attribute.name(), knownAttributes))
            keep(attribute);
    }
    for (const pugi::xml_node child : element.children()) {
        // Text and comments between the elements are not kept.
        if (child.type() == pugi::node_element && !IsAmong(child.name(), knownChildren))
            keep(child);
    }
    // Replaces the earlier parts even when nothing was found.
    m_parts = std::move(parts);
}

void CUnknownParts::WriteTo(pugi::xml_node element) const
{
    if (!m_parts)
        return;
    // append_copy doesn't look for an existing name, so a second call on the same element would
    // write everything twice.
    for (const pugi::xml_attribute attribute : m_parts->first_child().attributes())
        element.append_copy(attribute);
    for (const pugi::xml_node child : m_parts->first_child().children())
        element.append_copy(child);
}

std::vector<CString> CUnknownParts::GetChildNames() const
{
    std::vector<CString> names;
    if (m_parts) {
        for (const pugi::xml_node child : m_parts->first_child().children())
            names.emplace_back(child.name());
    }
    return names;
}
