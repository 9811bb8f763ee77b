/*
 * Keeps the attributes and child elements that a reader doesn't know, so that they can be written
 * back later. Take copies them into a small document of its own, and WriteTo appends them to the
 * element being saved.
 */
#include "pages/model/UnknownParts.h"

namespace {

bool IsAmong(std::string_view name, CUnknownParts::Names names)
{
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

void CUnknownParts::Take(pugi::xml_node element, Names knownAttributes, Names knownChildren)
{
    auto parts = std::make_shared<pugi::xml_document>();
    pugi::xml_node kept = parts->append_child("Kept");
    for (const pugi::xml_attribute attribute : element.attributes()) {
        if (!IsAmong(attribute.name(), knownAttributes))
            kept.append_copy(attribute);
    }
    for (const pugi::xml_node child : element.children()) {
        // Text and comments between the elements are not kept.
        if (child.type() == pugi::node_element && !IsAmong(child.name(), knownChildren))
            kept.append_copy(child);
    }
    m_parts = std::move(parts);
}

void CUnknownParts::WriteTo(pugi::xml_node element) const
{
    if (!m_parts)
        return;
    // append_copy doesn't look for an existing attribute of that name, so a caller that writes a
    // name itself has to list it as known in Take.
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
