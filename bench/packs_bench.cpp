// How long all pictures of a room take to load, with all its pets, and how much texture memory they need: at most 400 ms and 100 MB.
// In play they come a few at a time, as they come into sight.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "engine/skeleton/data.h"
#include "engine/skeleton/skeleton_data.h"

namespace engine {
namespace {

const char* const kRooms[] = {"dog", "cat", "bunny"};

void LoadRoom(benchmark::State& state) {
  Files::SetFolders(Files::Persistent(), {});
  Window::Open({.headless = true});
  const std::string room = kRooms[state.range(0)], decor = "decor-" + room + "/";
  const std::size_t before = Texture::BytesInUse();  // the window's own
  for (auto _ : state) {
    std::vector<std::shared_ptr<Texture>> shown;
    const auto show = [&](const std::string& picture) { shown.push_back(Sprite::Load(picture)->texture); };
    for (const char* sheet : {"room/wall-Default:", "room/floor-Default:"})
      for (int strip = 1; strip <= 6; ++strip) show(decor + sheet + std::to_string(strip));
    for (const char* sheet : {"window-Default:window-sleep", "carpet-Default:rug-sleep"}) show(decor + sheet);
    for (const char* thing : {"toilet:lawn", "sponge:foam", "coin:coin"}) show(std::string("room/") + thing);
    for (const char* sheet : {"ui/buttons:home", "ui/panels:panel-popup", "ui/needs:need-eating"}) show(sheet);
    const auto wear = [&](const std::string& rig, const std::string& ending) {
      const auto skeleton = SkeletonData::Load(rig);
      for (const std::string& name : skeleton->SkinNames()) {
        if (!name.ends_with(ending)) continue;
        const auto skin = skeleton->FindSkin(name);
        shown.insert(shown.end(), skin->textures.begin(), skin->textures.end());
      }
    };
    wear(room, "Child");
    for (const char* thing : {"-bed", "-food-bowl", "-water-bowl", "-curtains"}) wear(room + thing, "Default");
    for (const char* thing : {"dog-bath", "lamp-tree", "balloon", "picture-frame"}) wear(thing, "Default");
    for (const auto& texture : shown) texture->Prepare();
    state.counters["MB"] = double(Texture::BytesInUse() - before) / 1e6;
  }
  state.SetLabel(room);
}
BENCHMARK(LoadRoom)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
