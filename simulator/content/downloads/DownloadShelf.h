#pragma once

#include "platform/core/Guarded.h"
#include "protocol/login/LoginGrant.h"
#include "protocol/signing/SignedFile.h"

#include <functional>

struct ServiceContext;

// CDownloadShelf: files to download, and the login service's word on them. Without a tester's command nothing is
// offered, except the update that a user who must have it is sent for. Files are made and signed when they are asked
// for. Any thread may call.
class CDownloadShelf {
public:
    // How the next file goes wrong.
    struct Fault {
        std::optional<std::size_t> cutAfter;  // bytes after which the connection breaks
        bool isSpoilt = false;                // true: one byte has another value
        bool ignoresRange = false;
    };

    struct Message {
        int sequence;
        CString time;  // "yyyymmddhhmmss"
        CString title;
    };

    explicit CDownloadShelf(ServiceContext& context);

    std::string PublicKey() const { return m_key ? m_key->ToPublicPem() : std::string(); }

    // The lists for the login service, as ILoginServer has them. `host` is that of the content server.
    std::vector<UpdateGroup> Versions(cstr host) const;
    std::vector<UpdateGroup> Configurations(cstr host) const;
    std::vector<UpdateGroup> SystemMessages(cstr host, int afterSequence) const;
    void OfferForcedUpdate();
    // `listener` is told the VelsNotify type of a list that has something new.
    void SetListener(std::function<void(int type)> listener) { m_listener.Exchange(std::move(listener)); }

    // These functions are for the pages
    std::vector<Message> Messages() const;
    std::string ComponentList() const;
    std::vector<CString> ComponentFiles() const;  // names
    std::string MakeFile(cstr name) const;        // empty: there is none
    std::time_t FileTime() const { return m_fileTime; }
    Fault TakeNextFault()
    {
        return m_state.With([](State& state) { return std::exchange(state.nextFault, {}); });
    }

private:
    using Offers = std::map<CString, CString>;  // version by component

    struct State {
        Offers versions, components;
        CString configurationTime;      // empty: none is offered
        std::vector<Message> messages;  // oldest first
        Fault nextFault;
    };

    void AddCommands(ServiceContext& context);
    void Tell(int type) const;

    const std::optional<CFileKey> m_key;
    const std::time_t m_fileTime;  // the time of the key: with another key the same file has other bytes
    Guarded<State> m_state;
    Guarded<std::function<void(int)>> m_listener;
};
