#pragma once
// Addresses as others write them.

#include <string>
#include <string_view>

namespace engine {

std::string PercentDecode(std::string_view text);  // what is no code stays as it is
bool IsWebAddress(const std::string& url);         // absolute, http or https: what may be opened for others
bool MayCarrySecrets(const std::string& url);      // https, or it leads to this machine

}  // namespace engine
