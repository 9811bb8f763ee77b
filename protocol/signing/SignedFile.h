#pragma once

#include "platform/core/String.h"

#include <memory>

struct evp_pkey_st;

// The component and version of a signed file. Files that belong to no component have an empty label.
struct FileLabel {
    CString key, version;
    bool operator==(const FileLabel&) const = default;
};

// The bytes that follow the content of a signed file: its label, and a signature of content and label.
constexpr std::size_t SIGNED_TAIL_BYTES = 128;

// An Ed25519 key pair, or only its public key. Keys are PEM texts. On failure, functions return nullopt or an empty
// text.
class CFileKey {
public:
    static std::optional<CFileKey> Make();
    static std::optional<CFileKey> FromPrivatePem(std::string_view pem);
    static std::optional<CFileKey> FromPublicPem(std::string_view pem);
    std::string ToPrivatePem() const;
    std::string ToPublicPem() const;

    std::string SignFile(std::string_view content, const FileLabel& label) const;
    std::optional<FileLabel> VerifyFile(std::string_view file) const;

private:
    explicit CFileKey(evp_pkey_st* key);

    std::shared_ptr<evp_pkey_st> m_key;
};
