/*
 * Turns a recording into a compact Speex message and back. Encoding converts the sound to 16-bit
 * mono at 16000 samples a second and compresses it in frames of 320; decoding reads the frames in
 * the same order and writes a WAV file. One encoder or decoder serves all frames of a message, as
 * its state carries over from frame to frame. Both functions write their result only after every
 * step before has worked.
 */
#include "platform/system/voice_message.h"

#include "platform/system/files.h"

#include <SDL_audio.h>
#include <algorithm>
#include <cstring>
#include <memory>
#include <speex/speex.h>
#include <vector>

namespace quest {

namespace {

// A message is its mark, the number of samples, and frames that each start with their length in a byte.
constexpr std::string_view MARK = "QVM1";
constexpr int RATE = 16000;
// 20 milliseconds at this rate, the frame of Speex's wideband mode. The codec reads and writes
// that many samples a call, so another number would misplace them or run past the buffer.
constexpr int FRAME = 320;
constexpr int QUALITY = 6;
constexpr size_t LONGEST_SECONDS = 5 * 60;
constexpr size_t MOST_SAMPLES = LONGEST_SECONDS * RATE;

using Samples = std::vector<int16_t>;

std::string littleEndian(uint32_t number, int bytes) {
    std::string result;
    // The cast keeps the lowest byte: 16000, which is 0x3E80, becomes 80 3E in two bytes.
    for (int byte = 0; byte < bytes; ++byte) result += static_cast<char>(number >> 8 * byte);
    return result;
}

uint32_t readNumber(std::string_view bytes) {
    uint32_t number = 0;
    // Needs at least four bytes, which the caller checks. The cast to uint8_t keeps bytes from
    // 0x80 up from being extended with their sign.
    for (int byte = 3; byte >= 0; --byte) number = number << 8 | static_cast<uint8_t>(bytes[byte]);
    return number;
}

/// Whether a recording of so many bytes has a rate that recorders have, and a length that a message may have.
bool isSpeech(const SDL_AudioSpec& spec, uint32_t bytes) {
    constexpr int LOWEST_RATE = 4000, HIGHEST_RATE = 192000;
    // Counts one sample of every channel: 16-bit stereo has 4 bytes, so at 44100 a second five
    // minutes may take 52,920,000 bytes.
    const uint64_t bytes_a_sample = SDL_AUDIO_BITSIZE(spec.format) / 8 * spec.channels;
    return spec.freq >= LOWEST_RATE && spec.freq <= HIGHEST_RATE && bytes > 0 &&
           bytes <= bytes_a_sample * spec.freq * LONGEST_SECONDS;
}

/// Whatever the recording's rate and channels, as the codec wants it; empty for what is no recording.
Samples readWav(const std::string& path) {
    SDL_AudioSpec spec;
    uint8_t* bytes = nullptr;
    uint32_t size = 0;
    if (!SDL_LoadWAV(path.c_str(), &spec, &bytes, &size)) return {};
    const std::unique_ptr<uint8_t, void (*)(uint8_t*)> recorded(bytes, SDL_FreeWAV);

    if (!isSpeech(spec, size)) return {};
    SDL_AudioCVT conversion;
    if (SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, 1, RATE) < 0)
        return {};
    // SDL converts in place and may need len_mult times the input on the way, so the buffer has to
    // be that large from the start.
    std::vector<uint8_t> buffer(size_t(size) * conversion.len_mult);
    std::copy_n(bytes, size, buffer.begin());
    conversion.buf = buffer.data();
    conversion.len = static_cast<int>(size);
    if (conversion.needed && SDL_ConvertAudio(&conversion) < 0) return {};
    // If the recording has the right form already, no conversion runs and len_cvt says nothing, so
    // the original size counts.
    const size_t converted = conversion.needed ? conversion.len_cvt : size;
    Samples samples(converted / sizeof(int16_t));
    if (!samples.empty()) std::memcpy(samples.data(), buffer.data(), samples.size() * sizeof(int16_t));
    return samples;
}

std::string wavFile(const Samples& samples) {
    const auto size = static_cast<uint32_t>(samples.size() * sizeof(int16_t));
    // 36 is what follows the size field before the samples: 4 bytes for "WAVE", 24 for the format
    // chunk and 8 for the data header. One second of sound has 32000 bytes of samples, so the
    // field holds 32036.
    std::string file = "RIFF" + littleEndian(36 + size, 4) + "WAVEfmt " + littleEndian(16, 4) +
                       littleEndian(1, 2) + littleEndian(1, 2) + littleEndian(RATE, 4) +
                       littleEndian(RATE * 2, 4) + littleEndian(2, 2) + littleEndian(16, 2) + "data" +
                       littleEndian(size, 4);
    for (const int16_t sample : samples) file += littleEndian(static_cast<uint16_t>(sample), 2);
    return file;
}

struct Bits : SpeexBits {
    Bits() { speex_bits_init(this); }
    ~Bits() { speex_bits_destroy(this); }
};

}

