// How long the pictures of a room take to load, and how much texture memory they need: at most 150 ms and 64 MB.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "engine/skeleton/data.h"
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
    std::vector<std::shared_ptr<Texture>> shown;
    const auto show = [&](const std::string& picture) { shown.push_back(Sprite::Load(picture)->texture); };
    for (int strip = 1; strip <= 6; ++strip) show(room.backdrop + std::to_string(strip));
    for (const char* thing : room.things) show(std::string("room/") + thing);
    for (const char* thing : {"bath:water", "shelf:shelf", "arcade:screen", "ball:shade", "sponge:foam", "coin:coin", "gift-box:lid"})
      show(std::string("room/") + thing);
    for (const char* sheet : {"ui/buttons:home", "ui/panels:panel-popup", "ui/needs:need-eating"}) show(sheet);
    const auto pets = SkeletonData::Load(room.rig);
    for (const std::string& name : pets->SkinNames()) {
      if (!name.ends_with("Child")) continue;
      const auto skin = pets->FindSkin(name);
      shown.insert(shown.end(), skin->textures.begin(), skin->textures.end());
    }
    for (const auto& texture : shown) texture->Prepare();
    state.counters["MB"] = double(Texture::BytesInUse() - before) / 1e6;
  }
  state.SetLabel(room.rig);
}
BENCHMARK(LoadRoom)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
