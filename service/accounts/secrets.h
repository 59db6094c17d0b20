#pragma once
// Secrets: what only its owner may know, and what is kept of it. Tokens are so long that a plain digest gives nothing away; passwords
// and typed codes are guessed easily, so each guess is made to cost time and memory.

#include <string>
#include <string_view>

namespace service::accounts {

std::string NewToken();                      // 256 random bits, as letters and digits
std::string NewCode();                       // six digits, for typing
std::string Digest(std::string_view token);  // also of device ids

// scrypt, with a salt for each.
class SlowHash {
 public:
  static inline int cost = 14;  // 2^cost blocks; what has been kept remembers its own
  static std::string Of(std::string_view secret);
  // It takes as long when nothing is kept.
  static bool Matches(std::string_view secret, const std::string& kept);
};

}  // namespace service::accounts
