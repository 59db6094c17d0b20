#pragma once
// Ciphers, digests, key derivation, Base64 and archives.

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<std::uint8_t>;

Bytes AesEncrypt(std::string_view plain, const Bytes& key, const Bytes& iv);  // AES-256-CBC
std::optional<std::string> AesDecrypt(const Bytes& cipher, const Bytes& key, const Bytes& iv);
Bytes Pbkdf2(std::string_view password, const Bytes& salt, int rounds, std::size_t length);  // with SHA-1
Bytes Sha512(std::string_view data);
std::string ToBase64(const Bytes& data);
std::optional<Bytes> FromBase64(std::string_view text);
std::string ToHex(const Bytes& data);

// A failure is logged, unless the caller takes the problem to report it himself.
struct Zip {
  static bool Pack(const std::filesystem::path& folder, const std::filesystem::path& archive, std::string* problem = nullptr);
  // Refuses entries that leave the folder, links, files that exist already, and more than `maxBytes` in all.
  static bool Unpack(const std::filesystem::path& archive, const std::filesystem::path& folder, std::uint64_t maxBytes = 256u << 20,
                     std::string* problem = nullptr);
  static bool UnpackBytes(std::string_view archive, const std::filesystem::path& folder, std::uint64_t maxBytes = 256u << 20,
                          std::string* problem = nullptr);
};

}  // namespace engine
