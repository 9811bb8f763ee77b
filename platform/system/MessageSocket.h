// Texts between the programs of one user, under names of the data folder. The sockets behind them are open to all users
// of the machine, so both sides check the other.
#pragma once

#include "platform/core/String.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <thread>

// CCaller: the sender of a text. He may be waiting to hear that it was taken.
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

// Takes texts under a name. A lock in the data folder decides who has it: no other user of the machine can hold it. It
// goes with the process, also by a crash.
class CMessageReceiver {
public:
    explicit CMessageReceiver(cstr name);
    CMessageReceiver(const CMessageReceiver&) = delete;
    ~CMessageReceiver();

    bool IsNameTaken() const { return m_isNameTaken; }  // by another program, which gets the texts
    // `received` runs on the receiver's own thread, also for what was sent before this call.
    void Start(std::function<void(CString)> received);
    void Start(std::function<void(CString, std::shared_ptr<const CCaller>)> received);

private:
    int m_lockFile;  // holds the socket's address: each time another, so nobody can be faster
    bool m_isNameTaken;
    int m_socket = -1;
    std::jthread m_thread;
};

constexpr std::size_t LONGEST_MESSAGE_BYTES = 128 << 10;

// Waits two seconds at most for a receiver that does not answer.
bool SendMessageToName(cstr name, cstr text);
// True only when the receiver has confirmed the text within that time.
bool DeliverToName(cstr name, cstr text, std::chrono::milliseconds patience);
bool HasReceiver(cstr name);
