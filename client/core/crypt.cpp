/*
 * Turns bytes and texts into digests, ciphertext and encodings, with mbedTLS doing the
 * cryptography. The helpers up front work on byte vectors and report bad input with
 * `std::invalid_argument`, which the callers of `Crypt` get to see. Encrypting pads a copy of the
 * data and runs the cipher over it in place; decrypting runs the cipher first and strips the
 * padding after. The key exchange at the end rests on powers modulo `P` and on a single bare round
 * of MD5.
 */
#include "client/core/crypt.h"

#define MBEDTLS_ALLOW_PRIVATE_ACCESS  // to the state of MD5
#include <mbedtls/aes.h>
#include <mbedtls/base64.h>
#include <mbedtls/des.h>
#include <mbedtls/md.h>
#include <mbedtls/md5.h>

#include <istream>
#include <random>

#include "engine/base/log.h"

namespace client {
namespace {

// Lowest byte first, on any machine: the 32-bit number 0x67452301 becomes 01 23 45 67. The type of
// the number decides how many bytes are added.
template <class Number>
void AppendLittleEndian(Bytes& bytes, Number number) {
  for (size_t i = 0; i < sizeof number; ++i) bytes.push_back(static_cast<uint8_t>(number >> 8 * i));
}

void Check(int result, const char* what) {
  if (result != 0) throw std::invalid_argument(what);
}

// Each added byte holds the number of bytes added: 13 bytes in blocks of 16 get three bytes of
// value 3. Data that already fills its blocks gets a whole block more, since `Unpad` must find a
// count at the end.
Bytes Pad(Bytes data, size_t block) {
  size_t missing = block - data.size() % block;
  data.insert(data.end(), missing, static_cast<uint8_t>(missing));
  return data;
}

// Needs data of whole blocks, as `EachBlock` has checked before: then a count of at most `block`
// can't reach back past the start. Empty data gives a count of 0 and fails like any other bad
// padding.
Bytes Unpad(Bytes data, size_t block) {
  size_t added = data.empty() ? 0 : data.back();
  bool valid = added >= 1 && added <= block &&
               std::all_of(data.end() - added, data.end(), [&](uint8_t b) { return b == added; });
  if (!valid) throw std::invalid_argument("The padding is not valid: wrong key or damaged data");
  data.resize(data.size() - added);
  return data;
}

// The length is checked before the first call, because the cipher reads and writes a full block
// from the pointer it gets. Empty data passes without a call.
template <class Cipher>
void EachBlock(Bytes& data, size_t block, Cipher cipher) {
  if (data.size() % block != 0) {
    throw std::invalid_argument("The data is not a whole number of blocks");
  }
  for (size_t at = 0; at < data.size(); at += block) cipher(&data[at]);
}

void RunAes(int mode, Bytes& data, const Bytes& key) {
  mbedtls_aes_context aes;
  mbedtls_aes_init(&aes);
  // Frees the context on each way out, also when `Check` or `EachBlock` throws.
  std::unique_ptr<mbedtls_aes_context, decltype(&mbedtls_aes_free)> end(&aes, mbedtls_aes_free);
  auto setKey = mode == MBEDTLS_AES_ENCRYPT ? mbedtls_aes_setkey_enc : mbedtls_aes_setkey_dec;
  // The library counts the key in bits, so 16 bytes become 128. It refuses other lengths itself,
  // and `Check` makes an exception of that.
  Check(setKey(&aes, key.data(), static_cast<unsigned>(key.size() * 8)),
        "An AES key has 16, 24 or 32 bytes");
  EachBlock(data, 16, [&](uint8_t* at) { mbedtls_aes_crypt_ecb(&aes, mode, at, at); });
}

void RunDes(int mode, Bytes& data, const Bytes& key) {
  // The library's DES key functions take no length and read 8 bytes, so a shorter key has to be
  // stopped here.
  if (key.size() != MBEDTLS_DES_KEY_SIZE) throw std::invalid_argument("A DES key has 8 bytes");
  mbedtls_des_context des;
  mbedtls_des_init(&des);
  std::unique_ptr<mbedtls_des_context, decltype(&mbedtls_des_free)> end(&des, mbedtls_des_free);
  auto setKey = mode == MBEDTLS_DES_ENCRYPT ? mbedtls_des_setkey_enc : mbedtls_des_setkey_dec;
  setKey(&des, key.data());
  // The call takes no mode: the direction lies in the key schedule that `setKey` has made.
  EachBlock(data, 8, [&](uint8_t* at) { mbedtls_des_crypt_ecb(&des, at, at); });
}

std::string Hex(const uint8_t* bytes, size_t count) {
  std::string text;
  text.reserve(count * 2);
  for (size_t i = 0; i < count; ++i) {
    text += "0123456789abcdef"[bytes[i] >> 4];
    text += "0123456789abcdef"[bytes[i] & 15];
  }
  return text;
}

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  throw std::invalid_argument("Not a hexadecimal text");
}

const mbedtls_md_info_t* Md5Info() { return mbedtls_md_info_from_type(MBEDTLS_MD_MD5); }
const mbedtls_md_info_t* Sha1Info() { return mbedtls_md_info_from_type(MBEDTLS_MD_SHA1); }

std::string Md5(const void* data, size_t size) {
  uint8_t digest[16];
  mbedtls_md(Md5Info(), static_cast<const uint8_t*>(data), size, digest);
  return Hex(digest, sizeof digest);
}

// The 64 steps of MD5 over one block, without the start state that MD5 adds at the end.
std::array<uint32_t, 4> BareMd5Steps(const Bytes& block) {
  // These are the standard start values of MD5. They are kept here because they are needed again
  // after the steps.
  std::array<uint32_t, 4> state = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  mbedtls_md5_context md5;
  mbedtls_md5_init(&md5);
  std::ranges::copy(state, md5.state);
  // Reads exactly 64 bytes, so the block must have that size.
  mbedtls_internal_md5_process(&md5, block.data());
  // The library has already added the start state. Subtracting it takes it out again, and unsigned
  // wrapping makes this exact modulo 2^32.
  for (int i = 0; i < 4; ++i) state[i] = md5.state[i] - state[i];
  mbedtls_md5_free(&md5);
  return state;
}

// The product of two 64-bit numbers can need 128 bits, so one factor is widened before
// multiplying. The remainder is below `P` and fits into 64 bits again.
uint64_t MultiplyModPrime(uint64_t a, uint64_t b) {
  return static_cast<uint64_t>(static_cast<unsigned __int128>(a) * b % Crypt::P);
}

// Squares the base for each bit of the exponent and multiplies it in where the bit is set. For
// exponent 5, binary 101, the result takes in base^1, skips base^2 and takes in base^4. Exponent 0
// gives 1.
uint64_t PowerModPrime(uint64_t base, uint64_t exponent) {
  uint64_t result = 1;
  for (; exponent != 0; exponent >>= 1) {
    if (exponent & 1) result = MultiplyModPrime(result, base);
    base = MultiplyModPrime(base, base);
  }
  return result;
}

}  // namespace