bool encodeVoice(const std::string& recording, const std::string& message) {
    Samples samples = readWav(recording);
    // The limit is checked again after the conversion, since decodeVoice refuses a message with
    // more samples.
    if (samples.empty() || samples.size() > MOST_SAMPLES) return false;

    const std::unique_ptr<void, void (*)(void*)> encoder(
        speex_encoder_init(speex_lib_get_mode(SPEEX_MODEID_WB)), speex_encoder_destroy);
    int quality = QUALITY;
    speex_encoder_ctl(encoder.get(), SPEEX_SET_QUALITY, &quality);
    // Has to store the count before the padding below, or decoding couldn't tell the silence at
    // the end from the recording.
    std::string file = std::string(MARK) + littleEndian(static_cast<uint32_t>(samples.size()), 4);
    // Rounds up to whole frames: 1000 samples become 1280, four frames, with 280 zeros at the end.
    samples.resize((samples.size() + FRAME - 1) / FRAME * FRAME);
    Bits bits;
    for (size_t start = 0; start < samples.size(); start += FRAME) {
        // Empties the bits of the frame before, so that each frame is stored on its own.
        speex_bits_reset(&bits);
        speex_encode_int(encoder.get(), &samples[start], &bits);
        // 255 is the largest length that fits the single byte in front of a frame.
        char frame[255];
        const int size = speex_bits_write(&bits, frame, sizeof frame);
        file += static_cast<char>(size);
        file.append(frame, size);
    }
    return writeFile(message, file);
}

bool decodeVoice(const std::string& message, const std::string& recording) {
    const std::string file = readFile(message).value_or("");
    if (!file.starts_with(MARK) || file.size() < MARK.size() + 4) return false;
    const size_t count = readNumber(std::string_view(file).substr(MARK.size()));
    // Checked before the samples are allocated, so a wrong count can't ask for more than 9.6
    // million bytes.
    if (count > MOST_SAMPLES) return false;

    const std::unique_ptr<void, void (*)(void*)> decoder(
        speex_decoder_init(speex_lib_get_mode(SPEEX_MODEID_WB)), speex_decoder_destroy);
    Samples samples((count + FRAME - 1) / FRAME * FRAME);
    Bits bits;
    size_t position = MARK.size() + 4;
    for (size_t start = 0; start < samples.size(); start += FRAME) {
        const size_t size = position < file.size() ? static_cast<uint8_t>(file[position]) : 0;
        // The frame's last byte is at position + size. With a length of 52 at position 8 that is
        // 60, so the file needs at least 61 bytes. A message that ends early or has an empty frame
        // is refused.
        if (size == 0 || position + size >= file.size()) return false;
        speex_bits_read_from(&bits, &file[position + 1], static_cast<int>(size));
        if (speex_decode_int(decoder.get(), &bits, &samples[start])) return false;
        position += 1 + size;
    }
    // Drops the padding that filled the last frame.
    samples.resize(count);
    return writeFile(recording, wavFile(samples));
}

}
