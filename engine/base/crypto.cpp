/*
 * Wraps OpenSSL's AES, key derivation, digest and Base64 calls in functions that own their
 * buffers. Each output is first made large enough for the worst case, then cut to the length that
 * was really written. Failure shows as an empty result from AesEncrypt and Pbkdf2, and as nullopt
 * from AesDecrypt and FromBase64.
 */
#include "engine/base/crypto.h"

#include <openssl/evp.h>

#include <memory>

namespace engine {
namespace {

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
Cipher NewCipher() { return {EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free}; }
// OpenSSL is given bare pointers and takes 32 key bytes and 16 iv bytes from them, so a shorter
// vector would be read past its end.
bool Fits(const Bytes& key, const Bytes& iv) { return key.size() == 32 && iv.size() == 16; }
const std::uint8_t* Raw(std::string_view text) { return reinterpret_cast<const std::uint8_t*>(text.data()); }

}  // namespace

Bytes AesEncrypt(std::string_view plain, const Bytes& key, const Bytes& iv) {
  if (!Fits(key, iv)) return {};
  const Cipher cipher = NewCipher();
  // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32. Even empty text gives 16, so
  // an empty result can only mean failure.
  Bytes out(plain.size() + 16);
  int length = 0, rest = 0;
  const bool fine = EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key.data(), iv.data()) &&
                    EVP_EncryptUpdate(cipher.get(), out.data(), &length, Raw(plain), static_cast<int>(plain.size())) &&
                    EVP_EncryptFinal_ex(cipher.get(), out.data() + length, &rest);
  out.resize(fine ? static_cast<std::size_t>(length + rest) : 0);
  return out;
}

std::optional<std::string> AesDecrypt(const Bytes& encrypted, const Bytes& key, const Bytes& iv) {
  if (!Fits(key, iv)) return std::nullopt;
  const Cipher cipher = NewCipher();
  std::string out(encrypted.size() + 16, '\0');
  auto* to = reinterpret_cast<std::uint8_t*>(out.data());
  int length = 0, rest = 0;
  // The last call fails if the input is no multiple of 16 bytes or its padding does not fit; what
  // was decrypted until then is dropped.
  if (!EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key.data(), iv.data()) ||
      !EVP_DecryptUpdate(cipher.get(), to, &length, encrypted.data(), static_cast<int>(encrypted.size())) ||
      !EVP_DecryptFinal_ex(cipher.get(), to + length, &rest))
    return std::nullopt;
  out.resize(static_cast<std::size_t>(length + rest));
  return out;
}

Bytes Pbkdf2(std::string_view password, const Bytes& salt, int rounds, std::size_t length) {
  Bytes out(length);
  if (!PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()), salt.data(), static_cast<int>(salt.size()), rounds,
                              static_cast<int>(length), out.data()))
    out.clear();
  return out;
}

Bytes Sha512(std::string_view data) {
  Bytes out(64);
  EVP_Digest(data.data(), data.size(), out.data(), nullptr, EVP_sha512(), nullptr);
  return out;
}

std::string ToBase64(const Bytes& data) {
  // Three bytes become four characters, rounded up, and EVP_EncodeBlock also writes a closing
  // zero: one byte needs 5 places, and the resize leaves 4.
  std::string out((data.size() + 2) / 3 * 4 + 1, '\0');
  out.resize(
      static_cast<std::size_t>(EVP_EncodeBlock(reinterpret_cast<std::uint8_t*>(out.data()), data.data(), static_cast<int>(data.size()))));
  return out;
}

std::optional<Bytes> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  // Counts from the first '=' to the end. EVP_DecodeBlock gives padding back as zero bytes, which
  // the last resize cuts off: "TQ==" decodes to 3 bytes, of which 1 stays.
  const std::size_t padding = text.size() - std::min(text.find('='), text.size());
  if (padding > 2) return std::nullopt;
  Bytes out(text.size() / 4 * 3);
  if (EVP_DecodeBlock(out.data(), Raw(text), static_cast<int>(text.size())) < 0) return std::nullopt;
  out.resize(out.size() - padding);
  return out;
}

std::string ToHex(const Bytes& data) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string out;
  for (const auto byte : data) out += {kDigits[byte >> 4], kDigits[byte & 15]};
  return out;
}

}  // namespace engine
