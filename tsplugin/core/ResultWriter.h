#pragma once

#include "protocol/plugin/TSObj.h"

namespace Ts {

// Writes the outcome of one request: into the caller's holder at once, and into the result XML at the end.
class CTrevaneFmt {
public:
    enum class Stage { Sending, Reading };

    explicit CTrevaneFmt(ResultHolder* callersHolder);

    // Returns the caller's result holder, or the writer's own if the caller gave none.
    ResultHolder& GetResultHolder() { return m_holder; }
    bool WantsRecords() const { return &m_holder != &m_ownHolder; }

    // Ends the request with an error. Rows that were read before are dropped.
    void Fail(int code, Stage stage, cstr description = {});
    void Refuse(cstr errorCode, cstr description);
    void GiveUp();
    void SetRequestEcho(RequestEcho followUp);

    void AddDataXml(std::string xml) { m_dataXml = m_dataXml.empty() ? std::move(xml) : m_dataXml + xml; }

    int GetOutcome() const;
    CString WriteXml();

private:
    ResultHolder m_ownHolder;
    ResultHolder& m_holder;
    std::string m_dataXml;
};

}  // namespace Ts
