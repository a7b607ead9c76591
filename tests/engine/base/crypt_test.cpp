/*
 * Checks the cipher, the digests and the text forms of bytes against published values and against
 * each other. Encrypt puts a fresh vector of 16 bytes before the ciphertext, and Decrypt reads it
 * from there. Keys of a wrong length are refused as arguments, while damaged data give a
 * CryptError or other data, for the cipher has no checksum of its own.
 */
#include "engine/base/crypt.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

#include "engine/base/number_text.h"

namespace engine {
namespace {

constexpr std::string_view KEY = "0123456789abcdef";

TEST(Crypt, EnciphersWithAFreshVectorEachTime) {
  for (std::size_t length : {0, 1, 15, 16, 17, 3072, 100000}) {
    std::string plain(length, 'x');
    std::string first = Encrypt(plain, KEY), second = Encrypt(plain, KEY);
    // The vector takes 16 bytes, and the padding adds 1 to 16 more: 15 bytes of text give 32 in
    // all, but 16 give 48, because a full block gets another one of padding.
    EXPECT_EQ(first.size(), 16 + (length / 16 + 1) * 16);
    EXPECT_NE(first.substr(0, 16), second.substr(0, 16));
    EXPECT_EQ(Decrypt(first, KEY), plain);
    EXPECT_EQ(Decrypt(second, KEY), plain);
  }
  EXPECT_THROW(Encrypt("x", "short"), std::invalid_argument);
  EXPECT_THROW(Decrypt(Encrypt("x", KEY), "short"), std::invalid_argument);
}

TEST(Crypt, DeciphersPublishedVectors) {  // NIST SP 800-38A, F.2.1 and F.2.5, with one block of padding
  std::string vector = FromHex("000102030405060708090a0b0c0d0e0f");
  std::string plain = FromHex("6bc1bee22e409f96e93d7e117393172a");
  // The vector goes in front, as Encrypt would put it. The 32 bytes after it are one block of data
  // and one of padding.
  EXPECT_EQ(Decrypt(vector + FromHex("7649abac8119b246cee98e9b12e9197d8964e0b149c10b7b682e6e39aaeb731c"),
                    FromHex("2b7e151628aed2a6abf7158809cf4f3c")),
            plain);
  EXPECT_EQ(Decrypt(vector + FromHex("f58c4c04d6e5f1ba779eabfb5f7bfbd6485a5c81519cf378fa36d42b8547edc0"),
                    FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4")),
            plain);
}

TEST(Crypt, DamagedCiphertextIsAnErrorOrOtherData) {
  std::mt19937 random(1);
  std::string plain = "the quick brown fox jumps over the lazy dog";
  std::string good = Encrypt(plain, KEY);
  for (std::size_t length = 0; length < good.size(); ++length) {
    if (length >= 32 && length % 16 == 0) continue;  // whole blocks: refused only when the padding looks wrong
    EXPECT_THROW(Decrypt(good.substr(0, length), KEY), CryptError) << length;
  }
  int refused = 0;
  for (int i = 0; i < 3000; ++i) {
    std::string damaged = good;
    // Flips exactly one bit, so the input really differs each time.
    damaged[random() % damaged.size()] ^= static_cast<char>(1 << random() % 8);
    try {
      EXPECT_NE(Decrypt(damaged, KEY), plain);
    } catch (const CryptError&) {
      ++refused;
    }
  }
  // The 43 letters make 64 bytes with the vector. A quarter of the flips, about 750, hit the last
  // block and usually spoil the padding, so 300 leaves ample room.
  EXPECT_GT(refused, 300);
}

TEST(Crypt, ComputesPublishedDigests) {
  EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
  // The second argument is the checksum so far, so a text can be taken in pieces.
  EXPECT_EQ(Crc32("6789", Crc32("12345")), 0xCBF43926u);
  EXPECT_EQ(Crc32(""), 0u);
  EXPECT_EQ(ToHex(Rc4("Plaintext", "Key")), "bbf316e8d940af0ad3");
  EXPECT_EQ(ToHex(Rc4("Attack at dawn", "Secret")), "4543cb48deea40ac797757fb1333");
  EXPECT_THROW(Rc4("x", ""), std::invalid_argument);
}

TEST(Crypt, WritesBytesAsText) {
  // The length is given because the text begins with a zero byte, at which a plain literal would
  // end.
  std::string bytes("\x00\x1f\xab\xff", 4);
  EXPECT_EQ(ToHex(bytes), "001fabff");
  EXPECT_EQ(FromHex("001FabfF7"), bytes);  // the odd digit at the end is ignored
  EXPECT_THROW(FromHex("0g"), FormatError);
  EXPECT_THROW(FromHex("+1"), FormatError);

  for (auto [plain, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}}) {
    EXPECT_EQ(ToBase64(plain), text);
    EXPECT_EQ(FromBase64(text), plain);
  }
  // These bytes need the two signs in which the alphabets differ; the form for addresses also
  // drops the padding.
  EXPECT_EQ(ToBase64("\xfb\xff"), "+/8=");
  EXPECT_EQ(ToBase64Url("\xfb\xff"), "-_8");
  // Padding that is missing, misplaced or followed by more, a space, and a sign of the other
  // alphabet.
  for (const char* text : {"Zg=", "Zg", "Z===", "====", "Zg==Zg==", "Zm 9", "Zm9_"})
    EXPECT_THROW(FromBase64(text), FormatError) << text;
}

TEST(Crypt, DrawsGuids) {
  std::set<std::string> seen;
  for (int i = 0; i < 1000; ++i) {
    std::string guid = RandomGuid();
    ASSERT_EQ(guid.size(), 36u);
    EXPECT_EQ(guid.find_first_not_of("0123456789abcdef-"), std::string::npos);
    EXPECT_EQ(guid[8] == '-' && guid[13] == '-' && guid[18] == '-' && guid[23] == '-', true) << guid;
    // `insert` gives false for a value already seen, so a repeated guid fails here.
    EXPECT_TRUE(seen.insert(guid).second);
  }
}

}  // namespace
}  // namespace engine