Bytes Crypt::ToBytes(const std::string& text) {
  LUA_STATIC(Crypt, ToBytes, text);
  return engine::toBytes(text);
}

std::string Crypt::ToString(const Bytes& bytes) {
  LUA_STATIC(Crypt, ToString, bytes);
  return engine::toText(bytes);
}

std::optional<std::string> Crypt::Base64Encode(const std::optional<std::string>& text) {
  LUA_STATIC(Crypt, Base64Encode, text);
  if (text) return Base64Encode(ToBytes(*text));
  engine::Log::error("Base64Encode fail ");
  return text;
}

std::string Crypt::Base64Encode(const Bytes& bytes) {
  LUA_STATIC_N(2, Crypt, Base64Encode, bytes);
  // The library ends the Base64 text with a zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  size_t size = 0;
  auto* out = reinterpret_cast<uint8_t*>(text.data());
  mbedtls_base64_encode(out, text.size(), &size, bytes.data(), bytes.size());
  // Cuts off the closing zero: 5 bytes get room for 9 characters, of which 8 remain.
  text.resize(size);
  return text;
}

// Not for the rules, whose numbers are encoded as their digits.
std::string Crypt::Base64Encode(uint64_t value) {
  Bytes bytes;
  AppendLittleEndian(bytes, value);
  return Base64Encode(bytes);
}

