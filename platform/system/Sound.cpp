/*
 * Plays WAV data from the resources or from disk through one Qt audio sink. Both ways meet in
 * Play, which parses the data before it stops the current sound, so a bad file leaves that sound
 * playing. The sink owns the buffer with its samples, and StopSound frees both together.
 */
#include "platform/system/Sound.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/resources/Resources.h"
#include "platform/system/Wave.h"

#include <QApplication>
#include <QAudioSink>
#include <QBuffer>
#include <QCoreApplication>
#include <QMediaDevices>
#include <QPointer>

namespace {

constexpr std::size_t LARGEST_FILE_BYTES = 32 << 20;

// Becomes null by itself when the application object deletes the sink, so StopSound never meets a
// dangling pointer.
QPointer<QAudioSink> s_playing;  // the sound that is playing now; owned by the application object

// True when a sound server runs. Qt's media library can play only through that server and takes long to start, so this
// is checked first.
bool HasSoundServer()
{
    const char* const runtimeFolder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code ignored;
    return std::getenv("PULSE_SERVER")
           || (runtimeFolder && std::filesystem::exists(Path(runtimeFolder) / "pulse/native", ignored));
}

QAudioFormat FormatOf(const Wave& wave)
{
    QAudioFormat format;
    format.setChannelCount(wave.channels);
    format.setSampleRate(wave.samplesPerSecond);
    // WAV samples of 8 bits are unsigned, the wider ones signed. Every size other than 8 and 16 is
    // treated as 32 bits.
    format.setSampleFormat(wave.bitsPerSample == 8    ? QAudioFormat::UInt8
                           : wave.bitsPerSample == 16 ? QAudioFormat::Int16
                                                      : QAudioFormat::Int32);
    return format;
}

BOOL Play(std::string_view file)
{
    const std::optional<Wave> wave = ParseWave(file);
    if (!wave)
        return FALSE;
    StopSound();
    EnsureQtApplication();
    // TRUE tells that the file could be parsed, not that it was heard.
    if (IsOffscreen() || !HasSoundServer() || QMediaDevices::defaultAudioOutput().isNull())
        return TRUE;

    s_playing = new QAudioSink(FormatOf(*wave), QCoreApplication::instance());
    auto* const samples = new QBuffer(s_playing);
    // Copies the samples, which must outlive this call because the sink reads them in the
    // background.
    samples->setData(wave->samples.data(), static_cast<int>(wave->samples.size()));
    samples->open(QIODevice::ReadOnly);
    s_playing->start(samples);
    return TRUE;
}

}  // namespace

BOOL PlaySound(UINT resourceId)
{
    return Play(LoadSoundResource(resourceId));
}

BOOL PlaySoundFile(const Path& file)
{
    const Result<std::string> bytes = ReadFile(file, LARGEST_FILE_BYTES);
    return bytes && Play(*bytes);
}

void Beep()
{
    if (!IsOffscreen())
        QApplication::beep();
}

void StopSound()
{
    if (!s_playing)
        return;
    s_playing->stop();
    // The pointer is cleared at once, while the sink itself is deleted later from the event loop.
    std::exchange(s_playing, nullptr)->deleteLater();
}
