#pragma once
// AES: encrypts the short texts that the kit keeps in the phone's own storage, with AES-256 under a key made from the built-in
// password and salt (kit_settings.h). The cipher text is carried as Base64. An instance may be used from several threads.

#include <optional>
#include <string>

#include "engine/base/crypto.h"

namespace Quillon::Cryptography {

class AES {
 public:
  AES();
  AES(const std::string& password, const std::string& salt, const std::string& initialVector);
  std::string Encrypt(const std::string& plainText) const;
  // None for a text that was not made with the same three texts.
  std::optional<std::string> Decrypt(std::string cipherText) const;

 private:
  engine::Bytes key_, initialVector_;
};

}  // namespace Quillon::Cryptography
