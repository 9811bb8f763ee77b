// Tests the plug-in with an https server, with and without a proxy in between.
#include "platform/core/Guarded.h"
#include "platform/core/ScopeExit.h"
#include "tests/plugin/PluginCaller.h"
#include "tests/support/Testing.h"

#include <httplib.h>
#include <openssl/pem.h>
#include <poll.h>

using namespace Ts;

namespace {

// An address of this machine for which a proxy can be used, unlike the loopback address.
constexpr const char* host = "0.0.0.0";

// Certificate: made anew for each test, and signed by itself.
struct Certificate {
    // Builds the certificate field by field. The signature covers all of them, so it has to come
    // last.
    explicit Certificate(const char* address)
    {
        X509* const x = certificate.get();
        X509_set_version(x, X509_VERSION_3);
        // Valid from an hour before now to an hour after, so a small difference between clocks
        // does no harm.
        X509_gmtime_adj(X509_getm_notBefore(x), -validSecs);
        X509_gmtime_adj(X509_getm_notAfter(x), validSecs);
        X509_NAME_add_entry_by_txt(X509_get_subject_name(x), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>("broker"), -1, -1, 0);
        // Issuer and subject are the same, as the certificate is signed with its own key.
        X509_set_issuer_name(x, X509_get_subject_name(x));
        X509_set_pubkey(x, key.get());
        // The client compares the address it connects to with this entry, and not with the common
        // name above.
        const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> name(
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, fmt::format("IP:{}", address).c_str()),
            X509_EXTENSION_free);
        // The certificate takes a copy, so the extension is still freed by its own pointer.
        X509_add_ext(x, name.get(), -1);
        REQUIRE(X509_sign(x, key.get(), EVP_sha256()) > 0);
    }

    void Trust(const Path& file) const
    {
        const std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new_file(file.c_str(), "w"), BIO_free);
        REQUIRE(PEM_write_bio_X509(out.get(), certificate.get()));
        // OpenSSL takes its default trusted certificates from the file named here. The variable
        // holds for the whole process, and therefore for the plug-in too, until SecureWire's
        // destructor removes it.
        setenv("SSL_CERT_FILE", file.c_str(), 1);
    }

    static constexpr long validSecs = 3600;
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    const std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};
};

// CSecureBroker: an https server that accepts every order.
class CSecureBroker : public Certificate {
public:
    explicit CSecureBroker(const char* certifiedAddress)
        : Certificate(certifiedAddress)
    {
        m_server.Post("/ts/eOrder.aspx", [this](const httplib::Request&, httplib::Response& response) {
            ++orderCount;
            response.set_content("<Result><Data><Row OID='7'/></Data></Result>", "text/xml");
        });
        // Binding before the thread starts makes the port known to the classes that are built
        // after this one.
        port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::jthread([this] { m_server.listen_after_bind(); });
        // Waits until the server runs, so that neither a request nor the stop in the destructor
        // can come too early.
        while (!m_server.is_running())
            std::this_thread::yield();
    }

    ~CSecureBroker() { m_server.stop(); }

    int port = 0;
    std::atomic<int> orderCount = 0;

private:
    // The certificate and the key are in the base class, which is built before this member and
    // destroyed after it.
    httplib::SSLServer m_server{certificate.get(), key.get()};
    // Declared last, so it is destroyed first: its join ends before the server goes away.
    std::jthread m_thread;
};

// CTunnel: a proxy that answers each CONNECT with `status`. After a 200 it passes the bytes on to `targetPort`.
class CTunnel {
public:
    // Port 0 lets the system choose a free one, and getsockname then tells which it is. The thread
    // takes copies of the arguments, since it outlives this call.
    CTunnel(int targetPort, int status)
    {
        sockaddr_in address = AddressOf(0);
        socklen_t size = sizeof address;
        auto* name = reinterpret_cast<sockaddr*>(&address);
        REQUIRE(
            (bind(m_socket, name, size) == 0 && listen(m_socket, 1) == 0 && getsockname(m_socket, name, &size) == 0));
        server = fmt::format("127.0.0.1:{}", ntohs(address.sin_port));
        m_thread = std::jthread([=, this] {
            for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0; close(client))
                Serve(client, targetPort, status);
        });
    }

    ~CTunnel()
    {
        // Wakes the thread from accept. The join then waits for a connection that is still being
        // served, which ends when one of its sides hangs up.
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
    }

    CString server;
    Guarded<CString> heard;  // everything that clients have sent

