/*
 * Runs OpenSSL's key derivation over secret and salt and raises a CryptError if that reports
 * failure.
 */
#include "engine/base/slow_hash.h"

#include <openssl/evp.h>

#include "engine/base/crypt.h"

namespace engine {

std::string SlowHash(std::string_view secret, std::string_view salt) {
  // Another count gives other hashes, so ones kept from before would no longer match.
  constexpr int ROUNDS = 600'000;
  std::string hash(32, '\0');
  if (!PKCS5_PBKDF2_HMAC(secret.data(), static_cast<int>(secret.size()), BytesOf(salt).data(),
                         static_cast<int>(salt.size()), ROUNDS, EVP_sha256(), static_cast<int>(hash.size()),
                         reinterpret_cast<unsigned char*>(hash.data())))
    throw CryptError("The hash cannot be computed.");
  return hash;
}

}  // namespace engine
