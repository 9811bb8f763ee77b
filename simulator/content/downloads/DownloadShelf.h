#pragma once

#include "platform/core/Guarded.h"
#include "protocol/login/LoginGrant.h"
#include "protocol/signing/SignedFile.h"

#include <functional>

struct ServiceContext;

// CDownloadShelf: the files to download, and what the login service says of them. Nothing is offered without a tester's
// command, except the update that some users must install before they may log in. Files are made and signed when they
// are asked for. Any thread may call.
class CDownloadShelf {
public:
    // Fault: how the next download fails.
    struct Fault {
        std::optional<std::size_t> cutAfter;  // bytes after which the connection breaks
        bool isSpoilt = false;                // true: one byte is sent wrong, as if the file was damaged on its way
        bool ignoresRange = false;
    };

    struct Message {
        int sequence;
        CString time;  // "yyyymmddhhmmss"
        CString title;
    };

    explicit CDownloadShelf(ServiceContext& context);

    std::string PublicKey() const { return m_key ? m_key->ToPublicPem() : std::string(); }

    // Versions, Configurations and SystemMessages return what the login service offers to the client. `host` is the
    // address of the content server, from which the client downloads it.
    std::vector<UpdateGroup> Versions(cstr host) const;
    std::vector<UpdateGroup> Configurations(cstr host) const;
    std::vector<UpdateGroup> SystemMessages(cstr host, int afterSequence) const;
    void OfferForcedUpdate();
    // Sets the function that is called when there is something new. It gets the VelsNotify type of the list concerned.
    void SetListener(std::function<void(int type)> listener) { m_listener.Exchange(std::move(listener)); }

    // Functions for the pages of the content server
    std::vector<Message> Messages() const;
    std::string ComponentList() const;
    std::vector<CString> ComponentFiles() const;  // names of the files
    std::string MakeFile(cstr name) const;        // returns the file's bytes; empty: no file has that name
    std::time_t FileTime() const { return m_fileTime; }
    Fault TakeNextFault()
    {
        return m_state.With([](State& state) { return std::exchange(state.nextFault, {}); });
    }

private:
    using Offers = std::map<CString, CString>;  // the version of each component

    struct State {
        Offers versions, components;
        CString configurationTime;      // when the offered configuration was made; empty: none is offered
        std::vector<Message> messages;  // oldest first
        Fault nextFault;
    };

    void AddCommands(ServiceContext& context);
    void Tell(int type) const;

    const std::optional<CFileKey> m_key;
    // "Last-Modified" of all files: when the key that signs them was made, since another key changes their bytes
    const std::time_t m_fileTime;
    Guarded<State> m_state;
    Guarded<std::function<void(int)>> m_listener;
};