private:
    static sockaddr_in AddressOf(int port) { return {AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}}; }

    // Returns an empty string at the end of the connection and on a failure alike.
    static std::string Read(int from)
    {
        char bytes[4096];
        return {bytes, static_cast<std::size_t>(std::max<ssize_t>(read(from, bytes, sizeof bytes), 0))};
    }

    static bool Write(int to, const std::string& bytes)
    {
        // Nothing to send counts as a failure too, so an empty Read ends the loop in Serve.
        return send(to, bytes.data(), bytes.size(), MSG_NOSIGNAL) > 0;
    }

    std::string Hear(int client)
    {
        const std::string bytes = Read(client);
        heard.With([&](CString& all) { all += bytes; });
        return bytes;
    }

    void Serve(int client, int targetPort, int status)
    {
        // The CONNECT request is taken to arrive in a single read.
        Hear(client);
        Write(client, fmt::format("HTTP/1.1 {} So\r\nContent-Length: 0\r\n\r\n", status));
        const int target = socket(AF_INET, SOCK_STREAM, 0);
        // Closes the target on every way out, also after a status that forwards nothing.
        const ScopeExit hangUp([&] { close(target); });
        const sockaddr_in address = AddressOf(targetPort);
        if (status != 200 || connect(target, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
            return;
        pollfd ends[] = {{client, POLLIN}, {target, POLLIN}};
        // Each round moves one block from one side, the client first. If the other side has data
        // as well, the next poll returns at once for it.
        while (poll(ends, 2, -1) > 0 && (ends[0].revents ? Write(target, Hear(client)) : Write(client, Read(target))))
            continue;
    }

    const int m_socket = socket(AF_INET, SOCK_STREAM, 0);
    std::jthread m_thread;
};

// The order of the bases matters: the broker must be listening before the plug-in's URL can be
// made from its port.
struct SecureWire : CFreshDataFolder, CSecureBroker, CPluginCaller {
    explicit SecureWire(const char* certifiedAddress = host)
        : CSecureBroker(certifiedAddress)
        , CPluginCaller(fmt::format("https://{}:{}/ts/", host, port), {"B1-1", "user", "KEY", "PASSWORD"})
    {
        plugin.SetProxy("127.0.0.1:1", host, "", "");  // keeps the plug-in from asking the system's proxy
    }

    ~SecureWire()
    {
        // The environment and the plug-in's proxy settings outlive this object, as the library
        // stays loaded, so both are cleared for the next test.
        unsetenv("SSL_CERT_FILE");
        plugin.SetProxy("", "", "", "");
    }

    Delivery Order() const
    {
        return Ask(Market::Securities, 1, {{"B1-1", "0", "0", "1", "2330", "3", "0", "940", "0", "CID1"}})
            .holder.DeliveryOf(0);
    }
};

}  // namespace

TEST_CASE("an order goes by https only to a server whose certificate is trusted and names it")
{
    for (const auto& [address, isTrusted, delivery] : {std::tuple(host, true, Delivery::Accepted),
                                                       {host, false, Delivery::NotSent},
                                                       {"10.1.2.3", true, Delivery::NotSent}}) {
        INFO(std::string(address), " ", isTrusted);
        SecureWire wire(address);
        if (isTrusted)
            wire.Trust(wire.GetPath() / "trusted.pem");
        CHECK(wire.Order() == delivery);
        // The comparison gives 1 or 0, so NotSent also has to mean that no order has reached the
        // server. Each case has a new wire, and its count starts at 0.
        CHECK(wire.orderCount == (delivery == Delivery::Accepted));
    }
}

TEST_CASE_FIXTURE(SecureWire, "a proxy carries an order without seeing it, unless it is bypassed or says no")
{
    Trust(GetPath() / "trusted.pem");
    CTunnel proxy(port, 200);
    // The host is in the list of exceptions, so the order goes straight to the server and the
    // proxy hears nothing.
    plugin.SetProxy(proxy.server, fmt::format("other.test;{}", host), "", "");
    CHECK(Order() == Delivery::Accepted);
    CHECK(proxy.heard.Get().empty());

    // Now the host isn't in the list. The proxy gets the CONNECT with the credentials, and after
    // that only encrypted bytes, in which the page's name can't be found.
    plugin.SetProxy(proxy.server, "other.test", "name", "word");
    CHECK(Order() == Delivery::Accepted);
    CHECK(proxy.heard.Get().starts_with(fmt::format("CONNECT {}:{} ", host, port)));
    CHECK(proxy.heard.Get().Contains("Basic bmFtZTp3b3Jk"));
    CHECK(!proxy.heard.Get().Contains("eOrder"));

    // With 407 the tunnel is never opened, so the order can't have left, and the plug-in may say
    // NotSent instead of Unknown.
    CTunnel closed(port, 407);
    plugin.SetProxy(closed.server, "", "", "");
    CHECK(Order() == Delivery::NotSent);
    // The direct order and the tunnelled one; the third has not arrived.
    CHECK(orderCount == 2);
}
