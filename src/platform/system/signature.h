#pragma once

#include <string>
#include <string_view>

namespace quest {

// Ed25519 signatures. Keys and signatures are hexadecimal texts.

struct SigningKeys {
    /// For whoever signs.
    std::string secret;
    /// For whoever checks.
    std::string open;
};

SigningKeys makeSigningKeys();

/// The signature of a text; empty for a secret key that is none.
std::string sign(std::string_view text, std::string_view secret_key);
bool isSignedBy(std::string_view text, std::string_view signature, std::string_view public_key);

}
