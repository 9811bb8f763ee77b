#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Envelope.h"
#include "protocol/envelope/Texts.h"
#include "tests/support/Testing.h"

using namespace Ts;

// Client and server share this code, so only values worked out by other means can show a fault in it.
TEST_CASE("the cipher and the digests give the protocol's values")
{
    const CEncryptEngine& engine = CEncryptEngine::Get();
    CHECK(engine.EncryptToBase64("pass", "abc") == "TylK5A==");
    CHECK(engine.DeriveKeyText("some longer text for a key") == "kvSWdOt2q75Kjbv6");
    CHECK(engine.Sha1Base64("abc") == "qZk+NkcGgWq6PiVxeFDCbJzQ2J0=");
    CHECK(UrlEncode("a b&c.\xA5x") == "a+b%26c%2E%A5x");
    CHECK(UrlDecode("a+b%26c%2e%") == "a b&c.%");
}

TEST_CASE("an envelope names its key by the server's time")
{
    Envelope envelope{"a=1&Enc=M1"};
    Encipher(envelope, CTime(20201022, 100709));
    CHECK(envelope.headers["x-tarn-enckey"] == "20201022-16");
    CHECK(envelope.bytes.size() == 11);
    Pack(envelope);
    CHECK(*Unwrap(envelope) == "a=1&Enc=M1");
}
