/*
 * Gives fuzz input to the readers of containers, page packages, settings archives, keys,
 * certificates, sounds and resource modules. Some take the bytes directly; the others get a folder
 * in which FileReader has put the input under a given name. Most samples are made by the program's
 * own writers when the list is built. Accepted containers and download records must open again
 * after saving, and no input may pass as signed by the keys made here.
 */
#include "app/settings/Config.h"
#include "modules/lists/SSFile.h"
#include "pages/model/PagePackage.h"
#include "platform/core/Gzip.h"
#include "platform/drawing/Bitmap.h"
#include "platform/resources/ResourceModule.h"
#include "platform/system/Wave.h"
#include "protocol/signing/Credential.h"
#include "protocol/signing/SignedFile.h"
#include "settings/transfer/SettingsArchive.h"
#include "tests/fuzz/Readers.h"
#include "web/download/HttpDownload.h"

namespace {

// Made on the first call and kept for the whole process. The sample of the signed file is signed
// with another new key, so even that one has to be refused.
const CFileKey& Key()
{
    static const CFileKey key = *CFileKey::Make();
    return key;
}

void TryContainer(const Path& folder)
{
    const Result<CSSFile> container = CSSFile::Open(folder / "a.ss");
    if (!container)
        return;
    // The count is what the container reports, so names without an entry may be asked for too.
    for (int index = 0; index < container->GetFileCount(); ++index)
        container->Read(CSSFile::ItemName("FileContent", "FileName", index));
    Require(container->Save(folder / "b.ss") && CSSFile::Open(folder / "b.ss"), "a container comes back");
}

void TryPages(const Path& folder)
{
    (void)ImportPages(folder / "a.velo", folder / "Page", folder / "Favorite");
    // Page names come from the package. A name like "../../x.velp", joined to the Page folder,
    // would end up here, beside the input's folder.
    for (const auto& entry : std::filesystem::directory_iterator(folder.parent_path()))
        Require(entry.path().extension() != ".velp", "no page lies outside its folder");
}

void TrySettings(const Path& folder)
{
    if (const auto archive = CSettingsArchive::Open(folder / "a.velsf"))
        (void)archive->Install(folder / "user", folder / "user/Data");
}

void TryDownloadRecord(cstr bytes)
{
    if (const auto record = DownloadRecord::Read(bytes))
        Require(DownloadRecord::Read(record->Write()).has_value(), "a download's record comes back");
}

void TryCredential(cstr bytes)
{
    CCredential::FromPkcs12(bytes, "x");
    // Both are made once and serve all later inputs. `key` is not const because it takes
    // certificates, so one input may leave its mark on the next.
    static CCredential key = *CCredential::MakeKey();
    static const CCredential authority = *CCredential::MakeAuthority("x", CTime(20250101, 0), CTime(20350101, 0));
    key.TakeCertificate(bytes);
    authority.Issue(bytes, "x", CTime(20250101, 0), CTime(20260101, 0));
    Require(!authority.Verify(bytes, "text"), "nobody has signed it");
}

// Saves the entries to a file and returns its bytes, as the sample has to be in the saved form.
// Each call reuses the same file, and an unreadable file gives an empty sample.
std::string Container(std::initializer_list<std::pair<const char*, std::string>> entries)
{
    const Path file = DataFolder() / "sample.ss";
    CSSFile container;
    // One file is enough: the entries of the samples all end in _0, the first index.
    container.SetFileCount(1);
    for (const auto& [name, bytes] : entries)
        container.Write(name, bytes);
    (void)container.Save(file);
    return ReadFile(file).value_or("");
}

std::string SettingsSample()
{
    const Path file = DataFolder() / "sample.velsf";
    // Collects from the running client's own folders, so the client must exist before the list is
    // built.
    if (const auto archive = CSettingsArchive::Collect(GetConfig().GetUserFolder(), GetConfig().GetPersonFolder()))
        (void)archive->Save(file);
    return ReadFile(file).value_or("");
}

}  // namespace

std::vector<Reader> PackageReaders()
{
    const std::string record = DownloadRecord{.received = 5, .total = 9, .key = "A", .version = "1"}.Write();
    // The sound's sample gives its length because it contains zero bytes: 44 bytes of header and 4
    // of data make 48. Its RIFF size is 0x28 = 40, which leaves out the first 8 bytes.
    return {
        FileReader("a.ss", TryContainer, Container({{"FileContentFileName_0", "a"}})),
        FileReader(
            "a.velo", TryPages,
            Container({{"FileContentFileName_0", "a.velp"}, {"FileContentFileText_0", "<Page Version='100'/>"}})),
        FileReader("a.velsf", TrySettings, SettingsSample()),
        {"gzip", [](cstr bytes) { Gzip2A(bytes, 1 << 20); }, Gzip("text text text")},
        {"signed file", [](cstr bytes) { Require(!Key().VerifyFile(bytes), "nobody has signed it"); },
         CFileKey::Make()->SignFile("text", {"A", "1"})},
        {"key", [](cstr bytes) { CFileKey::FromPublicPem(bytes), CFileKey::FromPrivatePem(bytes); },
         Key().ToPrivatePem()},
        {"credential", TryCredential, CCredential::MakeKey()->MakeRequest("x")},
        {"download", TryDownloadRecord, record},
        {"sound",
         [](cstr bytes) {
             const auto wave = ParseWave(bytes);
             Require(!wave || wave->samples.size() <= bytes.size(), "samples are the file's");
         },
         std::string("RIFF\x28\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\4\0\0\0abcd", 48)},
        FileReader(
            "resources",
            [](const Path& folder) {
                CString error;
                if (const auto module = CResourceModule::Read(folder / "resources", error))
                    module->List(ResourceKind::String);
            },
            "x"),
    };
}
