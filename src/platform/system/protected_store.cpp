/*
 * Keeps a table of secrets in one encrypted file, with the random part of its key in a second file
 * beside it. Reading decrypts the whole table and picks one entry. Writing changes one entry and
 * then encrypts and replaces the whole file, after making a key if there is none.
 */
#include "platform/system/protected_store.h"

#include "platform/system/files.h"
#include "value/literal.h"
#include "value/writer.h"

#include <sodium.h>

namespace quest {

namespace {

constexpr size_t NONCE = crypto_secretbox_NONCEBYTES;
// The file holds the nonce, then the authentication tag and the encrypted text. With 24 and 16
// bytes for the first two, a text of 10 bytes takes 50.
constexpr size_t OVERHEAD = NONCE + crypto_secretbox_MACBYTES;

const unsigned char* raw(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* raw(std::string& bytes) {
    return reinterpret_cast<unsigned char*>(bytes.data());
}

std::string randomBytes(size_t count) {
    std::string bytes(count, '\0');
    randombytes_buf(bytes.data(), count);
    return bytes;
}

std::string encrypt(std::string_view text, const std::string& key) {
    // A nonce must not be used twice with the same key, so each write draws a new one. It isn't
    // secret and is stored in front.
    std::string bytes = randomBytes(NONCE);
    bytes.resize(OVERHEAD + text.size());
    crypto_secretbox_easy(raw(bytes) + NONCE, raw(text), text.size(), raw(bytes), raw(key));
    return bytes;
}

std::optional<std::string> decrypt(std::string_view bytes, const std::string& key) {
    // Without this, the subtraction below would wrap around for a short file.
    if (bytes.size() < OVERHEAD) return std::nullopt;
    std::string text(bytes.size() - OVERHEAD, '\0');
    // Fails for a wrong key as well as for bytes that were changed.
    if (crypto_secretbox_open_easy(raw(text), raw(bytes) + NONCE, bytes.size() - NONCE, raw(bytes), raw(key)))
        return std::nullopt;
    return text;
}

std::string keyPath() {
    return theFiles().writablePath() + "protected.key";
}
std::string secretsPath() {
    return theFiles().writablePath() + "protected.data";
}

/// The key is made of a random file and the machine, so that a copy of the folder is not enough.
std::optional<std::string> readKey() {
    const auto random = readFile(keyPath());
    if (!random || random->size() != crypto_generichash_KEYBYTES || sodium_init() < 0) return std::nullopt;
    const std::string machine = readFile("/etc/machine-id").value_or("");
    std::string key(crypto_secretbox_KEYBYTES, '\0');
    // The random bytes key the hash of the machine's id, so with another id the result differs and
    // the stored file no longer decrypts.
    crypto_generichash(raw(key), key.size(), raw(machine), machine.size(), raw(*random), random->size());
    return key;
}

std::optional<std::string> makeKey() {
    // The library has to be initialized before random bytes are drawn, and the || keeps that
    // order.
    if (sodium_init() < 0 || !writeFile(keyPath(), randomBytes(crypto_generichash_KEYBYTES), true))
        return std::nullopt;
    return readKey();
}

Ref<Table> readSecrets() {
    const auto key = readKey();
    const auto bytes = readFile(secretsPath());
    const auto text = key && bytes ? decrypt(*bytes, *key) : std::nullopt;
    if (const Ref<Table> secrets = text ? tryReadLiteral(*text).table() : nullptr) return secrets;
    // A usable key stays where it is, even if the secrets are damaged, and the next write uses it
    // again. On a first run neither file exists, and both calls do nothing.
    if (!key) setAsideDamaged(keyPath(), "the keys of the stored credentials");
    setAsideDamaged(secretsPath(), "the stored credentials");
    return make<Table>();
}

}

std::string readProtected(std::string_view name) {
    return std::string(readSecrets()->get(name).text());
}

bool writeProtected(std::string_view name, std::string_view secret) {
    // Comes before a new key is made, because it moves unreadable files out of the way of the ones
    // written below.
    const Ref<Table> secrets = readSecrets();
    secrets->set(name, secret.empty() ? Value() : Value(secret));
    auto key = readKey();
    if (!key) key = makeKey();
    if (!key) return false;
    return writeFile(secretsPath(), encrypt(toLiteral(secrets), *key), true);
}

}
