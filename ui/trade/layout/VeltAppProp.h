#pragma once

#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"

// The groups of trade views of one service, with what the user has changed in them.
class CVeltAppProp {
public:
    // Reads the user's copy in that folder, else the plug-in's text. FALSE: the service has none.
    BOOL InitAppData(int supportTrade, cstr tsid, const Path& userDataFolder = {});
    void SetHomeLayout(cstr groupXml);  // sets the broker's own group; does nothing for an empty text
    bool Save() const;                  // writes the user's copy

    int GetSupportTrade() const;  // SupportTrade bits that the layout was made for and the service has

    // To read and to write; the results must not outlive this object or its next InitAppData.
    std::unique_ptr<IAttrSet> GetRoot() const;
    std::unique_ptr<IAttrSet> FindGroup(int id) const;  // null unless the group is offered

    std::vector<int> GetGroupIds() const;  // offered groups, in the text's order
    int GetInitDoc() const;                // the group to show first
    bool HasTradeBar() const { return m_document.GetRoot().child("TradeBar"); }
    CString GetBarLayoutClass() const;

private:
    CXmlDoc m_document;
    Path m_file;
    CString m_tsid;
    int m_supportTrade = 0;
};
