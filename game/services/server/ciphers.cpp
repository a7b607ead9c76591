#include "game/services/server/ciphers.h"

#include <stdexcept>

#include "engine/base/crypt.h"
#include "game/base/text/aes_utils.h"
#include "game/services/server/server_client.h"

namespace game {

PayloadCipher::PayloadCipher(std::string_view keyString, std::uint8_t mask) : key_(FromHex(keyString)) {
  for (char& byte : key_) byte = static_cast<char>(byte ^ mask);
}

PayloadCipher PayloadCipher::OfRequests() {
  return {ServerClient::Settings().PayloadKey, ServerClient::Settings().PayloadMask};
}

std::string PayloadCipher::Encipher(std::string_view text) const {
  return AESUtils::ToZipAndEncode(text, key_);
}

std::string PayloadCipher::Decipher(std::string_view text) const {
  return AESUtils::ToDecodeAndUnzip(text, key_);
}

std::string AES::EncryptStringToBytes(std::string_view key, std::string_view plainText) {
  if (plainText.empty()) throw std::invalid_argument("plainText");
  return ToHex(Encrypt(plainText, key));
}

std::string AES::DecryptStringFromBytes(std::string_view key, std::string_view cText) {
  return Decrypt(FromHex(cText), key);
}

NetCrypt::NetCrypt(std::string_view key) : key_(key) {
  if (key.empty()) throw std::invalid_argument("The key is empty");
}

std::string NetCrypt::encode(std::string_view text) const {
  return ToBase64(Rc4(text, key_));
}

std::string NetCrypt::decode(std::string_view text) const {
  return Rc4(FromBase64(text), key_);
}

}  // namespace game
