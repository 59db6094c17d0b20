/*
 * Derives a key from password and salt once, at construction, and then turns text into Base64
 * cipher text and back with that key and one fixed 16-byte start block.
 */
#include "kit/core/aes.h"

#include "kit/core/kit_settings.h"

namespace Quillon::Cryptography {

constexpr int kRounds = 1000;
constexpr std::size_t kKeyBytes = 32, kBlockBytes = 16;

static engine::Bytes BytesOf(const std::string& text) { return {text.begin(), text.end()}; }

AES::AES() : AES(KitSettings::Get().aes_password, KitSettings::Get().aes_salt, KitSettings::Get().aes_initial_vector) {}

AES::AES(const std::string& password, const std::string& salt, const std::string& initialVector)
    : key_(engine::Pbkdf2(password, BytesOf(salt), kRounds, kKeyBytes)), initialVector_(BytesOf(initialVector)) {
  // Cuts a longer text and fills a shorter one with zero bytes: 5 characters are followed by 11
  // zeros.
  initialVector_.resize(kBlockBytes);
}

std::string AES::Encrypt(const std::string& plainText) const {
  return engine::ToBase64(engine::AesEncrypt(plainText, key_, initialVector_));
}

std::optional<std::string> AES::Decrypt(std::string cipherText) const {
  std::ranges::replace(cipherText, ' ', '+');  // what a trip through an address does to it
  const auto bytes = engine::FromBase64(cipherText);
  // Text that is not Base64 gives none here without reaching the decryption.
  auto text = bytes ? engine::AesDecrypt(*bytes, key_, initialVector_) : std::nullopt;
  while (text && text->ends_with('\0')) text->pop_back();
  return text;
}

}  // namespace Quillon::Cryptography
