// Sends texts between the programs of one user that share a data folder. All users of the machine can reach the
// sockets, so both sides check who the other is.
#pragma once

#include "platform/core/String.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <thread>

// CCaller: the sender of a text, who may be waiting to hear that it was received.
class CCaller {
public:
    explicit CCaller(int socket)
        : m_socket(socket)
    {
    }
    CCaller(const CCaller&) = delete;
    ~CCaller();

    std::optional<CString> ReceiveText() const;
    void Confirm() const;

private:
    int m_socket;
};

// Receives the texts that are sent to a name. A lock in the data folder decides which program has the name: no other
// user of the machine can hold it, and it ends with the process, even by a crash.
class CMessageReceiver {
public:
    explicit CMessageReceiver(cstr name);
    CMessageReceiver(const CMessageReceiver&) = delete;
    ~CMessageReceiver();

    bool IsNameTaken() const { return m_isNameTaken; }  // another program has the name, and gets the texts
    // Starts to receive texts: `received` gets each on the receiver's own thread, also those that were sent before this
    // call.
    void Start(std::function<void(CString)> received);
    void Start(std::function<void(CString, std::shared_ptr<const CCaller>)> received);

private:
    // The lock file holds the socket's address. Each receiver makes a new address, so that no other user can take it
    // first.
    int m_lockFile;
    bool m_isNameTaken;
    int m_socket = -1;
    std::jthread m_thread;
};

constexpr std::size_t LONGEST_MESSAGE_BYTES = 128 << 10;

// Sends a text to the program that has the name. Gives up after two seconds when it does not take the text.
bool SendMessageToName(cstr name, cstr text);
// True only when the receiver has confirmed the text within `patience`.
bool DeliverToName(cstr name, cstr text, std::chrono::milliseconds patience);
bool HasReceiver(cstr name);
