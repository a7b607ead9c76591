// Payloads under a key that the caller holds: compressed text for the advice services, bytes for the card master.
#pragma once

#include <string>
#include <string_view>

namespace game::AESUtils {

std::string ToZipAndEncode(std::string_view text, std::string_view key);  // in hexadecimal digits
// A FormatError or CryptError for damaged data; the empty text when they decipher but do not unpack.
std::string ToDecodeAndUnzip(std::string_view text, std::string_view key);

std::string ToEncodeMessagePack(std::string_view data, std::string_view key);  // refuses empty data
std::string ToDecodeMessagePack(std::string_view data, std::string_view key);

}  // namespace game::AESUtils
