/*
 * Wraps OpenSSL's ciphers, digests and random source and zlib's CRC-32, and turns bytes into text
 * and back. Encrypt and Decrypt both run through RunCipher, which appends to the caller's string;
 * so the random vector can stand in front of the ciphertext on the way out and be cut off on the
 * way in. FromHex and FromBase64 look characters up in tables that ValuesOf builds at compile
 * time. The one state kept between calls is the stock of random bytes in RandomGuid, which belongs
 * to its thread.
 */
#include "engine/base/crypt.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <memory>
#include <numeric>
#include <utility>

#include "engine/base/number_text.h"

namespace engine {
namespace {

constexpr std::size_t BLOCK_SIZE = 16;

const unsigned char* In(std::string_view data) {
  return reinterpret_cast<const unsigned char*>(data.data());
}
unsigned char* Out(std::string& data, std::size_t at = 0) {
  return reinterpret_cast<unsigned char*>(data.data()) + at;
}

// The length must be checked here, since OpenSSL gets the key as a bare pointer and reads as many
// bytes as the cipher needs.
const EVP_CIPHER* CipherFor(std::string_view key) {
  switch (key.size()) {
    case 16:
      return EVP_aes_128_cbc();
    case 24:
      return EVP_aes_192_cbc();
    case 32:
      return EVP_aes_256_cbc();
    default:
      throw std::invalid_argument("A cipher key has 16, 24 or 32 bytes.");
  }
}

// The vector and `data` through the cipher, behind what `result` holds; false when the padding is wrong.
bool RunCipher(std::string_view data, std::string_view key, std::string_view vector, bool encrypt,
               std::string& result) {
  // EVP_CipherUpdate takes the length as an int; below 2^30 it fits, with room for one more block.
  if (data.size() >> 30) throw std::length_error("Too much data to encipher at once.");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  if (!context || !EVP_CipherInit_ex(context.get(), CipherFor(key), nullptr, In(key), In(vector), encrypt))
    throw CryptError("The cipher cannot be set up.");
  std::size_t before = result.size();
  // Padding makes the output up to one block longer: 16 bytes of plain text become 32, because a
  // full block of padding follows.
  result.resize(before + data.size() + BLOCK_SIZE);
  int length = 0, rest = 0;
  // Update has to come first: it sets `length`, behind which Final writes the last block. When
  // deciphering, Final also checks the padding.
  bool isWhole =
      EVP_CipherUpdate(context.get(), Out(result, before), &length, In(data), static_cast<int>(data.size())) &&
      EVP_CipherFinal_ex(context.get(), Out(result, before) + length, &rest);
  // Cuts off what was not written. After a failure deciphered blocks may already stand in
  // `result`; both callers throw then instead of returning it.
  result.resize(before + static_cast<std::size_t>(length + rest));
  return isWhole;
}

std::string Digest(std::string_view data, const EVP_MD* kind) {
  std::string digest(static_cast<std::size_t>(EVP_MD_size(kind)), '\0');
  if (!EVP_Digest(data.data(), data.size(), Out(digest), nullptr, kind, nullptr))
    throw CryptError("The digest cannot be computed.");
  return digest;
}

// For each character the place where it stands among the digits, -1 for all others. The second list holds other forms
// of the last digits.
constexpr std::array<std::int8_t, 256> ValuesOf(std::string_view digits, std::string_view lastAgain = "") {
  std::array<std::int8_t, 256> values;
  values.fill(-1);
  for (std::size_t i = 0; i < digits.size(); ++i)
    values[static_cast<std::uint8_t>(digits[i])] = static_cast<std::int8_t>(i);
  // For hexadecimal digits 'A' gets 16 - 6 + 0 = 10, the same value as 'a'.
  for (std::size_t i = 0; i < lastAgain.size(); ++i)
    values[static_cast<std::uint8_t>(lastAgain[i])] = static_cast<std::int8_t>(digits.size() - lastAgain.size() + i);
  return values;
}

}  // namespace

std::string Encrypt(std::string_view plain, std::string_view key) {
  // `result` starts as a copy of the vector and the ciphertext is appended: 5 bytes of plain text
  // give 16 + 16 = 32 bytes.
  std::string vector = RandomBytes(BLOCK_SIZE), result = vector;
  if (!RunCipher(plain, key, vector, true, result)) throw CryptError("The data cannot be enciphered.");
  return result;
}

std::string Decrypt(std::string_view enciphered, std::string_view key) {
  // Called for its exception alone, so that a key of the wrong length is reported before the data
  // are looked at.
  CipherFor(key);
  // Even an empty text is padded to a block, so with the vector there are at least 32 bytes.
  if (enciphered.size() < 2 * BLOCK_SIZE || enciphered.size() % BLOCK_SIZE != 0)
    throw CryptError("The enciphered data are cut short.");
  std::string result;
  if (!RunCipher(enciphered.substr(BLOCK_SIZE), key, enciphered.substr(0, BLOCK_SIZE), false, result))
    throw CryptError("The enciphered data are damaged or were made with another key.");
  return result;
}

std::string Rc4(std::string_view data, std::string_view key) {
  if (key.empty()) throw std::invalid_argument("A cipher key is never empty.");
  std::array<std::uint8_t, 256> state;
  std::iota(state.begin(), state.end(), std::uint8_t{0});
  // Both indexes are bytes and wrap from 255 to 0, which is the arithmetic modulo 256 that RC4
  // needs.
  std::uint8_t i = 0, j = 0;
  for (std::size_t at = 0; at < state.size(); ++at) {
    j = static_cast<std::uint8_t>(j + state[at] + static_cast<std::uint8_t>(key[at % key.size()]));
    std::swap(state[at], state[j]);
  }
  std::string result(data);
  j = 0;
  // The state changes independently of the data, so a second run with the same key yields the same
  // stream and restores the input.
  for (char& c : result) {
    j = static_cast<std::uint8_t>(j + state[++i]);
    std::swap(state[i], state[j]);
    c = static_cast<char>(c ^ state[static_cast<std::uint8_t>(state[i] + state[j])]);
  }
  return result;
}

std::string Md5(std::string_view data) {
  return Digest(data, EVP_md5());
}
std::string Sha256(std::string_view data) {
  return Digest(data, EVP_sha256());
}

std::uint32_t Crc32(std::string_view data, std::uint32_t before) {
  return static_cast<std::uint32_t>(crc32_z(before, In(data), data.size()));
}

std::string ToHex(std::string_view bytes) {
  static constexpr char digits[] = "0123456789abcdef";
  std::string text(2 * bytes.size(), '\0');
  char* at = text.data();
  for (std::uint8_t byte : BytesOf(bytes)) {
    *at++ = digits[byte >> 4];
    *at++ = digits[byte & 15];
  }
  return text;
}

std::string FromHex(std::string_view text) {
  static constexpr auto values = ValuesOf("0123456789abcdef", "ABCDEF");
  std::string bytes(text.size() / 2, '\0');
  const std::uint8_t* at = In(text);
  int all = 0;  // negative once a character was no digit
  for (char& byte : bytes) {
    int high = values[*at++], low = values[*at++];
    // -1 has all bits set, so one wrong character keeps `all` negative to the end, and a single
    // check behind the loop is enough.
    all |= high | low;
    byte = static_cast<char>(high << 4 | low);
  }
  if (all < 0) throw FormatError("The text is not hexadecimal.");
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  // Three bytes make four characters, and a group that was begun counts in full: 4 bytes give (4 +
  // 2) / 3 * 4 = 8.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // a zero byte is written behind it
  EVP_EncodeBlock(Out(text), In(bytes), static_cast<int>(bytes.size()));
  text.pop_back();
  return text;
}

std::string ToBase64Url(std::string_view bytes) {
  std::string text = ToBase64(bytes);
  for (char& c : text) c = c == '+' ? '-' : c == '/' ? '_' : c;
  // Without padding, find returns npos and min keeps the whole text.
  text.resize(std::min(text.find('='), text.size()));
  return text;
}

std::string FromBase64(std::string_view text) {
  static constexpr auto values = ValuesOf("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
  if (text.size() % 4 != 0) throw FormatError("The text is not Base64.");
  // A third "=" or one further in front stays in the text and is refused below, as it has no value
  // in the table.
  std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  int count = 0;
  for (char c : text.substr(0, text.size() - padding)) {
    std::int8_t value = values[static_cast<std::uint8_t>(c)];
    if (value < 0) throw FormatError("The text is not Base64.");
    bits = bits << 6 | static_cast<std::uint32_t>(value);
    count += 6;
    // "TWE=" holds 19, 22 and 4: after two characters 12 bits are there and the upper 8 give 'M',
    // after the third 10 bits give 'a'. The 2 bits left over are not looked at.
    if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8));
  }
  return bytes;
}

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(Out(bytes), static_cast<int>(count)) != 1) throw CryptError("There are no random numbers.");
  return bytes;
}

std::string RandomGuid() {
  thread_local std::string stock;  // drawing many bytes at once costs little more than a few
  // 1024 is a multiple of 16, so the stock lasts for exactly 64 identifiers and is then empty,
  // never shorter than one draw.
  if (stock.empty()) stock = RandomBytes(1024);
  std::string bytes = stock.substr(stock.size() - 16);
  stock.resize(stock.size() - 16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);  // "random"
  // Sets the top two bits to 10, so the fourth group begins with 8, 9, a or b.
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  std::string text = ToHex(bytes);
  // From the back, so that a hyphen does not shift the places still to come.
  for (std::size_t at : {20, 16, 12, 8}) text.insert(at, 1, '-');
  return text;
}

}  // namespace engine