Bytes Crypt::Base64Decode(const std::string& text) {
  LUA_STATIC(Crypt, Base64Decode, text);
  Bytes digits = ToBytes(text);
  // Blanks and line breaks go first, so that the check for groups of four counts digits alone.
  std::erase_if(digits, [](uint8_t c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
  // Room for the longest result: 8 digits give at most 6 bytes. Closing `=` signs make it fewer,
  // and `resize` cuts the rest.
  Bytes bytes(digits.size() / 4 * 3);
  size_t size = 0;
  bool whole = digits.size() % 4 == 0;  // the library would drop an incomplete group of four digits
  if (!whole ||
      mbedtls_base64_decode(bytes.data(), bytes.size(), &size, digits.data(), digits.size()) != 0) {
    throw std::invalid_argument("Not a Base64 text");
  }
  bytes.resize(size);
  return bytes;
}

std::tuple<bool, std::string> Crypt::Base64DecodeToString(const std::string& text) {
  LUA_STATIC(Crypt, Base64DecodeToString, text);
  try {
    return {true, ToString(Base64Decode(text))};
  } catch (const std::invalid_argument&) {
    return {false, text};
  }
}

std::string Crypt::ToHex(const Bytes& bytes) {
  LUA_STATIC(Crypt, ToHex, bytes);
  return Hex(bytes.data(), bytes.size());
}

Bytes Crypt::FromHex(const std::string& text) {
  LUA_STATIC(Crypt, FromHex, text);
  // The loop reads two digits at a time, so an odd length would make it read past the last one.
  if (text.size() % 2 != 0) throw std::invalid_argument("A hexadecimal text has an even length");
  Bytes bytes;
  bytes.reserve(text.size() / 2);
  for (size_t i = 0; i < text.size(); i += 2) {
    bytes.push_back(static_cast<uint8_t>(HexDigit(text[i]) << 4 | HexDigit(text[i + 1])));
  }
  return bytes;
}

std::string Crypt::UrlEncode(const std::string& text) {
  LUA_STATIC(Crypt, UrlEncode, text);
  std::string encoded;
  // The bytes are taken as unsigned, or those above 127 would give negative indexes below.
  // Characters outside ASCII are encoded byte by byte, and a space becomes %20, not a plus.
  for (uint8_t c : text) {
    bool letter = (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    bool plain = letter || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' || c == '~';
    if (plain) {
      encoded += static_cast<char>(c);
    } else {
      encoded += '%';
      encoded += "0123456789ABCDEF"[c >> 4];
      encoded += "0123456789ABCDEF"[c & 15];
    }
  }
  return encoded;
}

std::string Crypt::BytesMD5(const Bytes& bytes) {
  LUA_STATIC(Crypt, BytesMD5, bytes);
  return Md5(bytes.data(), bytes.size());
}

std::string Crypt::StringMD5(const std::string& text) {
  LUA_STATIC(Crypt, StringMD5, text);
  return Md5(text.data(), text.size());
}

std::string Crypt::StreamMD5(std::istream& stream) {
  LUA_STATIC(Crypt, StreamMD5, stream);
  mbedtls_md_context_t md5;
  mbedtls_md_init(&md5);
  mbedtls_md_setup(&md5, Md5Info(), 0);
  mbedtls_md_starts(&md5);
  std::vector<char> part(1 << 16);
  // The last read usually fails for lack of bytes but still brings some, so the count decides and
  // not the state of the stream.
  while (stream.read(part.data(), part.size()), stream.gcount() > 0) {
    mbedtls_md_update(&md5, reinterpret_cast<uint8_t*>(part.data()), stream.gcount());
  }
  uint8_t digest[16];
  mbedtls_md_finish(&md5, digest);
  mbedtls_md_free(&md5);
  // Comes after the context is freed, so that the exception leaves nothing behind. Reaching the
  // end sets other flags than `bad`.
  if (stream.bad()) throw std::runtime_error("The stream can't be read to its end");
  return Hex(digest, sizeof digest);
}

Bytes Crypt::SHA1(const std::string& text) {
  LUA_STATIC(Crypt, SHA1, text);
  Bytes digest(20);
  mbedtls_md(Sha1Info(), reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
  return digest;
}

Bytes Crypt::HMAC_SHA1(const std::string& key, const std::string& data) {
  LUA_STATIC(Crypt, HMAC_SHA1, key, data);
  Bytes digest(20);
  mbedtls_md_hmac(Sha1Info(), reinterpret_cast<const uint8_t*>(key.data()), key.size(),
                  reinterpret_cast<const uint8_t*>(data.data()), data.size(), digest.data());
  return digest;
}

// Two 32-bit hashes run side by side over the bytes and wrap at 2^32. From 5381, a byte of value 1
// makes the first 5381 * 33 + 1 = 177574. The key is always 8 bytes, the first hash before the
// second; empty input gives the two start values.
Bytes Crypt::HashKey(const Bytes& bytes) {
  LUA_STATIC(Crypt, HashKey, bytes);
  uint32_t first = 5381;
  uint32_t second = 1315423911;
  for (uint8_t byte : bytes) {
    first = first * 33 + byte;
    second ^= (second << 5) + byte + (second >> 2);
  }
  Bytes key;
  AppendLittleEndian(key, first);
  AppendLittleEndian(key, second);
  return key;
}

Bytes Crypt::HashKey(const std::string& text) {
  LUA_STATIC_N(2, Crypt, HashKey, text);
  return HashKey(ToBytes(text));
}

Bytes Crypt::AESEncrypt(const Bytes& data, const Bytes& key) {
  LUA_STATIC(Crypt, AESEncrypt, data, key);
  Bytes result = Pad(data, 16);
  RunAes(MBEDTLS_AES_ENCRYPT, result, key);
  return result;
}

Bytes Crypt::AESDecrypt(const Bytes& data, const Bytes& key) {
  LUA_STATIC(Crypt, AESDecrypt, data, key);
  Bytes result = data;
  RunAes(MBEDTLS_AES_DECRYPT, result, key);
  return Unpad(std::move(result), 16);
}

// Takes the key before the data, the other way round than the AES methods. Both have the same
// type, so the compiler won't notice a swap.
Bytes Crypt::DesEncode(const Bytes& key, const Bytes& data) {
  LUA_STATIC(Crypt, DesEncode, key, data);
  Bytes result = Pad(data, 8);
  RunDes(MBEDTLS_DES_ENCRYPT, result, key);
  return result;
}

Bytes Crypt::DesDecode(const Bytes& key, const Bytes& data) {
  LUA_STATIC(Crypt, DesDecode, key, data);
  Bytes result = data;
  RunDes(MBEDTLS_DES_DECRYPT, result, key);
  return Unpad(std::move(result), 8);
}

std::string Crypt::DesEncodeBase64(const Bytes& key, const Bytes& data) {
  LUA_STATIC(Crypt, DesEncodeBase64, key, data);
  return Base64Encode(DesEncode(key, data));
}

Bytes Crypt::DesDecodeBase64(const Bytes& key, const std::string& text) {
  LUA_STATIC(Crypt, DesDecodeBase64, key, text);
  return DesDecode(key, Base64Decode(text));
}

Bytes Crypt::RandomKey() {
  LUA_STATIC(Crypt, RandomKey);
  Bytes key;
  AppendLittleEndian(key, Random());
  uint8_t sum = 0;
  for (uint8_t byte : key) sum ^= byte;
  // Flipping one bit makes the sum 1, so the bytes of a key never cancel out to 0, and a key of
  // zeros can't come out.
  if (sum == 0) key[0] ^= 1;
  return key;
}

uint64_t Crypt::Random() {
  LUA_STATIC(Crypt, Random);
  std::random_device system;  // straight from the system, since the numbers become secrets
  // Without arguments the distribution covers the whole range of 64 bits.
  return std::uniform_int_distribution<uint64_t>()(system);
}

uint64_t Crypt::DHExchange(uint64_t secret) {
  LUA_STATIC(Crypt, DHExchange, secret);
  return PowerModPrime(G, secret);
}

// The other side has sent `G` to the power of its own secret. Raising that to ours gives `G` to
// the product of both, which is the same whichever side computes it.
uint64_t Crypt::DHSecret(uint64_t theirs, uint64_t secret) {
  LUA_STATIC(Crypt, DHSecret, theirs, secret);
  return PowerModPrime(theirs, secret);
}

Bytes Crypt::HMAC64(uint64_t x, uint64_t y) {
  LUA_STATIC(Crypt, HMAC64, x, y);
  Bytes block;
  // Each round adds 16 bytes, so four rounds fill the 64 bytes that `BareMd5Steps` needs. The high
  // half of a value comes before the low one, though each half has its lowest byte first.
  for (int i = 0; i < 4; ++i) {
    for (uint64_t value : {x, y}) {
      AppendLittleEndian(block, static_cast<uint32_t>(value >> 32));
      AppendLittleEndian(block, static_cast<uint32_t>(value));
    }
  }
  auto [a, b, c, d] = BareMd5Steps(block);
  Bytes digest;
  // Folds the four state words into 8 bytes, `c ^ d` in front. The other side has to keep the same
  // order to get the same proof.
  AppendLittleEndian(digest, c ^ d);
  AppendLittleEndian(digest, a ^ b);
  return digest;
}

std::string Crypt::HMAC64BASE64(uint64_t x, uint64_t y) {
  LUA_STATIC(Crypt, HMAC64BASE64, x, y);
  return Base64Encode(HMAC64(x, y));
}

}  // namespace client
