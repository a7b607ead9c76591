// The ciphers of the servers' channels. What cannot be deciphered raises a FormatError or a CryptError.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/base/names.h"

namespace game {

// Of requests, answers and the caches' files: compressed, enciphered, in hexadecimal digits. For any thread.
class PayloadCipher {
 public:
  PayloadCipher(std::string_view keyString, std::uint8_t mask);
  static PayloadCipher OfRequests();  // with the settings' key; on the main thread

  std::string Encipher(std::string_view text) const;
  std::string Decipher(std::string_view text) const;  // empty when it deciphers but does not unpack
  const std::string& Key() const { return key_; }     // unmasked: the play connection builds its own on it

 private:
  std::string key_;
};

// Of the play connection: enciphered, in hexadecimal digits. The key has 16, 24 or 32 bytes.
namespace AES {

std::string EncryptStringToBytes(std::string_view key, std::string_view plainText);  // refuses the empty text
std::string DecryptStringFromBytes(std::string_view key, std::string_view cText);

}  // namespace AES

// RC4, in Base64.
class NetCrypt {
 public:
  explicit NetCrypt(std::string_view key);  // refuses the empty key
  std::string encode(std::string_view text) const;
  std::string decode(std::string_view text) const;

 private:
  std::string key_;
};

}  // namespace game
