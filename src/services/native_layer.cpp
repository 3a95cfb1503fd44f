#include "services/native_layer.h"

#include "core/build_globals.h"
#include "platform/graphics/skeleton.h"
#include "platform/system/downloads.h"
#include "platform/system/signature.h"
#include "platform/system/voice_message.h"

namespace quest {

GameLibrary::GameLibrary() {
    speex_encode = [](std::string_view input, std::string_view output) {
        return encodeVoice(std::string(input), std::string(output));
    };
    speex_decode = [](std::string_view input, std::string_view output) {
        return decodeVoice(std::string(input), std::string(output));
    };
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
    download = [&downloads](std::string_view address, std::string_view destination,
                            std::string_view callback) {
        downloads.download(std::string(address), std::string(destination),
                           [name = std::string(callback)](int status, const std::string& file) {
                               Game::current().names.get(name)(status, file);
                           });
    };
}

}
