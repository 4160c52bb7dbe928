#pragma once
#include <iosfwd>
#include <tuple>

#include "client/core/object.h"
#include "client/core/text/text_format.h"

namespace client {

// Digests, ciphers and encodings of bytes and texts. Nothing here keeps state, so every operation
// may run on any thread.
class Crypt {
 public:
  // Prime and generator of the key exchange with the game server.
  static constexpr uint64_t P = 0xFFFFFFFFFFFFFFC5;  // the prime is 2^64 - 59
  static constexpr uint64_t G = 5;

  static Bytes ToBytes(const std::string& text);
  static std::string ToString(const Bytes& bytes);

  // Encodes as Base64. No text gives no text, and a line in the log.
  static std::optional<std::string> Base64Encode(const std::optional<std::string>& text);
  static std::string Base64Encode(const Bytes& bytes);
  static std::string Base64Encode(uint64_t value);
  static Bytes Base64Decode(const std::string& text);
  // Answers false and the text itself when the text isn't Base64.
  static std::tuple<bool, std::string> Base64DecodeToString(const std::string& text);

  static std::string ToHex(const Bytes& bytes);
  static Bytes FromHex(const std::string& text);
  static std::string UrlEncode(const std::string& text);

  // Digests of bytes and texts. MD5 comes as lower-case hexadecimal text.
  static std::string BytesMD5(const Bytes& bytes);
  static std::string StringMD5(const std::string& text);
  // Reads from where the stream stands to its end.
  static std::string StreamMD5(std::istream& stream);
  static Bytes SHA1(const std::string& text);
  static Bytes HMAC_SHA1(const std::string& key, const std::string& data);
  static Bytes HashKey(const Bytes& bytes);
  static Bytes HashKey(const std::string& text);

  // Block ciphers without chaining, padded after PKCS#7. They throw for a key of a wrong length and
  // for data that such a key can't have made.
  static Bytes AESEncrypt(const Bytes& data, const Bytes& key);
  static Bytes AESDecrypt(const Bytes& data, const Bytes& key);
  static Bytes DesEncode(const Bytes& key, const Bytes& data);
  static Bytes DesDecode(const Bytes& key, const Bytes& data);
  static std::string DesEncodeBase64(const Bytes& key, const Bytes& data);
  static Bytes DesDecodeBase64(const Bytes& key, const std::string& text);

  // The key exchange with the game server: both sides send DHExchange of their random secret, make
  // the same DHSecret, and prove it with HMAC64.
  static Bytes RandomKey();  // a random key of 8 bytes
  static uint64_t Random();
  static uint64_t DHExchange(uint64_t secret);
  static uint64_t DHSecret(uint64_t theirs, uint64_t secret);
  static Bytes HMAC64(uint64_t x, uint64_t y);
  static std::string HMAC64BASE64(uint64_t x, uint64_t y);

  template <class T>
  static std::string ConcatString(const std::vector<T>& items, const std::string& separator) {
    std::string joined;
    for (size_t i = 0; i < items.size(); ++i) joined += (i ? separator : "") + ToText(items[i]);
    return joined;
  }
  BOOST_DESCRIBE_CLASS(Crypt, (), (P, G), (), ())
};

}  // namespace client
