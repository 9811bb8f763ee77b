/*
 * Offers readers of broker data to the fuzz tests: answers, envelopes, escaped text,
 * configuration, orders and colours. BrokerReaders gives each a name, a function that takes any
 * bytes, and a sample to start from. The results are dropped, so what is tried is whether the
 * reading gets through its input.
 */
#include "modules/trade/logic/BrokerConfig.h"
#include "modules/trade/logic/Order.h"
#include "modules/trade/logic/TradeColor.h"
#include "modules/utility/TextUtil.h"
#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Envelope.h"
#include "protocol/envelope/Texts.h"
#include "tests/fuzz/Readers.h"
#include "tsplugin/core/ParserEngine.h"

namespace {

// Reads an answer of the broker. The first byte of the input chooses the message that it answers.
void TryAnswer(cstr bytes)
{
    using namespace Ts;
    // Built once and kept, since TryAnswer runs for each input.
    static const std::vector<Command> all = OrderMessages() + StockQueries() + FuturesQueries() + AccountQueries()
                                            + FuturesMoneyMessages() + SubBrokerageQueries()
                                            + SubBrokerageMoneyMessages();
    if (bytes.empty())
        return;
    ResultHolder holder;
    CTrevaneFmt writer(&holder);
    // The cast keeps bytes from 0x80 up from becoming negative indexes, and the remainder keeps
    // the index inside the list. The rest of the input is the answer.
    CParserEngine(*all[static_cast<unsigned char>(bytes[0]) % all.size()].message, writer, 0)
        .HandleAnswer(bytes.substr(1));
    writer.WriteXml();
}

// The first line holds the headers and the rest is the body. "Enc:M1;Zip:1\nabcdefgh" gives Enc =
// M1, Zip = 1 and the body "abcdefgh".
void TryEnvelope(cstr bytes)
{
    const auto headers = GetSubstringBefore(bytes, "\n");
    Ts::Envelope envelope{GetSubstringAfter(bytes, "\n")};
    for (cstr line : Split(headers, ';'))
        envelope.headers[GetSubstringBefore(line, ":")] = GetSubstringAfter(line, ":");
    (void)Ts::Unwrap(std::move(envelope), 1 << 20);
}

void TryOrderText(cstr xml)
{
    COrder order;
    if (order.ReadXML(xml))
        order.GetVolUnit();
}

}  // namespace

std::vector<Reader> BrokerReaders()
{
    std::vector<Reader> readers{
        {"envelope", TryEnvelope, "Enc:M1;Zip:1\nabcdefgh"},
        {"escapes", [](cstr text) { Ts::UrlDecode(text), Ts::CEncryptEngine::Get().DecipherWithSalt(text); }, "a%20b"},
        {"broker's configuration", [](cstr xml) { (void)BrokerConfig::Parse(xml); },
         "<Config><Market><M ID='1' Name='a'/></Market></Config>"},
        {"order", TryOrderText, "<Order ProdID='2330.TW' Price='1' Vol='1000'/>"},
        {"colours", [](cstr xml) { CTradeColor().SetColor(xml); }, "<colorset><color ID='1' Value='255'/></colorset>"},
    };
    // All three samples begin with the byte 5, so they start out as answers to the same message.
    for (const char* answer : {"<Result><Data><Row Mode='1' OID='7' OrderNo='A0007' Code='0'/></Data></Result>",
                               "<Result><Error Code='9' Msg='no'/></Result>",
                               "<Result><Account ID='1'/><Data Type='1'><Row OID='7' Qty='1000'/></Data></Result>"})
        readers.push_back({"answer", TryAnswer, std::string("\x05") + answer});
    return readers;
}
