// How bodies move, measured:
//
//   motions posed [RIG...]                                        every motion of the pets and their friends, by itself
//   motions heard [RIG...]                                        the same, and whether a leap and a landing are heard when they are seen
//   motions played SCENE small|grown [ACTIVITY...] [--strips FOLDER [--every FRAMES]]   a pet that uses everything in a room and is carried about,
//                                                                 seen and heard
//   motions visited SCENE SECONDS [--strips FOLDER]               whoever is in a scene that goes on by itself
//
// A line for each motion: what BodyWatch saw; the last one sums up. A folder for strips gets a picture of each use, every six frames;
// "--every 1" shows what is over sooner.

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "engine/base/files.h"
#include "engine/base/stages.h"
#include "engine/draw/png.h"
#include "engine/scene/running.h"
#include "engine/skeleton/skeleton_player.h"
#include "game/core/save/data_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/pets/pet_data.h"
#include "motions/heard.h"
#include "motions/watch.h"
#include "support/room.h"

namespace motions {
namespace {

using All = std::map<std::string, Figures>;

// Looks for the word anywhere in the name, with regard to capitals. Print uses it to tell motions
// that should cover ground from those whose feet should stay put.
bool Walks(const std::string& name) {
  for (const char* word : {"walk", "run", "Walk", "Run", "Crawl"})
    if (name.find(word) != std::string::npos) return true;
  return false;
}

void Print(const All& all) {
  int jumps = 0, slides = 0, thin = 0, rubber = 0, idles = 0, stiff = 0;
  float slip = 0, way = 0;
  std::printf("%-50s %6s %6s %6s %6s %6s %6s %6s %6s  %s\n", "motion", "jump", "jumps", "slide", "way", "slip%", "width", "limb", "head",
              "what jumps");
  for (const auto& [name, one] : all) {
    std::printf("%-50s %6.0f %6d %6.0f %6.0f %6.0f %6.2f %6.2f %6.0f  %s at %.2f\n", name.c_str(), one.jump, one.jumps, one.slide, one.way,
                one.way > 20 ? 100 * one.slip / one.way : 0, one.width, one.limb, one.HeadTravel(), one.jumper.c_str(),
                one.jumpFrame / 60.0f);
    // These count motions, not single events: a motion with five jumps adds 1 to the sum. Sliding
    // counts from above 20, and only where the name is not that of a walk.
    jumps += one.jumps > 0, slides += one.slide > 20 && !Walks(name), thin += one.width<0.5f, rubber += one.limb> 1.8f;
    // Slip and way are summed before they are divided, so a long walk weighs more than a short
    // one: 10 of 100 and 0 of 300 make 2.5 %, not 5 %.
    if (Walks(name)) slip += one.slip, way += one.way;  // others are carried
    if (name.find("00idle") != std::string::npos) ++idles, stiff += one.HeadTravel() < 20;
  }
  std::printf(
      "%d motions: %d jump, %d slide on standing feet, %d grow thin, %d have limbs of rubber; feet slip %.0f %% of the way; %d of %d idles "
      "hold the head still\n",
      static_cast<int>(all.size()), jumps, slides, thin, rubber, way > 0 ? 100 * slip / way : 0, stiff, idles);
}

// --- by itself ----------------------------------------------------------------------------------

std::string SkinFor(const engine::SkeletonData& data, bool grown) {
  // Without a skin for the age the first one has to do, and a rig without skins gives an empty
  // name.
  const auto skins = data.SkinNames();
  for (const std::string& skin : skins)
    if (skin.ends_with(grown ? "Adult" : "Child")) return skin;
  return skins.empty() ? "" : skins.front();
}

// Added to by Pose for each motion and by TellPlayed for each body watched; a run of the program
// takes only one of these ways.
int late = 0;

// Each motion gets a skeleton, a state and watchers of its own, so nothing is left over from the
// motion before. With listens set only the ears are used and all stays empty, which is why main
// prints late instead of the table. A rig that does not load is passed over.
void Pose(const std::string& rig, All& all, bool listens) {
  const auto data = engine::SkeletonData::Load(rig);
  if (!data) return;
  for (const std::string& name : data->AnimationNames()) {
    if (listens && name.find("toy") != std::string::npos) continue;  // toys carry their pets: "played" hears those
    const bool grown = name.starts_with("adult");
    engine::Skeleton skeleton(data);
    skeleton.SetSkin(SkinFor(*data, grown));
    engine::AnimationState state(data);
    const std::size_t digits = name.find_first_of("0123456789");
    // The first digits of a name give its track, if they begin with 0: "child00idle1" goes to
    // track 0, a name with "03" to track 3. A name without digits, or with 10 or more, goes to
    // track 0.
    const int track = digits != std::string::npos && digits + 1 < name.size() && name[digits] == '0' ? name[digits + 1] - '0' : 0;
    // A motion of a higher track moves on top of another, so an idle of the same age lies on track
    // 0 beneath it.
    if (track > 0 && track < 10) state.Set(0, grown ? "adult00idle1" : "child00idle1", true);
    state.Set(track >= 0 && track < 10 ? track : 0, name, false)->mixDuration = 0;
    BodyWatch watch;
    LeapWatch ears;
    if (listens)
      state.onEvent.Add(engine::Program(),
                        [&](engine::TrackEntry&, const engine::SkeletonEvent& event) { ears.Hear(event.name, rig + " " + name); });
    // Looking comes between Apply and Advance, so the first look sees the pose at time 0 and the
    // clock in the ears keeps step with time, both going on by 1/60 s.
    for (float time = 0; time < data->Duration(name); time += 1 / 60.0f) {
      state.Apply(skeleton);
      listens ? ears.Look(LowestPaw(skeleton.pose())) : watch.Look(skeleton.pose(), {0, 0}, 1, all[rig + " " + name]);
      state.Advance(1 / 60.0f);
    }
    late += ears.Tell();
  }
}

// --- in play ------------------------------------------------------------------------------------

struct Watched {
  std::string rig;
  BodyWatch watch;
  LeapWatch ears;
  // Whether Look has already added its handler to this body; without it every frame would add
  // another, and one sound would be noted many times.
  bool listens = false;
  Vec2 place{0, 0};
  // The signed width scale at the last look, negative when the drawing is mirrored. 0 means that
  // there has been no look yet.
  float facing = 0;
  // Frames since the last turn. It starts high so that the first turn is not taken for one that
  // goes back on another.
  int sinceTurn = 1000;
};
All played;
// The address is only a key and is not followed in TellPlayed, so a body may be gone by then.
// Entries of a std::map stay where they are when others come, which the handler added in Look
// relies on, as it holds a reference to its entry.
std::map<const engine::WorldSkeleton*, Watched> watched;
int leaps = 0, flips = 0, every = 6;
bool isOn = false;

// Runs for every running skeleton in each frame while isOn is set. It takes in pets and whatever
// else has a "00walk", and files the figures under rig and motion on track 0, so all bodies with
// the same rig and motion share a line.
void Look(engine::WorldSkeleton& one) {
  const std::string& rig = one.skeleton.Name();
  const std::string name = one.AnimationOnTrack0();
  if (name.empty() || (rig != "dog" && rig != "cat" && rig != "bunny" && !one.Pose().pose().rig.FindAnimation("00walk"))) return;
  const engine::Mat4 matrix = one.object().WorldMatrix();
  const Vec3 at(matrix[3]), up = glm::normalize(Vec3(0, matrix[1].y, matrix[1].z));  // drawings lean back a little
  // Height is measured along the leaning drawing, and 100 pixels make one unit: an upright body at
  // x 2 and y 1 is at 200, 100.
  const Vec2 place = Vec2(at.x, glm::dot(at, up)) * 100.0f;
  Watched& its = watched[&one];
  if (its.rig != rig) its = {.rig = rig};  // another one lives at the same place
  const float size = matrix[0].x;
  if (!std::exchange(its.listens, true))
    one.State().onEvent.Add(one, [&](engine::TrackEntry&, const engine::SkeletonEvent& event) {
      its.ears.Hear(event.name, one.skeleton.Name() + " " + one.AnimationOnTrack0());
    });
  // The paw's height is in pixels of the drawing, so the body's own height is divided by its scale
  // before they are added: at scale 0.5, a rise of 10 px counts as 20. That way a leap is seen
  // whether the bones or the whole object goes up.
  its.ears.Look(place.y / std::abs(size) + LowestPaw(one.Pose().pose()));
  const float way = glm::distance(place, its.place);
  // More than 60 px in one frame is a change of place, not a movement. It is told on stderr, and
  // the watch forgets before it looks again below, so the gap is not charged to the motion.
  if (its.facing != 0 && way > 60) {
    std::fprintf(stderr, "%s leaps by %.0f px in %s\n", rig.c_str(), way, name.c_str()), ++leaps;
    its.watch.Forget();
  }
  ++its.sinceTurn;
  // The product is negative only when the sign of the scale has changed. A turn at frame 100 sets
  // the count to 0; another at frame 110 finds 10, below 18, and counts as taken back at once.
  if (its.facing * size < 0) {
    if (its.sinceTurn < 18)
      std::fprintf(stderr, "%s turns twice within %d frames in %s\n", rig.c_str(), its.sinceTurn, name.c_str()), ++flips;
    its.sinceTurn = 0;
  }
  if (its.sinceTurn < 2) its.watch.Forget();  // the other side of a drawing is another drawing
  its.place = place, its.facing = size;
  its.watch.Look(one.Pose().pose(), place, size, played[rig + " " + name]);
}
// isOn keeps out what happens while a scene is being set up, and the walks staged for FilmWalkers.
AT_STAGE(Bones, 9, [] {
  if (isOn) engine::EachRunning<engine::WorldSkeleton>([](engine::WorldSkeleton& one) { Look(one); });
});

void TellPlayed() {
  Print(played);
  for (const auto& [_, its] : watched) late += its.ears.Tell();
  std::printf("%d leaps, %d turns that are taken back at once, %d leaps and landings sound beside their picture\n", leaps, flips, late);
}

// Pictures side by side, each around the pet.
class Strip {
 public:
  // A strip holds 50 pictures. At six frames each that is five seconds; with "--every 1" it is
  // less than one.
  static constexpr int kColumns = 10, kRows = 5, kWidth = 330, kHeight = 300;
  explicit Strip(std::string file) : file_(std::move(file)) {
    if (!file_.empty())
      sheet_ = {kColumns * kWidth, kRows * kHeight, engine::PictureBytes(std::size_t(4) * kColumns * kWidth * kRows * kHeight, 0)};
  }
  // The sheet is written only here, so a strip must go out of scope before its file exists. With
  // an empty name nothing is allocated, taken or written.
  ~Strip() {
    if (!file_.empty()) engine::WritePng(file_, sheet_);
  }
  void Add(engine::Driver& play, Vec2 middle) {
    if (file_.empty() || count_ >= kColumns * kRows) return;
    const std::string one = file_ + ".one.png";
    play.Picture(one);
    const engine::Pixels picture = engine::ReadPng(one);
    std::filesystem::remove(one);
    // Cuts out 660 by 600 pixels around the middle, pushed back inside at the edges; the picture
    // must be at least that large, or the bounds of std::clamp cross. Screen heights count from
    // below and rows from above: in a picture 900 high, a middle at y 350 gives top 900 - 350 -
    // 300 = 250.
    const int left = std::clamp(static_cast<int>(middle.x) - kWidth, 0, picture.width - 2 * kWidth);
    const int top = std::clamp(picture.height - static_cast<int>(middle.y) - kHeight, 0, picture.height - 2 * kHeight);
    // Takes every second pixel both ways, which halves the cutout to one cell. Cells fill row by
    // row: picture 13, counted from 0, goes to column 3 of row 1.
    for (int y = 0; y < kHeight; ++y)
      for (int x = 0; x < kWidth; ++x)
        std::memcpy(&sheet_.rgba[4 * ((count_ / kColumns * kHeight + y) * std::size_t(sheet_.width) + count_ % kColumns * kWidth + x)],
                    &picture.rgba[4 * ((top + 2 * y) * std::size_t(picture.width) + left + 2 * x)], 4);
    ++count_;
  }

