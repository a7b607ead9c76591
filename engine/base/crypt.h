// Ciphers, digests, and bytes as text. Bytes are held in std::string; all functions may be called from any thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

// Data that cannot be deciphered: damaged, cut short, or made with another key.
class CryptError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// AES in CBC mode with PKCS#7 padding. A fresh random vector of 16 bytes stands in front of the ciphertext. The key's
// length, 16, 24 or 32 bytes, selects the variant; another one raises std::invalid_argument.
std::string Encrypt(std::string_view plain, std::string_view key);
std::string Decrypt(std::string_view enciphered, std::string_view key);

// The old stream cipher RC4; it is its own reverse. An empty key raises std::invalid_argument.
std::string Rc4(std::string_view data, std::string_view key);

std::string Md5(std::string_view data);     // 16 bytes
std::string Sha256(std::string_view data);  // 32 bytes

// The CRC-32 of zip files and Ethernet. `before` is that of the data in front: Crc32(b, Crc32(a)) == Crc32(a + b).
std::uint32_t Crc32(std::string_view data, std::uint32_t before = 0);

std::string ToHex(std::string_view bytes);  // lower case
std::string ToBase64(std::string_view bytes);
std::string ToBase64Url(std::string_view bytes);  // "-" and "_", no padding

// What is not of this form raises a FormatError. Hexadecimal digits may be of either case; an odd last one is ignored.
std::string FromHex(std::string_view text);
std::string FromBase64(std::string_view text);

// Not to be foreseen by anyone.
std::string RandomBytes(std::size_t count);
std::string RandomGuid();  // "1b4e28ba-2fa1-4d2e-883f-0016d3cca427"

inline std::span<const std::uint8_t> BytesOf(std::string_view data) {
  return {reinterpret_cast<const std::uint8_t*>(data.data()), data.size()};
}
inline std::string_view TextOf(std::span<const std::uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace engine
