#pragma once

#include "services/operation.h"

namespace quest {

// What the app's native layer offers. A desktop has no phone: what it cannot do stays without an operation,
// and its callers then treat the feature as absent.

/// The phone itself, asked by the name of a command.
struct DeviceObject : Singleton<DeviceObject> {
    Operation<std::string(std::string_view command, std::string_view text, double first, double second,
                          std::string_view last)>
        callText;
    Operation<double(std::string_view command, std::string_view text, double first, double second,
                     std::string_view last)>
        callNumber{-1};
    /// The recognised text comes back through the callback `callBackSpeech`.
    Operation<void(const Value& first, std::string_view data, double length)> speechRecognize;
};

/// Voice messages, whose files lie in the voice folder, and signatures.
struct GameLibrary : Singleton<GameLibrary> {
    GameLibrary();

    /// A recorded WAV file into a small voice message. Answers whether it worked.
    Operation<bool(std::string_view input, std::string_view output)> speex_encode;
    /// A voice message into a WAV file.
    Operation<bool(std::string_view input, std::string_view output)> speex_decode;
    /// The signature of a text; supplied once the build has a signing key.
    Operation<std::string(std::string_view text)> logsign;
};

/// Records voice messages as MP3.
struct SoundRecorder : Singleton<SoundRecorder> {
    Operation<void(std::string_view name, int mode)> startRecord;
    Operation<void()> stopRecord;
};

/// Fetches files in the background.
struct DownloadThread : Singleton<DownloadThread> {
    DownloadThread();

    Operation<void(int workers)> startThread;
    /// Fetches an address of the content server into a file of the download folder, then calls the global
    /// function of that name on the main thread with a status and the destination. Status 0 is success; a
    /// failure, such as more bytes than were expected, leaves what was there.
    Operation<void(std::string_view address, std::string_view destination, std::string_view callback,
                   std::optional<uint64_t> bytes)>
        download;
    /// What was asked for before still arrives.
    Operation<void()> stopThread;
};

/// The data of skeletons that were loaded.
struct SkeletonCache : Singleton<SkeletonCache> {
    SkeletonCache();

    Operation<void()> disposeAllCache;
    Operation<bool(std::string_view prefix)> isPrefixExist;
};

/// Where failures are reported to, if this build has such a place.
struct CrashReport : Singleton<CrashReport> {
    Operation<void(std::string_view message, std::string_view trace)> report;
};

}
