/*
 * Fills, at construction, those operations of the native layer that a desktop can do itself: voice
 * coding, signing, downloads and the skeleton cache. What gets no body here keeps its absent
 * answer until one is assigned. Voice paths, download addresses and destinations are checked
 * before work starts, and a refusal goes through error().
 */
#include "services/native_layer.h"

#include "core/build_globals.h"
#include "core/paths.h"
#include "platform/graphics/skeleton.h"
#include "platform/system/downloads.h"
#include "platform/system/files.h"
#include "platform/system/signature.h"
#include "platform/system/voice_message.h"
#include "services/path_tool.h"

namespace quest {

namespace {

// An empty file name makes getVoicePath answer just the folder, which is what the path is checked
// against.
std::string voiceFile(std::string_view path) {
    if (!liesIn(path, PathTool::getVoicePath(""))) error(std::string(path) + " is not in the voice folder");
    return std::string(path);
}

}

GameLibrary::GameLibrary() {
    speex_encode = [](std::string_view input, std::string_view output) {
        return encodeVoice(voiceFile(input), voiceFile(output));
    };
    speex_decode = [](std::string_view input, std::string_view output) {
        return decodeVoice(voiceFile(input), voiceFile(output));
    };
    // Without a key logsign stays empty, so callers can test for it, and a call answers an empty
    // string.
    if (!build().SIGNING_KEY.empty())
        logsign = [](std::string_view text) { return sign(text, build().SIGNING_KEY); };
}

SkeletonCache::SkeletonCache() {
    disposeAllCache = [] { theSkeletons().clear(); };
    isPrefixExist = [](std::string_view prefix) { return theSkeletons().hasPrefix(prefix); };
}

DownloadThread::DownloadThread() {
    Downloads& downloads = Game::current().the<Downloads>();
    startThread = [&downloads](int workers) { downloads.startThread(workers); };
    stopThread = [&downloads] { downloads.stopThread(); };
    download = [&downloads](std::string_view address, std::string_view destination, std::string_view callback,
                            std::optional<uint64_t> bytes) {
        // The added slash ends the last name of the base: with base "cdn/res", the address
        // "cdn/res2/a" doesn't match.
        if (build().CDN_RES_GY_URL.empty() || !address.starts_with(build().CDN_RES_GY_URL + "/"))
            error(std::string(address) + " is not on the content server");
        if (!liesIn(destination, theFiles().downloadPath()))
            error(std::string(destination) + " is not in the download folder");
        // The name is copied, as the view may be gone when the download ends; the function is
        // looked up only then.
        const auto tell = [name = std::string(callback)](int status, const std::string& file) {
            Game::current().names.get(name)(status, file);
        };
        downloads.download(std::string(address), std::string(destination), tell,
                           bytes.value_or(Downloads::LARGEST_FILE));
    };
}

}
