/*
 * Presents an XML element as a set of named values: attributes hold the values, child elements
 * hold the further sets. Create wraps a node, and each child is wrapped in the same way with its
 * parent's access. Changes go straight into the document that owns the node, so there is no
 * separate step to store them. In a set for reading, SetText does nothing and missing children
 * give null.
 */
#include "modules/xml/AttrSet.h"

#include "modules/xml/UnknownParts.h"
#include "modules/xml/XmlDoc.h"

namespace {

using Access = CXmlAttrSet::Access;

class CElementSet final : public IAttrSet {
public:
    CElementSet(pugi::xml_node element, Access access)
        : m_element(element)
        , m_access(access)
    {
    }

    pugi::xml_node GetElement() const { return m_element; }

    std::optional<CString> GetText(cstr name) const override
    {
        const auto attribute = m_element.attribute(name.c_str());
        return attribute ? std::optional<CString>(attribute.value()) : std::nullopt;
    }

    void SetText(cstr name, cstr text) override
    {
        if (m_access == Access::Read)
            return;
        // The inner copy is needed because assigning text requires an attribute that isn't const.
        const auto attribute = m_element.attribute(name.c_str());
        (attribute ? pugi::xml_attribute(attribute) : m_element.append_attribute(name.c_str())) = text.c_str();
    }

    std::unique_ptr<IAttrSet> GetChild(cstr name) override
    {
        const auto child = m_element.child(name.c_str());
        // When reading, Append gives an empty node, which Create turns into null.
        return CXmlAttrSet::Create(child ? child : Append(name), m_access);
    }

    std::unique_ptr<IAttrSet> GetKeyedChild(cstr name, cstr keyName, int key) override
    {
        const std::string keyText = std::to_string(key);
        // Compares the key as text: key 7 finds "7", but not "07".
        auto child = m_element.find_child_by_attribute(name.c_str(), keyName.c_str(), keyText.c_str());
        if (!child) {
            child = Append(name);
            // On the empty node of a set for reading, pugixml ignores this.
            child.append_attribute(keyName.c_str()) = key;
        }
        return CXmlAttrSet::Create(child, m_access);
    }

    std::vector<std::unique_ptr<IAttrSet>> GetChildren(cstr name) override
    {
        std::vector<std::unique_ptr<IAttrSet>> children;
        for (const auto child : m_element.children(name.c_str()))
            children.push_back(CXmlAttrSet::Create(child, m_access));
        return children;
    }

    CString GetXml() const override { return XmlTextOf(m_element); }
    std::string GetFileBytes() const override { return XmlFileBytesOf(m_element); }

    bool SetXml(cstr xml) override
    {
        CXmlDoc source;
        // Parses before touching the element, so invalid text leaves it as it was.
        if (m_access == Access::Read || !source.LoadString(xml))
            return false;
        // Attributes are merged: those that the source lacks stay. Children are replaced as a
        // whole.
        for (const auto attribute : source.GetRoot().attributes())
            SetText(attribute.name(), attribute.value());
        m_element.remove_children();
        for (const auto child : source.GetRoot().children())
            m_element.append_copy(child);
        return true;
    }

private:
    pugi::xml_node Append(cstr name)
    {
        return m_access == Access::Write ? m_element.append_child(name.c_str()) : pugi::xml_node();
    }

    // A handle into the document, not a copy of the element.
    pugi::xml_node m_element;
    Access m_access;
};

}  // namespace

std::unique_ptr<IAttrSet> CXmlAttrSet::Create(const pugi::xml_node& element, Access access)
{
    return element ? std::make_unique<CElementSet>(element, access) : nullptr;
}

pugi::xml_node ElementOf(const IAttrSet& set)
{
    // Another kind of IAttrSet has no element and gives an empty node.
    const auto* xml = dynamic_cast<const CElementSet*>(&set);
    return xml ? xml->GetElement() : pugi::xml_node();
}
