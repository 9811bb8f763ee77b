#pragma once

#include "platform/core/Files.h"

#include <pugixml.hpp>

// One XML document; its texts are UTF-8 whatever the file's encoding. Comments stay nodes; no entity is fetched.
class CXmlDoc {
public:
    static constexpr int MAX_DEPTH = 200;
    static constexpr std::size_t MOST_FILE_BYTES = 16 << 20;  // the window waits while the file is read
    // Many small parts take far longer than few large ones. The fullest page has 10,000 tags and 100,000 attributes.
    static constexpr int MOST_TAGS = 50'000, MOST_ATTRIBUTES = 250'000;

    CXmlDoc() = default;
    explicit CXmlDoc(cstr rootName) { m_document.append_child(rootName.c_str()); }

    // A text of the program, which is UTF-8 whatever it declares.
    Result<> LoadString(std::string_view text);
    // The bytes of a file: "big5", "gb2312" or "utf-8" as declared; undeclared, UTF-8 if they are, else Big5.
    Result<> LoadStringA(std::string_view bytes);
    static bool HasTooManyParts(std::string_view bytes);  // true: Load refuses the file
    Result<> LoadFile(const Path& file, std::size_t mostBytes = MOST_FILE_BYTES);
    // Loads a file that the program has written itself, however much the user keeps in it. False when there is no such
    // file, and when it is damaged: then it is kept aside and reported.
    bool LoadSettingsFile(const Path& file);

    // Empty after a failed load.
    pugi::xml_node GetRoot() const { return m_document.document_element(); }
    CString GetRootNodeName() const { return GetRoot().name(); }

    // Declaration and root element, in Big5.
    std::string ToFileBytes() const;
    Result<> SaveFile(const Path& file) const;
    // A failure is reported as a FileProblem.
    bool SaveSettingsFile(const Path& file) const;

private:
    Result<> LoadDeclared(std::string_view bytes);

    pugi::xml_document m_document;
};

// An element with all that is in it, indented; an empty one as <X/>.
CString XmlTextOf(pugi::xml_node element);
std::string XmlFileBytesOf(pugi::xml_node element);

class CXmlUtil {
public:
    // False when the attribute is missing or no number; the value then stays as it was.
    static bool GetAttr(pugi::xml_node element, cstr name, CString& value);
    static bool GetAttr(pugi::xml_node element, cstr name, int& value);

    // The attribute of that name, else the text of the child element.
    static std::optional<CString> GetValue(pugi::xml_node element, cstr name);
};
