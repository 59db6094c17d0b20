/*
 * Makes random tokens and codes, and turns secrets into what is kept of them: a quick digest, or a
 * slow scrypt hash. SlowHash::Of writes cost, salt and key with spaces between, and Matches reads
 * them back in that order, so both must change together.
 */
#include "service/accounts/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <sstream>
#include <stdexcept>

#include "engine/base/crypto.h"

namespace service::accounts {

using engine::Bytes;

static Bytes Random(std::size_t count) {
  Bytes bytes(count);
  if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) throw std::runtime_error("no random numbers");
  return bytes;
}

std::string NewToken() { return engine::ToHex(Random(32)); }

std::string NewCode() {
  // This gives 4,294,000,000; a draw from there up is thrown away and made again.
  constexpr std::uint32_t kCodes = 1'000'000, kEven = ~0u / kCodes * kCodes;  // above it some codes would come more often
  std::uint32_t number = kEven;
  while (number >= kEven) {
    number = 0;
    for (const std::uint8_t byte : Random(4)) number = number << 8 | byte;
  }
  // The added million keeps leading zeros: 42 becomes 1000042, and without its first digit
  // "000042".
  return std::to_string(kCodes + number % kCodes).substr(1);
}

std::string Digest(std::string_view token) { return engine::ToHex(engine::Sha512(token)).substr(0, 64); }

static std::string Scrypt(std::string_view secret, const std::string& salt, int cost) {
  // scrypt needs about 128 * 8 * 2^cost bytes, 16 MiB at cost 14. Cost 16 would go just over this
  // limit and throw.
  constexpr std::uint64_t kBlock = 8, kRounds = 5, kMostMemory = 64 << 20;
  Bytes key(32);
  const auto* grains = reinterpret_cast<const unsigned char*>(salt.data());
  if (EVP_PBE_scrypt(secret.data(), secret.size(), grains, salt.size(), 1ull << cost, kBlock, kRounds, kMostMemory, key.data(),
                     key.size()) != 1)
    throw std::runtime_error("a secret can't be hashed");
  return engine::ToHex(key);
}

std::string SlowHash::Of(std::string_view secret) {
  const std::string salt = engine::ToHex(Random(16));
  return std::to_string(cost) + " " + salt + " " + Scrypt(secret, salt, cost);
}

bool SlowHash::Matches(std::string_view secret, const std::string& kept) {
  std::istringstream parts(kept);
  int itsCost = cost;
  // With nothing kept the key stays empty, so the lengths below differ and the answer is false,
  // but only after the hashing.
  std::string salt = "nobody's", key;
  if (!kept.empty()) parts >> itsCost >> salt >> key;
  const std::string tried = Scrypt(secret, salt, itsCost);
  return tried.size() == key.size() && CRYPTO_memcmp(tried.data(), key.data(), key.size()) == 0;
}

}  // namespace service::accounts
