#include "service/accounts/letters.h"

#include <ctime>

#include "engine/base/files.h"
#include "service/accounts/secrets.h"

namespace service::accounts {

void LetterFolder::Send(const Letter& letter) {
  char time[32];
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  std::strftime(time, sizeof time, "%Y-%m-%d-%H%M%S-", gmtime_r(&now, &parts));
  const std::string text = "To: " + letter.to + "\nSubject: " + letter.subject + "\n\n" + letter.text;
  if (!engine::Files::Write(folder_ / (time + NewCode() + NewCode() + ".txt"), text)) throw std::runtime_error("a letter can't be written");
}

// Their names begin with their time.
std::set<std::filesystem::path> LetterFolder::To(const std::string& address) const {
  std::set<std::filesystem::path> letters;
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator(folder_, none))
    if (engine::Files::Read(entry.path()).value_or("").starts_with("To: " + address + "\n")) letters.insert(entry.path());
  return letters;
}
void LetterFolder::Forget(const std::string& address) {
  std::error_code none;
  for (const auto& letter : To(address)) std::filesystem::remove(letter, none);
}
std::filesystem::path LetterFolder::NewestTo(const std::string& address) const {
  const auto letters = To(address);
  return letters.empty() ? std::filesystem::path() : *letters.rbegin();
}

}  // namespace service::accounts
