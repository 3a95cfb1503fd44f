/*
 * Makes key pairs, signs texts and checks signatures with libsodium, taking and giving hexadecimal
 * text and working on raw bytes inside. Keys and signatures are decoded to their exact length
 * first, and a malformed one leads to an empty signature or to false. Each public function
 * initializes the library itself, so they can be called in any order.
 */
#include "platform/system/signature.h"

#include <array>
#include <optional>
#include <sodium.h>

namespace quest {

namespace {

std::string toHex(std::string_view bytes) {
    // sodium_bin2hex also writes a closing zero: 32 bytes need 65 characters, and 64 remain once
    // it is removed.
    std::string text(bytes.size() * 2 + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), reinterpret_cast<const unsigned char*>(bytes.data()),
                   bytes.size());
    text.pop_back();
    return text;
}

template<size_t Size>
std::optional<std::array<unsigned char, Size>> fromHex(std::string_view text) {
    std::array<unsigned char, Size> bytes;
    size_t count = 0;
    const char* end = nullptr;
    if (sodium_hex2bin(bytes.data(), Size, text.data(), text.size(), nullptr, &count, &end))
        return std::nullopt;
    // Given an end pointer, the decoder stops quietly at the first character that is no hex digit.
    // For 32 bytes, 62 digits fail by count, and 64 digits followed by "x" fail by end.
    if (count != Size || end != text.data() + text.size()) return std::nullopt;
    return bytes;
}

const unsigned char* raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

}

SigningKeys makeSigningKeys() {
    std::string open(crypto_sign_PUBLICKEYBYTES, '\0');
    std::string secret(crypto_sign_SECRETKEYBYTES, '\0');
    // Gives 1 if the library was initialized before, so only a negative result is a failure.
    if (sodium_init() < 0) return {};
    crypto_sign_keypair(reinterpret_cast<unsigned char*>(open.data()),
                        reinterpret_cast<unsigned char*>(secret.data()));
    return {toHex(secret), toHex(open)};
}

std::string sign(std::string_view text, std::string_view secret_key) {
    const auto key = fromHex<crypto_sign_SECRETKEYBYTES>(secret_key);
    if (!key || sodium_init() < 0) return {};
    std::string signature(crypto_sign_BYTES, '\0');
    crypto_sign_detached(reinterpret_cast<unsigned char*>(signature.data()), nullptr, raw(text), text.size(),
                         key->data());
    return toHex(signature);
}

bool isSignedBy(std::string_view text, std::string_view signature, std::string_view public_key) {
    const auto key = fromHex<crypto_sign_PUBLICKEYBYTES>(public_key);
    const auto bytes = fromHex<crypto_sign_BYTES>(signature);
    if (!key || !bytes || sodium_init() < 0) return false;
    return crypto_sign_verify_detached(bytes->data(), raw(text), text.size(), key->data()) == 0;
}

}
