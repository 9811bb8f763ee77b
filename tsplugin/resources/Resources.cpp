/*
 * Supplies the built-in texts, XML layouts and logo, converting the texts and layouts to Big5 on
 * the way out.
 */
#include "tsplugin/resources/Resources.h"

#include "platform/core/Encoding.h"

namespace Ts {
namespace {

using std::operator""sv;
#include "ResourceFiles.inc"

constexpr std::pair<Text, const char*> texts[] = {
    {Text::BrokerName, "岳禾證券"},
    {Text::BrokerCode, "KORVAN"},
    {Text::Text2002, "4"},
    {Text::LoginScheme, "200"},
    {Text::BadStatus, "(E002)伺服器回傳錯誤: HTTP狀態碼=[%d]。"},
    {Text::NetworkError, "(E001)網路錯誤：代碼=[%d]。"},
    {Text::NotXml, "(E003)處理錯誤：不正確的資料格式。"},
    {Text::UnexpectedXml, "(E004)處理錯誤：非預期的資料格式。"},
    {Text::CannotEncipher, "(E006)讀取資料錯誤：加密模組。"},
    {Text::CannotUnpack, "(E007)讀取資料錯誤：壓縮模組。 "},
    {Text::CannotDecipher, "(E008)讀取資料錯誤：解密模組。 "},
};

}  // namespace

CString LoadText(Text text, int number)
{
    // The search result is used without a test for "not found", so each value of Text needs an
    // entry in `texts`.
    return ToBig5Xml(Format(std::ranges::find(texts, text, &std::pair<Text, const char*>::first)->second, number));
}

const char* LoadResourceXml(unsigned index)
{
    // Converted once, on the first call; being static, the strings keep the returned pointers
    // valid afterwards.
    static const std::array xml{ToBig5Xml(windows), ToBig5Xml(colors), ToBig5Xml(book), ToBig5Xml(viewSets)};
    return index < xml.size() ? xml[index].c_str() : nullptr;
}

std::string_view LoadLogo()
{
    return logo;
}

}  // namespace Ts