 private:
  std::string file_;
  engine::Pixels sheet_;
  int count_ = 0;
};

void Watch(Room& room, float seconds, const std::string& file, bool untilFree = false) {
  Strip strip(file);
  const int second = 60 / every;
  // Counts in steps of every frames, ten a second at the usual six. With untilFree it ends once
  // the pet is free, but not within the first two seconds, since a pet may still be free before
  // its activity has begun.
  for (int i = 0; i < seconds * second && (i < 2 * second || !untilFree || !room.IsFree(*room.pet)); ++i) {
    if (i % (2 * second) == 2 * second - 1) room.Help();
    room.play.Frames(every);
    strip.Add(room.play, room.Body(*room.pet));
  }
}

Vec2 MiddleOfBody(Room& room) {
  engine::WorldSkeleton& body = *room.pet->GetAnimControl()->GetSkeletonAnimation();
  return room.OnScreen(body.object().ToWorld(Vec3(body.Pose().BonePosition(body.Pose().FindBone("body")), 0)));
}

// To and fro in the hand, and then dead still.
void CarryAbout(Room& room, const std::string& file) {
  const Vec2 from = room.Body(*room.pet);
  Strip strip(file);
  room.play.Press(from);
  const auto go = [&](Vec2 to, int frames, Vec2& at) {
    const Vec2 start = at;
    for (int i = 1; i <= frames; ++i) {
      room.play.MoveTo(at = glm::mix(start, to, static_cast<float>(i) / static_cast<float>(frames)));
      if (i % 6 == 0) strip.Add(room.play, at);
    }
  };
  Vec2 at = from;
  // Where the body hangs from the finger, measured after the press and before any move. Later
  // distances are compared with this, so 0 means that the pet has kept its place in the hand.
  const Vec2 taken = MiddleOfBody(room) - from;
  for (const auto& [to, frames] : {std::pair<Vec2, int>{{1400, 350}, 20}, {{500, 350}, 24}, {{900, 150}, 30}, {{900, 600}, 30}}) {
    // The second call goes from the point to itself: 40 steps without moving, so that the swinging
    // can die down before the distance is measured.
    go(to, frames, at), go(to, 40, at);
    std::printf("at %.0f, %.0f the finger is %.0f px from where it took the pet\n", to.x, to.y,
                glm::distance(MiddleOfBody(room) - at, taken));
  }
  room.play.Release();
  for (int i = 0; i < 12; ++i) room.play.Frames(2), strip.Add(room.play, at);
}

// All rides stand in the village, and all pets are hatched, every other one grown. The first ones have a little friend each.
void FillVillage(engine::Driver& play) {
  // Everything is saved, bought and built before the scene is loaded again at the end, so that the
  // village starts with it.
  for (int breed = 0; breed <= static_cast<int>(PetTypes::Breed::easterBunny); ++breed) {
    const std::string name = EnumName(static_cast<PetTypes::Breed>(breed));
    PetData pet;
    // Steps through the friends by three: breeds 0, 1 and 2 get friends 1, 4 and 7. Breeds whose
    // number would pass the last friend go without.
    const int friends = 1 + 3 * breed;
    if (friends <= static_cast<int>(CompanionBreed::Unicorn3)) pet.attachedCompanion = static_cast<decltype(pet.attachedCompanion)>(friends);
    DataManager::SaveData(PetTypes::RecordKey(name), pet);
    SavedStats::SetStat(name + "_" + Stats::PREVIOUSLY_HATCHED, 1);
    SavedStats::SetStat(name + "_" + Stats::ADULT_TRANSITION_CONFIRMED, breed % 2);
  }
  for (const MapObjectEnum one :
       {MapObjectEnum::CatsRoom, MapObjectEnum::BunniesRoom, MapObjectEnum::TreeSlide, MapObjectEnum::Seesaw, MapObjectEnum::FerrisWheel}) {
    PlayerController::player->AddPurchasedItem(EnumName(one));
    PlayerController::player->UnlockObject(one, 0);
    PlayerController::player->SetMapObjectToBuilt(one);
  }
  ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
  play.Wait(1);
}

// Each walker in turn, as long as a strip has room.
void FilmWalkers(engine::Driver& play, const std::string& strips) {
  for (const Ref<PetBehaviour>& pet : PetBehaviour::Everybody()) {
    // A pet can vanish while one waits. The condition lets the wait end then, and the pet is
    // looked at again before it is used. One that does not walk within five seconds gets no strip.
    if (!pet || !play.WaitUntil([&] { return !pet || pet->IsPetWalkingOrFlying(); }, 5) || !pet) continue;
    Strip strip(strips + "/" + engine::Scenes::Active().Name() + "-" + EnumName(pet->breed) + ".png");
    for (int i = 0; i < Strip::kColumns * Strip::kRows && pet; ++i) {
      // The camera moves before the frames run, so that the picture taken after them has the pet
      // in view.
      CameraMovementController::instance->UpdateHorizontalPosition(pet->Position().x);
      play.Frames(every);
      strip.Add(play, Vec2(Camera::Main()->WorldToScreen(pet->Position() + Vec3(0, 0.5f, 0))));
    }
  }
}

// A scene that goes on by itself: the village, a garden.
void Visit(const std::string& scene, float seconds, const std::string& strips) {
  // The process number keeps the saved data of runs at the same time apart.
  const auto data = std::filesystem::temp_directory_path() / ("pets-motions-" + std::to_string(getpid())) / "data";
  engine::Driver play({.draw = !strips.empty(), .scene = scene, .seed = 3, .data = data});
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(0.5f);
  if (scene == "MainMap") FillVillage(play);
  isOn = true;
  play.Wait(seconds);
  isOn = false;
  if (!strips.empty()) FilmWalkers(play, strips);
  TellPlayed();
  std::filesystem::remove_all(data.parent_path());
}

void Play(const std::string& scene, bool grown, const std::vector<std::string>& wanted, const std::string& strips) {
  const auto data = std::filesystem::temp_directory_path() / ("pets-motions-" + std::to_string(getpid())) / "data";
  {
    // The room lives in a block of its own, so that it is gone before its data folder is removed.
    Room room(scene, grown, data, true, !strips.empty());
    const auto file = [&](const std::string& what) {
      return strips.empty() ? "" : strips + "/" + scene + (grown ? "-grown-" : "-small-") + what + ".png";
    };
    // An empty list wants everything. Otherwise the words are "Idling", "Walking", "Carried",
    // "Friends" or the name of an activity's State, spelled exactly so.
    const auto isWanted = [&](const std::string& what) {
      return wanted.empty() || std::find(wanted.begin(), wanted.end(), what) != wanted.end();
    };
    isOn = true;
    if (isWanted("Idling")) room.Calm(), Watch(room, 30, file("Idling"));
    if (isWanted("Walking")) {
      room.Calm();
      room.LookAt({0, 0, 0});
      for (const Vec3 way : {Vec3(6, 0, 0), Vec3(-4, 0, 3), Vec3(0, 0, -3)}) {
        // The start is chosen to suit the way: (6, 0, 0) leads from x -3 to 3, and (0, 0, -3) from
        // z 3 to 0. The x of the way also names the file, so two ways with the same whole x would
        // overwrite each other's strip.
        room.PutAside(*room.pet, {way.x > 0 ? -3.0f : 1.0f, 0, way.z < 0 ? 3.0f : 0.5f});
        room.play.Frames(10);
        room.pet->SetState(State::Walking);
        room.pet->WalkToTarget(room.pet->Position() + way);
        Watch(room, 4, file("Walking" + std::to_string(static_cast<int>(way.x))));
      }
    }
    if (isWanted("Carried")) room.Gather(State::Eating), CarryAbout(room, file("Carried"));
    if (isWanted("Friends")) {
      for (int breed = 1; breed <= static_cast<int>(CompanionBreed::Unicorn3); breed += 3) {
        room.pet->SetAttachedCompanion(breed);
        for (const float x : {5.0f, -5.0f}) {
          room.pet->SetState(State::Walking);
          // Once to (5, 0, 2) and once to (-5, 0, 0), so that the friend is seen following both
          // ways.
          room.pet->WalkToTarget({x, 0, 1 + x * 0.2f});
          Watch(room, 5, file("Friend-" + EnumName(static_cast<CompanionBreed>(breed)) + (x > 0 ? "-1" : "-2")));
        }
        room.pet->RemoveAttachedCompanion();
      }
    }
    std::vector<State> activities;
    // Several controllers can share one action, which is then played only once.
    for (auto* one : engine::Scenes::Active().GetAll<ActionControllerBase>())
      if (std::find(activities.begin(), activities.end(), one->GetActionType()) == activities.end())
        activities.push_back(one->GetActionType());
    for (const State one : activities) {
      if (!isWanted(EnumName(one)) || !ActionControllerBase::GetSpecificAction(one)) continue;
      if (one == State::Arcade || one == State::Closeup || one == State::InteractingWithPets)
        continue;  // a panel; waits for a finger; needs two
      if (room.pet->GetNeed(one)) room.Drop(one);
      else
        room.Gather(one),
            room.play.DragTo(room.Body(*room.pet), room.OnScreen(Room::Activity(one).object().Position() + Vec3(0, 0.8f, 0)), 0.4f);
      Watch(room, 30, file(EnumName(one)), true);
      // A pet still busy after its time is taken out by hand, or the next activity would begin
      // with a pet that is not free.
      if (!room.IsFree(*room.pet)) room.PickUpAndPutDown(), room.play.Wait(1);
    }
    isOn = false;
  }
  std::filesystem::remove_all(data.parent_path());
  TellPlayed();
}

}  // namespace
}  // namespace motions

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  std::string strips;
  // Options are taken out together with their values, so that what remains can be read by
  // position. One without a value stays among the words.
  if (const auto at = std::find(words.begin(), words.end(), "--strips"); at != words.end() && at + 1 != words.end())
    strips = at[1], words.erase(at, at + 2);
  // At least 1, because Watch divides by it.
  if (const auto at = std::find(words.begin(), words.end(), "--every"); at != words.end() && at + 1 != words.end())
    motions::every = std::max(1, std::stoi(at[1])), words.erase(at, at + 2);
  engine::Log::SetQuiet(true);
  if (!words.empty() && (words[0] == "posed" || words[0] == "heard")) {
    engine::Files::SetFolders("", "");
    if (words.size() == 1)
      words.insert(words.end(), {"dog", "cat", "bunny", "alpaca", "butterfly", "firefly", "frog", "gecko", "hamsters", "little-bird",
                                 "unicorn", "raccoon"});
    motions::All all;
    for (std::size_t i = 1; i < words.size(); ++i) motions::Pose(words[i], all, words[0] == "heard");
    if (words[0] == "heard") return std::printf("%d leaps and landings sound beside their picture\n", motions::late), 0;
    return motions::Print(all), 0;
  }
  // Any second word but "grown" means small.
  if (words.size() >= 3 && words[0] == "played")
    return motions::Play(words[1], words[2] == "grown", {words.begin() + 3, words.end()}, strips), 0;
  if (words.size() == 3 && words[0] == "visited") return motions::Visit(words[1], std::stof(words[2]), strips), 0;
  return std::fputs("motions posed [RIG...] or motions played SCENE small|grown [ACTIVITY...] [--strips FOLDER [--every FRAMES]]\n",
                    stderr),
         2;
}
