#pragma once
// What a player has and has met: things, pets, friends, clothes, looks, places, buttons, parties. Whatever joins it is news.

#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace visits {

class News {
 public:
  explicit News(std::filesystem::path file);  // where it is remembered from day to day
  ~News();
  std::vector<std::string> Look();  // what is new since the last look

 private:
  std::filesystem::path file_;
  std::set<std::string> known_;
};

}  // namespace visits
