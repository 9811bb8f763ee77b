#pragma once

#include "tsplugin/core/Settings.h"
#include "tsplugin/messages/Message.h"

namespace Ts {

// What the trade layer passes with a request.
struct RequestArguments {
    const AccountList& accounts;
    const RowList& rows;
    const SignatureList* signatures = nullptr;
    const RowTagList* rowTags = nullptr;
    const BatchMap* batch = nullptr;  // sent instead of the rows
};

// Writes the body of one request. Throws std::logic_error when the arguments do not fit the message.
class CFormWriter {
public:
    CFormWriter(const CXMLParser& message, const Settings& settings, int passwordLevel, ResultHolder& holder);

    CString BuildFormBody(const RequestArguments& arguments);

private:
    void AddAccounts(const AccountList& accounts);
    void AddLogin(const AccountEntry& account, cstr loginIds);
    void AddSignatures(const SignatureList& signatures);
    void AddRows(const RequestArguments& arguments);
    CString GroupXml(const AccountGroup& group);
    Row BuildRow(const RequestArguments& arguments, std::size_t index);

    const CXMLParser& m_message;
    const Settings& m_settings;
    const int m_passwordLevel;
    ResultHolder& m_holder;
    CString m_form;
};

}  // namespace Ts
