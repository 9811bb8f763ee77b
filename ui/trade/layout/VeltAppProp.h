#pragma once

#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"

// The trade views of a service in their groups, including the changes that the user has made.
class CVeltAppProp {
public:
    // Reads the user's copy from `userDataFolder`, or else the original from the plug-in. FALSE: the service has
    // neither.
    BOOL InitAppData(int supportTrade, cstr tsid, const Path& userDataFolder = {});
    void SetHomeLayout(cstr groupXml);  // replaces the broker's own group; an empty text changes nothing
    bool Save() const;                  // writes the copy of the user

    int GetSupportTrade() const;  // returns the SupportTrade bits that both the layout and the service have

    // GetRoot and FindGroup return parts of the stored XML text, to read and to write. They must not be used after the
    // next InitAppData, or after this object is destroyed.
    std::unique_ptr<IAttrSet> GetRoot() const;
    std::unique_ptr<IAttrSet> FindGroup(int id) const;  // null: the group is not offered

    std::vector<int> GetGroupIds() const;  // ids of the offered groups, in the order of the XML text
    int GetInitDoc() const;                // the group that is shown first
    bool HasTradeBar() const { return m_document.GetRoot().child("TradeBar"); }
    CString GetBarLayoutClass() const;

private:
    CXmlDoc m_document;
    Path m_file;
    CString m_tsid;
    int m_supportTrade = 0;
};
