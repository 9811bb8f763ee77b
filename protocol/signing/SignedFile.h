#pragma once

#include "platform/core/String.h"

#include <memory>

struct evp_pkey_st;

// FileLabel: component and version of a signed file. A file without a component is signed for its content alone.
struct FileLabel {
    CString key, version;
    bool operator==(const FileLabel&) const = default;
};

// A signed file is its content, the label, and a signature of both. Label and signature are SIGNED_TAIL_BYTES long.
constexpr std::size_t SIGNED_TAIL_BYTES = 128;

// An Ed25519 key, whole or only its public half. Keys travel as PEM. What cannot be done gives nothing or an empty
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
