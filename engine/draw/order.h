#pragma once
// DrawOrder: which renderers one look at the world shows, and in which order: sorting layer, sorting group, order
// number, then depth, the nearer in front; what is equal in all of that keeps the order of the scene.

#include <vector>

#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"
#include "engine/scene/layers.h"

namespace engine {

// Where the world is seen from.
struct Sight {
  Mat4 toClip{1};
  Vec3 position{0, 0, 0}, forward{0, 0, 1};
  LayerMask layers;
  const Object* within = nullptr;  // only what is below this object; none = everything
  // 0.00001 units must count at any distance, so this is finer than places themselves.
  double DepthOf(const Vec3& point) const;
  bool Sees(const Box3& bounds) const;
};

class DrawOrder {
 public:
  void Gather(const Sight& sight);
  void Draw(DrawList& list) const;
  bool HasMasked() const { return hasMasked_; }  // whether something is cut by sprite masks
  static bool IsOver(const Renderer& a, const Renderer& b, const Sight& sight);

 private:
  struct Rank {
    int layer = 0, order = 0;
    double depth = 0;
    int number = 0;                           // in the scene
    bool operator<(const Rank& other) const;  // further back
  };
  struct Item {
    int group;  // it belongs to; 0 = the world
    Rank rank;
    Renderer* renderer;
    int inner = 0;  // the group this stands for, when there is no renderer
  };
  struct Group {
    const SortingGroup* from = nullptr;
    int first = 0, count = 0;  // of its sorted items
    Box3 bounds;
    bool isShown = false;
  };
  static Rank RankOf(const Renderer& renderer, const Sight& sight);
  static Rank RankOf(const SortingGroup& group, const Sight& sight);
  int GroupOf(const Object* object) const;
  void Show(int group, const Box3& bounds, const Sight& sight);
  void Draw(DrawList& list, const Group& group) const;

  std::vector<Item> items_;
  std::vector<Group> groups_;  // the first stands for the world
  std::vector<std::pair<const Object*, int>> groupOf_;
  bool hasMasked_ = false;
};

}  // namespace engine
