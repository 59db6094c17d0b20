// How long the pictures of a room take to load, and how much texture memory they need: at most 150 ms and 64 MB.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "engine/skeleton/skeleton_data.h"

namespace engine {
namespace {

struct Room {
  const char *backdrop, *rig;
  std::vector<const char*> things;
};
const Room kRooms[] = {
    {"room/dog-room:", "dog", {"bed:back", "cradle:back", "egg:whole", "food-bowl:filling", "water-bowl:filling", "toilet:lawn"}},
    {"room/cat-room:", "cat", {"cat-bed:back", "cat-cradle:back", "cat-egg:whole", "cat-food-bowl:filling", "litter-box:litter"}},
    {"room/bunny-room:",
     "bunny",
     {"bunny-bed:back", "bunny-cradle:back", "bunny-egg:whole", "bunny-food-bowl:filling", "litter-box:litter"}},
};

void LoadRoom(benchmark::State& state) {
  Files::SetFolders(Files::Persistent(), PETS_CONTENT);
  Window::Open({.headless = true});
  const Room& room = kRooms[state.range(0)];
  const std::size_t before = Texture::BytesInUse();  // the window's own
  for (auto _ : state) {
    std::vector<std::shared_ptr<const void>> held;
    for (int strip = 1; strip <= 6; ++strip) held.push_back(Sprite::Load(room.backdrop + std::to_string(strip)));
    for (const char* thing : room.things) held.push_back(Sprite::Load(std::string("room/") + thing));
    for (const char* thing : {"bath:water", "shelf:shelf", "arcade:screen", "ball:shade", "sponge:foam", "coin:coin", "gift-box:lid"})
      held.push_back(Sprite::Load(std::string("room/") + thing));
    for (const char* sheet : {"ui/buttons:home", "ui/panels:panel-popup", "ui/needs:need-eating"}) held.push_back(Sprite::Load(sheet));
    const auto pets = SkeletonData::Load(room.rig);
    for (const std::string& skin : pets->SkinNames())
      if (skin.ends_with("Child")) held.push_back(pets->FindSkin(skin));
    state.counters["MB"] = double(Texture::BytesInUse() - before) / 1e6;
  }
  state.SetLabel(room.rig);
}
BENCHMARK(LoadRoom)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
