#pragma once

#include "modules/xml/AttrText.h"

#include <memory>

namespace pugi {
class xml_node;
}

// Named values with sets below them: what a settings object is loaded from and saved to.
class IAttrSet {
public:
    virtual ~IAttrSet() = default;

    virtual std::optional<CString> GetText(cstr name) const = 0;
    virtual void SetText(cstr name, cstr text) = 0;

    // The child of that name. A missing one is made in a writable set; otherwise the answer is null.
    virtual std::unique_ptr<IAttrSet> GetChild(cstr name) = 0;
    virtual std::unique_ptr<IAttrSet> GetKeyedChild(cstr name, cstr keyName, int key) = 0;
    virtual std::vector<std::unique_ptr<IAttrSet>> GetChildren(cstr name) = 0;

    virtual CString GetXml() const = 0;
    virtual std::string GetFileBytes() const = 0;

    // Takes over the attributes and children of an earlier GetXml. Saving on top of that keeps what was not understood.
    virtual bool SetXml(cstr xml) = 0;

    // Nothing when the value is missing or malformed.
    template <class T>
    std::optional<T> Get(cstr name) const
    {
        const auto text = GetText(name);
        return text ? AttrText<T>::Read(*text) : std::nullopt;
    }

    template <class T>
    void Set(cstr name, const T& value)
    {
        SetText(name, AttrText<T>::Write(value));
    }
};

class CXmlAttrSet {
public:
    enum class Access { Read, Write };

    // Null for an empty node. The set must not outlive the node's document.
    static std::unique_ptr<IAttrSet> Create(const pugi::xml_node& element, Access access);
};
