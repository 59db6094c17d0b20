#include "service/accounts/letters.h"

#include <ctime>

#include "engine/base/files.h"
#include "service/accounts/secrets.h"

namespace service::accounts {

constexpr const char* kToNobody = "-nobody.txt";

// What the name of a letter begins with that is sent at this time.
static std::string Stamp(std::time_t when) {
  char time[32];
  std::tm parts{};
  std::strftime(time, sizeof time, "%Y-%m-%d-%H%M%S-", gmtime_r(&when, &parts));
  return time;
}

void LetterFolder::Send(const Letter& letter) {
  const std::time_t now = std::time(nullptr);
  ForgetOld(Stamp(now - 2 * 86400));
  const std::string text = "To: " + letter.to + "\nSubject: " + letter.subject + "\n\n" + letter.text;
  const std::string name = Stamp(now) + NewCode() + NewCode() + (letter.isToNobody ? kToNobody : ".txt");
  if (!engine::Files::Write(folder_ / name, text)) throw std::runtime_error("a letter can't be written");
}

std::set<std::filesystem::path> LetterFolder::To(const std::string& address) const {
  std::set<std::filesystem::path> letters;
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator(folder_, none))
    if (engine::Files::Read(entry.path()).value_or("").starts_with("To: " + address + "\n")) letters.insert(entry.path());
  return letters;
}
// Those from before that time, whose links and codes have ended; and as anybody may ask for letters, only so many stay. Where there is no
// account nobody waits for one, so these go first, then the oldest.
void LetterFolder::ForgetOld(const std::string& stamp) {
  std::set<std::pair<bool, std::string>> names;
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator(folder_, none))
    if (const std::string name = entry.path().filename(); name.starts_with("20"))
      names.emplace(name >= stamp && !name.ends_with(kToNobody), name);
  for (; !names.empty() && (names.size() >= most_ || names.begin()->second < stamp); names.erase(names.begin()))
    std::filesystem::remove(folder_ / names.begin()->second, none);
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
