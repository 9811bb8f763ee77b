#pragma once

#include "modules/xml/XmlDoc.h"

// CMiniTradeSettings: the user's settings of the quote pages. Each change is saved at once; other contents of the file
// are kept.
class CMiniTradeSettings {
public:
    void Load(const Path& userDataFolder);  // creates the file anew if it is missing or too old

    int GetFontSize() const;
    void SetFontSize(int size);
    bool IsLinked() const;  // true: the page of one symbol and the order forms follow each other's symbol
    void SetLinked(bool isLinked);

private:
    void Set(pugi::xml_node element, const char* name, int value);

    Path m_file;
    CXmlDoc m_document;
};
