// What a child finds new in its first week, measured: visits [DogRoom|CatRoom|BunnyRoom] [--minutes 60] [--days 7] [--seed 1]
// [--pictures FOLDER] [--all yes]
//
// An hour on the first day, five minutes on each of the next. A line for whatever wasn't there before, when it came, and what the child did
// just then; --all tells of everything it does. Cats and bunnies begin when the dogs' lesson is done and their house stands. Each day runs in
// a process of its own, and what it leaves on the disk is all that the next one finds.

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "engine/engine.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/pets/tutorial_pets.h"
#include "visits/child.h"
#include "visits/news.h"

namespace visits {
namespace {

constexpr double kDay = 24 * 60 * 60;
double morning = 0;  // of the day that is played
double Clock() { return morning + Time::Unscaled(); }

struct Wishes {
  std::string room = "DogRoom", pictures;
  float minutes = 60;
  int days = 7;
  unsigned seed = 1;
  bool tellsAll = false;
};

// An ordinary autumn, always a little later than the day before.
void SetDate(int day) {
  morning = engine::DateTime{2025, 10, 8, 10, 0, 0}.Seconds() + day * (kDay + 60 * 60);
  engine::Time::SetWallClock(Clock);
}

// In a process of its own.
void Apart(const std::function<void()>& work) {
  std::fflush(stdout);
  if (const pid_t child = fork(); child > 0) return void(waitpid(child, nullptr, 0));
  engine::Log::SetQuiet(true);
  work();
  std::fflush(stdout);
  _exit(0);
}

void BuildHouse(const Wishes& wishes, const std::filesystem::path& data) {
  engine::Driver play({.draw = false, .scene = "DogRoom", .seed = wishes.seed, .data = data});
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
  engine::Scenes::Active().Get<::Room::Pet::TutorialDog>()->FinishTutorial();
  play.Wait(4);
  News(data.parent_path() / "news.txt").Look();
  const MapObjectEnum house = wishes.room == "CatRoom" ? MapObjectEnum::CatsRoom : MapObjectEnum::BunniesRoom;
  PlayerController::player->AddPurchasedItem(EnumName(house));
  PlayerController::instance->UnlockMapObject(house, 0);
  PlayerController::instance->SetMapObjectToBuilt(house);
  ScenesManagement::instance->LoadScene(wishes.room);
  play.Wait(3);
  DataHandler::instance->SaveAllData();
}

void PlayDay(const Wishes& wishes, int day, const std::filesystem::path& data) {
  const double length = day == 0 ? wishes.minutes * 60 : 5 * 60;
  engine::Driver play({.draw = !wishes.pictures.empty(), .scene = "Quillon_Intro", .seed = wishes.seed + static_cast<unsigned>(day), .data = data});
  play.WaitUntil([] { return engine::Scenes::Active().Name() != "Quillon_Intro"; }, 10);
  play.Wait(1.6f);
  News news(data.parent_path() / "news.txt");
  news.Look();
  play.Tap("Club/Frame/Bar/PlayButton");
  Child child(play, wishes.seed * 100 + static_cast<unsigned>(day));
  const double begin = Time::Unscaled();
  double last = 0, longest = 0;
  int pictures = 0;
  while (Time::Unscaled() - begin < length) {
    child.Do();
    const double now = Time::Unscaled() - begin;
    const auto time = engine::Format("day {0} {1:00}:{2:00}", day + 1, static_cast<int>(now) / 60, static_cast<int>(now) % 60);
    if (wishes.tellsAll) std::printf("%s    %s, in %s, %d coins\n", time.c_str(), child.LastIdea().c_str(), engine::Scenes::Active().Name().c_str(), PlayerController::player->GetMoney());
    for (const std::string& one : news.Look()) {
      std::printf("%s  %-40s %s\n", time.c_str(), one.c_str(), child.LastIdea().c_str());
      longest = std::max(longest, std::min(now, 1800.0) - last);
      last = now;
    }
    if (!wishes.pictures.empty() && now >= pictures * 10) play.Picture(engine::Format("{0}/{1}-{2:0000}.png", wishes.pictures, day + 1, pictures++ * 10));
  }
  longest = std::max(longest, std::min(length, 1800.0) - last);
  std::printf("day %d: at most %.1f minutes without news%s; %d coins; %s\n", day + 1, longest / 60, day == 0 ? " in the first half hour" : "", PlayerController::player->GetMoney(), child.Shares().c_str());
  DataHandler::instance->SaveAllData();
}

}  // namespace
}  // namespace visits

int main(int count, char** arguments) {
  using namespace visits;
  Wishes wishes;
  if (count > 1) wishes.room = arguments[1];
  for (int i = 2; i + 1 < count; i += 2) {
    const std::string name = arguments[i], value = arguments[i + 1];
    if (name == "--minutes") wishes.minutes = std::stof(value);
    if (name == "--days") wishes.days = std::stoi(value);
    if (name == "--seed") wishes.seed = static_cast<unsigned>(std::stoul(value));
    if (name == "--pictures") wishes.pictures = value;
    if (name == "--all") wishes.tellsAll = true;
  }
  const auto folder = std::filesystem::temp_directory_path() / ("pets-visits-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  SetDate(0);
  if (wishes.room != "DogRoom") Apart([&] { BuildHouse(wishes, folder / "data"); });
  for (int day = 0; day <= wishes.days; ++day) {
    SetDate(day);
    Apart([&] { PlayDay(wishes, day, folder / "data"); });
  }
  std::filesystem::remove_all(folder);
  return 0;
}
