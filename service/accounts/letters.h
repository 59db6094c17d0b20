#pragma once
// Letters: how the service writes to people. Ours lays them into a folder as text files, which is all that a game on one's own device needs;
// a real sender takes its place by the same interface.

#include <filesystem>
#include <set>
#include <string>

namespace service::accounts {

struct Letter {
  std::string to, subject, text;
  bool isToNobody = false;  // there is no account with the address
};

class Letters {
 public:
  virtual ~Letters() = default;
  // Takes the letter over, without waiting until it has arrived. Throws when it can't.
  virtual void Send(const Letter& letter) = 0;
  // Takes back what still lies with us.
  virtual void Forget(const std::string& address) {}
};

class LetterFolder : public Letters {
 public:
  explicit LetterFolder(std::filesystem::path folder, std::size_t most = 10'000) : folder_(std::move(folder)), most_(most) {}
  void Send(const Letter& letter) override;
  void Forget(const std::string& address) override;
  std::filesystem::path NewestTo(const std::string& address) const;  // in small letters; empty when there is none

 private:
  void ForgetOld(const std::string& stamp);
  std::set<std::filesystem::path> To(const std::string& address) const;
  std::filesystem::path folder_;
  std::size_t most_;
};

}  // namespace service::accounts
