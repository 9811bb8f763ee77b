/*
 * Converts companion messages between a struct and their text form, and derives pipe names and the
 * digest of the login key. ToText writes the action, the sender's tag and the JSON in a row, and
 * Read cuts the text at that tag. Both take the tag from TagOf, so a text is read back only with
 * the Sender it was written for.
 */
#include "protocol/companion/CompanionMessage.h"

#include <json/json.h>
#include <openssl/sha.h>

namespace {

constexpr const char* PARAMS = "params";

const char* TagOf(CompanionMessage::Sender sender)
{
    return sender == CompanionMessage::Sender::Client ? ";TarnPARAM" : ";KeloUSPARAM";
}

CString PipeName(cstr program, const char* end)
{
    return fmt::format("DataPipe{}_{}", program, end);
}

}  // namespace

std::optional<CompanionMessage> CompanionMessage::Read(Sender sender, cstr text)
{
    const CString tag = TagOf(sender);
    // The first tag ends the action, so an action must not contain the tag itself. A text that
    // holds only the other sender's tag gives nullopt.
    const std::size_t end = text.find(tag);
    if (end == CString::npos)
        return std::nullopt;
    CompanionMessage message{text.substr(0, end), {}};
    const std::string_view json = std::string_view(text).substr(end + tag.size());
    try {
        Json::Value root;
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        if (!reader->parse(json.data(), json.data() + json.size(), &root, nullptr) || !root[PARAMS].isObject())
            return std::nullopt;
        // asString also turns numbers and booleans into text: {"params":{"n":5}} gives "5" for n.
        for (const std::string& name : root[PARAMS].getMemberNames())
            message.params[name] = root[PARAMS][name].asString();
    } catch (const Json::Exception&) {  // the JSON is nested too deeply, or has a list where a text belongs
        return std::nullopt;
    }
    return message;
}

CString CompanionMessage::ToText(Sender sender) const
{
    Json::Value root;
    // Without this, a message with no parameters would become the JSON "null", which Read rejects.
    root[PARAMS] = Json::objectValue;
    for (const auto& [name, value] : params)
        root[PARAMS][name] = value;
    return action + TagOf(sender) + root.toStyledString();
}

CString CompanionMessage::Get(cstr name) const
{
    const auto found = params.find(name);
    return found == params.end() ? CString() : found->second;
}

CString CompanionMessage::ForLog() const
{
    CString text;
    for (const auto& [name, value] : params) {
        if (name != Companion::TOKEN)
            text += fmt::format("{}{}={}", text.empty() ? "" : " ", name, value);
    }
    return text;
}

CString Companion::NameOfCompanion()
{
    return PipeName(KEY, "KeloUS");
}

CString Companion::NameOfClient(cstr applicationId)
{
    return PipeName(applicationId, "Tarn");
}

CString Companion::DigestOfKey(cstr loginKey)
{
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest{};
    SHA256(reinterpret_cast<const unsigned char*>(loginKey.data()), loginKey.size(), digest.data());
    CString text;
    // Two digits for each byte keep leading zeros, so 0x0a becomes "0a" and the text has 64
    // digits.
    for (const unsigned char byte : digest)
        text += fmt::format("{:02x}", byte);
    return text;
}
