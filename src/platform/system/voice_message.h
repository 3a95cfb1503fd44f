#pragma once

#include <string>

namespace quest {

// Voice messages: speech in the Speex codec, some 30 times smaller than the recording. Both answer whether
// the output was written; nothing is written half.

/// Takes any WAV file of up to five minutes.
bool encodeVoice(const std::string& recording, const std::string& message);
/// Makes a WAV file.
bool decodeVoice(const std::string& message, const std::string& recording);

}
