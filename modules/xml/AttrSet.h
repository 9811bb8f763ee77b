#pragma once

#include "modules/xml/AttrText.h"

#include <memory>
#include <stdexcept>

namespace pugi {
class xml_node;
}

// Named values with sets below them: what a settings object is loaded from and saved to.
class IAttrSet {
public:
    virtual ~IAttrSet() = default;

    virtual std::optional<CString> GetText(cstr name) const = 0;
    virtual void SetText(cstr name, cstr text) = 0;

    // Made in a writable set when missing; otherwise null then.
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

struct AttrError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// For reads that end at the first required value that is missing.
class CAttrSetHelper {
public:
    explicit CAttrSetHelper(IAttrSet* set)
        : m_set(*set)
    {
    }

    // Throws AttrError when the value is missing or malformed.
    template <class T>
    void GetAttr(cstr name, T& value) const
    {
        auto found = m_set.Get<T>(name);
        if (!found)
            throw AttrError(name);
        value = std::move(*found);
    }

    template <class T>
    void GetOptionalAttr(cstr name, T& value, std::type_identity_t<T> fallback) const
    {
        value = m_set.Get<T>(name).value_or(std::move(fallback));
    }

    template <class T>
    void SetAttr(cstr name, const T& value)
    {
        m_set.Set(name, value);
    }

private:
    IAttrSet& m_set;
};
