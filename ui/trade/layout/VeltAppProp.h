#pragma once

#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"

// The groups of trade views of one service, with what the user has changed in them.
class CVeltAppProp {
public:
    // From the user's copy in that folder, else from the plug-in's text. FALSE: the service has none.
    BOOL InitAppData(int supportTrade, cstr tsid, const Path& userDataFolder = {});
    void SetHomeLayout(cstr groupXml);  // the broker's own group; nothing for an empty text
    bool Save() const;                  // the user's copy

    int GetSupportTrade() const;  // the bits it was made for that the service has

    // To read and to write; they must not outlive this object or its next InitAppData.
    std::unique_ptr<IAttrSet> GetRoot() const;
    std::unique_ptr<IAttrSet> FindGroup(int id) const;  // null unless it is offered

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
