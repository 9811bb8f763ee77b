#pragma once

#include "modules/xml/XmlDoc.h"

// CMiniTradeSettings: settings of the quote pages, for each user. Every change is written at once; the rest of the file
// stays as it is.
class CMiniTradeSettings {
public:
    void Load(const Path& userDataFolder);  // a file that is missing or too old is made anew

    int GetFontSize() const;
    void SetFontSize(int size);
    bool IsLinked() const;  // the page of one symbol and the order forms follow each other
    void SetLinked(bool isLinked);

private:
    void Set(pugi::xml_node element, const char* name, int value);

    Path m_file;
    CXmlDoc m_document;
};
