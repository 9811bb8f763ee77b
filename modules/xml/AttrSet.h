#pragma once

#include "modules/xml/AttrText.h"

#include <memory>

namespace pugi {
class xml_node;
}

// A set of named values that can contain further sets. Settings objects are loaded from it and saved to it.
class IAttrSet {
public:
    virtual ~IAttrSet() = default;

    virtual std::optional<CString> GetText(cstr name) const = 0;
    virtual void SetText(cstr name, cstr text) = 0;

    // Returns the child with this name. If it is missing, a writable set creates it; otherwise returns null.
    virtual std::unique_ptr<IAttrSet> GetChild(cstr name) = 0;
    virtual std::unique_ptr<IAttrSet> GetKeyedChild(cstr name, cstr keyName, int key) = 0;
    virtual std::vector<std::unique_ptr<IAttrSet>> GetChildren(cstr name) = 0;

    virtual CString GetXml() const = 0;
    virtual std::string GetFileBytes() const = 0;

    // Copies everything from a text that GetXml has returned. Values that this version of the program doesn't know are
    // then saved again, too.
    virtual bool SetXml(cstr xml) = 0;

    // Returns the value with this name; nullopt when it is missing or cannot be read.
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

    // Makes a set that reads or writes the element; null for an empty node. The set must not outlive the node's
    // document.
    static std::unique_ptr<IAttrSet> Create(const pugi::xml_node& element, Access access);
};
