#pragma once

#include "tsplugin/core/ResultWriter.h"
#include "tsplugin/messages/Message.h"

namespace Ts {

// Reads the broker's answer to one message into the result XML and the typed records.
class CParserEngine {
public:
    // `firstSent`: index in the result holder of the first record, or block, that belongs to this request.
    CParserEngine(const CXMLParser& message, CTrevaneFmt& writer, std::size_t firstSent);

    void HandleAnswer(std::string answer);

private:
    // ParseResult and the functions below each read a part of the answer. They throw std::exception if the answer does
    // not fit the broker's page.
    void ParseResult(pugi::xml_node result);
    void ParseRefusal(CAnswerRow row);
    void ParseAccount(pugi::xml_node row);
    void ParseRecords(pugi::xml_node data);
    void ParseSummary(pugi::xml_node data);
    void ParseText(pugi::xml_node result);
    void ParseBlocks(pugi::xml_node result);
    void ParseBlock(pugi::xml_node data, RecordList& orders);
    void ParseSections(pugi::xml_node result);

    bool IsKept(const RowTable& table, const CAnswerRow& row);
    void CompleteOrder(RecordList& orders, std::size_t index, CAnswerRow& row);
    void WriteRecord(const CAnswerRow& row);
    void WriteSummary(const Columns& columns, const CAnswerRow& row);
    void WriteColumns(const Columns& columns, const CAnswerRow& row);
    void KeepRecords();

    const CXMLParser& m_message;
    CTrevaneFmt& m_writer;
    ResultHolder& m_holder;
    const std::size_t m_firstSent;

    std::string m_xml;
    RecordList m_records;  // the records read so far; the caller gets them only when all rows were read
    std::optional<RequestEcho> m_followUp;
};

}  // namespace Ts
