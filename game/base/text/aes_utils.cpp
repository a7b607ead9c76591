/*
 * Chains compression, encryption and hexadecimal text, and undoes them in reverse order; the
 * MessagePack pair only encrypts and decrypts.
 */
#include "game/base/text/aes_utils.h"

#include <stdexcept>

#include "engine/base/compress.h"
#include "engine/base/crypt.h"
#include "game/base/names.h"

namespace game::AESUtils {

std::string ToZipAndEncode(std::string_view text, std::string_view key) {
  // Compression comes first, because encrypted bytes have no patterns left to shrink.
  return ToHex(Encrypt(Compress(text), key));
}

std::string ToDecodeAndUnzip(std::string_view text, std::string_view key) {
  return Decompress(Decrypt(FromHex(text), key));
}

std::string ToEncodeMessagePack(std::string_view data, std::string_view key) {
  if (data.empty()) throw std::invalid_argument("no original byte-data");
  return Encrypt(data, key);
}

std::string ToDecodeMessagePack(std::string_view data, std::string_view key) {
  return Decrypt(data, key);
}

}  // namespace game::AESUtils
