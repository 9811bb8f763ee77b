#pragma once

#include "platform/core/Files.h"

#include <pugixml.hpp>

// An XML document. Its texts are UTF-8, whatever the encoding of the file. Comments are kept; external entities are not
// loaded.
class CXmlDoc {
public:
    static constexpr int MAX_DEPTH = 200;
    static constexpr std::size_t MOST_FILE_BYTES = 16 << 20;  // a larger file would block the window for too long
    // Limits the time for parsing, which grows with the number of parts. The fullest page has 10,000 tags and 100,000
    // attributes.
    static constexpr int MOST_TAGS = 50'000, MOST_ATTRIBUTES = 250'000;

    CXmlDoc() = default;
    explicit CXmlDoc(cstr rootName) { m_document.append_child(rootName.c_str()); }

    // Reads UTF-8 text, whatever encoding it declares.
    Result<> LoadString(std::string_view text);
    // Reads the bytes of a file in the declared encoding: "big5", "gb2312" or "utf-8". Without a declaration, the text
    // is taken as UTF-8 if it is valid, else as Big5.
    Result<> LoadStringA(std::string_view bytes);
    static bool HasTooManyParts(std::string_view bytes);  // true: LoadStringA and LoadFile refuse the document
    Result<> LoadFile(const Path& file, std::size_t mostBytes = MOST_FILE_BYTES);
    // Loads a file that the program has written itself, which may exceed MOST_TAGS and MOST_ATTRIBUTES. Returns false
    // when the file is missing or damaged. A damaged file is renamed and reported to the user.
    bool LoadSettingsFile(const Path& file);

    // The root element; empty after a failed load.
    pugi::xml_node GetRoot() const { return m_document.document_element(); }
    CString GetRootNodeName() const { return GetRoot().name(); }

    // The file's contents: XML declaration and root element, usually in Big5.
    std::string ToFileBytes() const;
    // SaveFile refuses a document that LoadFile would refuse to read.
    Result<> SaveFile(const Path& file, std::size_t mostBytes = MOST_FILE_BYTES) const;
    // Writes the document to a file, unless LoadSettingsFile would refuse it. If that fails, the user is told.
    bool SaveSettingsFile(const Path& file) const;

private:
    Result<> LoadDeclared(std::string_view bytes);

    pugi::xml_document m_document;
};

// The element with its contents as indented text. An empty element becomes <X/>.
CString XmlTextOf(pugi::xml_node element);
std::string XmlFileBytesOf(pugi::xml_node element);

class CXmlUtil {
public:
    // Reads an attribute into `value`. False when it is missing or no number; `value` then stays unchanged.
    static bool GetAttr(pugi::xml_node element, cstr name, CString& value);
    static bool GetAttr(pugi::xml_node element, cstr name, int& value);

    // The attribute with this name, or else the text of the child element with this name.
    static std::optional<CString> GetValue(pugi::xml_node element, cstr name);
};
