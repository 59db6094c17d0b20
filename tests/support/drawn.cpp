/*
 * Finds out which object shows at each place of the screen by running the scene's drawing into a
 * list and testing its triangles against a grid. The constructor lets a Painter go through the
 * cameras first and the interface after them, each from back to front, so that a later shape
 * replaces an earlier one. After each object, Take reads the shapes collected so far, enters the
 * object where they are solid enough, and empties the list for the next. Pages supplies the
 * opacity of the pictures; the finished grid, sizes and orders answer the questions of the tests.
 */
#include "support/drawn.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/draw/pack.h"
#include "engine/draw/particles.h"
#include "engine/draw/recording.h"
#include "engine/scene/running.h"
#include "engine/ui/painting.h"
#include "engine/ui/widgets.h"

using namespace engine;

namespace {

constexpr float kSeeThrough = 0.35f;  // a shade is more than that, a glow is less

// Where the pages of pictures are see-through, a quarter of their size. They are read when somebody asks.
class Pages {
 public:
  static float Opacity(const Texture* texture, Vec2 uv) {
    // Built at the first question and kept until the program ends, so the folder is searched once.
    static Pages pages;
    const auto file = pages.files_.find(texture);
    if (file == pages.files_.end()) return 1;  // made while the game runs
    Page& page = pages.pages_[texture];
    if (page.alpha.empty()) page = Read(file->second);
    // The clamp keeps the far edge inside: with a width of 256, a uv.x of 1 gives 256 and becomes
    // 255.
    const int x = std::clamp(static_cast<int>(uv.x * static_cast<float>(page.width)), 0, page.width - 1);
    const int y = std::clamp(static_cast<int>(uv.y * static_cast<float>(page.height)), 0, page.height - 1);
    return static_cast<float>(page.alpha[static_cast<std::size_t>(y * page.width + x)]) / 255;
  }

 private:
  struct Page {
    int width = 0, height = 0;
    std::vector<std::uint8_t> alpha;
  };
  Pages() {
    const std::filesystem::path shipped = Files::Shipped();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(shipped, std::filesystem::directory_options::follow_directory_symlink)) {
      if (entry.path().extension() != ".page") continue;
      // Pages are loaded by their path below the shipped folder without its ending: "a/b.page"
      // becomes "a/b".
      const auto texture = LoadPage(entry.path().lexically_relative(shipped).replace_extension());
      if (!texture) continue;
      files_[texture.get()] = entry.path();
      held_.push_back(texture);  // or another page might get its place
    }
  }
  static Page Read(const std::filesystem::path& file) {
    const engine::Page whole = UnpackPage(Files::Read(file).value_or(""));
    Page page{std::max(1, whole.width / 4), std::max(1, whole.height / 4), {}};
    for (int y = 0; y < page.height; ++y)
      for (int x = 0; x < page.width; ++x) {
        // Takes one pixel near the middle of each block of 4 x 4: column 3 reads pixel 14. The
        // limits matter for pages only one or two pixels wide or high.
        const int at = std::min(y * 4 + 2, whole.height - 1) * whole.width + std::min(x * 4 + 2, whole.width - 1);
        page.alpha.push_back(whole.rgba[static_cast<std::size_t>(at) * 4 + 3]);
      }
    return page;
  }
  std::unordered_map<const Texture*, std::filesystem::path> files_;
  std::vector<std::shared_ptr<Texture>> held_;
  std::unordered_map<const Texture*, Page> pages_;
};

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Text is thin, and particles are gone in a moment: neither hides anything.
bool IsFleeting(const Component& drawn) {
  return dynamic_cast<const Text*>(&drawn) || dynamic_cast<const Particles*>(&drawn) || dynamic_cast<const InterfaceParticles*>(&drawn);
}

}  // namespace

// Takes the shapes of one object after the other, from the back to the front.
class Drawn::Painter {
 public:
  explicit Painter(Drawn& drawn) : drawn_(drawn), masked_(static_cast<std::size_t>(drawn.Count())) {}

  void DrawWorld() {
    std::vector<Camera*> cameras;
    EachRunning<Camera>([&](Camera& camera) { cameras.push_back(&camera); });
    // Cameras of greater depth come later and so win the places they share with earlier ones.
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) { return a->depth < b->depth; });
    for (const Camera* camera : cameras) DrawWorld(*camera);
  }

  void DrawInterface() {
    isWorld_ = false;
    for (Canvas* canvas : ScreenCanvases()) {
      // One unit is one pixel here, with the origin at the lower left, so canvas corners are
      // already screen positions.
      SetView(glm::orthoLH_NO(0.0f, Screen::Size().x, 0.0f, Screen::Size().y, -1.0f, 1.0f), 0);
      DrawCanvas(*canvas);
    }
  }

 private:
  void SetView(const Mat4& toClip, float nearPlane) {
    toClip_ = toClip, nearPlane_ = nearPlane;
    alpha_ = 1;
    Clear();
  }
  void Clear() {
    list_.state().Begin(Screen::Size());
    // The view is set again after every Begin, so shapes of the next object are placed like those
    // before.
    list_.state().SetView(toClip_, 1 / kPixelsPerUnit, nearPlane_);
    list_.state().BeginMask({});  // what shows inside of a mask only isn't drawn without one; masked_ knows its shape
    list_.state().EndMask();
  }

  void DrawWorld(const Camera& camera) {
    isWorld_ = true;
    SetView(camera.Projection() * camera.View(), camera.orthographic ? 0 : camera.nearPlane);
    // Has to come before the renderers, as Take looks up masked_ for those that heed a mask.
    FindMasks(camera);
    std::vector<Renderer*> renderers;
    EachRunning<Renderer>([&](Renderer& one) {
      if (camera.layers.Has(one.object().Layer()) && !IsFleeting(one) && IsSeen(one, camera)) renderers.push_back(&one);
    });
    std::stable_sort(renderers.begin(), renderers.end(), [](const Renderer* a, const Renderer* b) { return IsDrawnOver(*b, *a); });
    for (Renderer* one : renderers) {
      alpha_ = 1;
      // Groups fade all that is below them, so their alphas multiply: two of 0.5 give 0.25, which
      // is under kSeeThrough, and the object takes no place.
      for (const Object* at = &one->object(); at; at = at->Parent())
        if (const auto* group = at->Get<PictureGroup>()) alpha_ *= group->alpha;
      if (dynamic_cast<CanvasRenderer*>(one)) {
        // A canvas in the world is walked element by element, so its places go to the single
        // elements and not to the canvas.
        if (Canvas* canvas = IfOn(one->Get<Canvas>())) DrawCanvas(*canvas);
        continue;
      }
      one->Draw(list_);
      Take(one->object(), one->mask);
    }
  }
  static bool IsSeen(const Renderer& one, const Camera& camera) {
    const Box3 bounds = one.Bounds();
    if (bounds.IsEmpty()) return false;
    Box2 seen{Vec2(kInfinity), Vec2(-kInfinity)};
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of the number choose the corner: 5 is max x, min y, max z.
      const Vec3 at = camera.WorldToViewport({corner & 1 ? bounds.max.x : bounds.min.x, corner & 2 ? bounds.max.y : bounds.min.y,
                                              corner & 4 ? bounds.max.z : bounds.min.z});
      // A corner behind the camera has no useful place in the view, so the object is kept;
      // EachPlaceOf limits its shapes to the screen anyway.
      if (at.z <= 0) return true;
      seen.min = glm::min(seen.min, Vec2(at)), seen.max = glm::max(seen.max, Vec2(at));
    }
    return seen.Overlaps({{0, 0}, {1, 1}});
  }

  void FindMasks(const Camera& camera) {
    // Masks depend on the camera, so those of the one before are forgotten. The masks of one
    // camera add up to a single shape.
    std::fill(masked_.begin(), masked_.end(), false);
    EachRunning<SpriteMask>([&](SpriteMask& mask) {
      if (!mask.sprite || !camera.layers.Has(mask.object().Layer())) return;
      // The pivot is a part of the size: with 0.5 and a width of 2 units the sprite reaches from
      // -1 to 1.
      const Vec2 size = mask.sprite->size / kPixelsPerUnit, low = -mask.sprite->pivot * size, high = low + size;
      const auto at = [&](float x, float y) { return mask.object().ToWorld({x, y, 0}); };
      const Vec3 corners[] = {at(low.x, low.y), at(low.x, high.y), at(high.x, high.y), at(high.x, low.y)};
      // Full white, so that the alpha compared with the cutoff is the picture's own.
      list_.state().AddQuad(mask.sprite->texture, corners, mask.sprite->uv, ~0u);
      EachPlace([&](int place, float alpha) {
        if (alpha >= mask.alphaCutoff) masked_[static_cast<std::size_t>(place)] = true;
      });
    });
  }

  void DrawCanvas(Canvas& canvas) {
    // Masks above the canvas cut its elements too, but the walk starts at the canvas and wouldn't
    // meet them.
    std::vector<const Object*> masks;
    for (const Object* at = canvas.object().Parent(); at; at = at->Parent())
      if (at->Rectangle() && IfOn(at->Get<RectangleMask>())) masks.push_back(at);
    const Object* parent = canvas.object().Parent();
    DrawElement(canvas.object(), parent ? Surroundings::Of(*parent) : Surroundings(), masks, true);
  }
  void DrawElement(Object& object, Surroundings around, std::vector<const Object*>& masks, bool isRoot = false) {
    const ElementParts& parts = ElementParts::Of(object);
    // A canvas further down ends the walk here; isRoot lets the starting one through, though it
    // has a canvas of its own.
    if (!isRoot && parts.HasOwnCanvas()) return;
    around.Enter(IfOn(parts.group));
    // Counted over all screen canvases without a restart, parents before their children, so a
    // higher number lies further in front. IsOver compares these.
    if (!isWorld_) drawn_.orders_[&object] = ++order_;
    for (Graphic* graphic : parts.graphics) {
      if (!IfOn(graphic) || around.alpha <= kSeeThrough || IsFleeting(*graphic)) continue;
      // Take empties the list, clips included, so they are pushed anew for each graphic.
      for (const Object* mask : masks) list_.PushClip(mask->Rectangle()->WorldCorners().data());
      graphic->Build(list_);
      const float outer = std::exchange(alpha_, alpha_ * around.alpha);
      Take(object, MaskUse::None);
      alpha_ = outer;
    }
    const bool isMask = IfOn(parts.mask);
    // Added only after the object's own graphics, so a mask cuts its children and not itself.
    if (isMask) masks.push_back(&object);
    for (int i = 0; i < object.ChildCount(); ++i)
      if (Object& child = object.Child(i); TakesPart(child)) DrawElement(child, around, masks);
    if (isMask) masks.pop_back();
  }

  // What was drawn since the last call belongs to this object.
  void Take(const Object& object, MaskUse mask) {
    int size = 0;
    EachPlace([&](int place, float alpha) {
      if (alpha * alpha_ <= kSeeThrough) return;
      // Inside a mask the flag is true: a shape visible inside is dropped where it is false, one
      // visible outside where it is true.
      if (mask != MaskUse::None && masked_[static_cast<std::size_t>(place)] != (mask == MaskUse::VisibleInside)) return;
      Place& here = drawn_.places_[static_cast<std::size_t>(place)];
      const Object*& top = isWorld_ ? here.world : here.element;
      // Triangles of one object may share a place; once the object is on top there, it isn't
      // counted again.
      if (top != &object) ++size;
      top = &object;
    });
    drawn_.sizes_[&object] += size;
  }

  template <class Do>
  void EachPlace(Do&& work) {
    const DrawList::State& shapes = list_.state();
    for (const IndexRun& run : shapes.runs) {
      const DrawCommand& command = shapes.commands[static_cast<std::size_t>(run.command)];
      // Holes and commands of other kinds show no picture, so they cover nothing.
      if (command.kind != DrawCommand::Shapes || command.look == Look::Hole) continue;
      for (int i = run.first; i + 2 < run.first + run.count; i += 3) {
        const auto corner = [&](int n) -> const ScreenVertex& { return shapes.vertices[shapes.indices[static_cast<std::size_t>(i + n)]]; };
        EachPlaceOf(command.texture.get(), corner(0), corner(1), corner(2), work);
      }
    }
    Clear();
  }
  template <class Do>
  void EachPlaceOf(const Texture* texture, const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c, Do& work) {
    // Divides by depth, then by the step, and takes off a half so that the middles of places fall
    // on whole numbers: with a step of 10, pixel 25 becomes 2.
    const auto on = [&](const ScreenVertex& v) { return Vec2(v.place) / std::max(1e-3f, v.place.z) / drawn_.step_ - 0.5f; };
    const Vec2 from = on(a), toB = on(b) - from, toC = on(c) - from;
    const float area = Cross(toB, toC);
    // A triangle seen edge-on covers nothing, and its area would be a divisor below.
    if (std::abs(area) < 1e-6f) return;
    const Vec2 low = from + glm::min(Vec2(0), glm::min(toB, toC)), high = from + glm::max(Vec2(0), glm::max(toB, toC));
    // Only middles within the triangle's bounds are tried: from 2.3 to 5.8 these are 3, 4 and 5.
    const int left = std::max(0, static_cast<int>(std::ceil(low.x))), right = std::min(drawn_.columns_ - 1, static_cast<int>(std::floor(high.x)));
    const int bottom = std::max(0, static_cast<int>(std::ceil(low.y))), top = std::min(drawn_.rows_ - 1, static_cast<int>(std::floor(high.y)));
    for (int y = bottom; y <= top; ++y)
      for (int x = left; x <= right; ++x) {
        const Vec2 at = Vec2(x, y) - from;
        // The shares of b and c at this point. Dividing by the signed area makes them positive
        // inside, whichever way round the corners go.
        const float partB = Cross(at, toC) / area, partC = Cross(toB, at) / area;
        if (partB < 0 || partC < 0 || partB + partC > 1) continue;
        const Vec2 uv = a.uv + (b.uv - a.uv) * partB + (c.uv - a.uv) * partC;
        // The top byte of the colour is its alpha; that of the first corner counts for the whole
        // triangle.
        const float alpha = static_cast<float>(a.color >> 24) / 255;
        if (alpha > 0) work(y * drawn_.columns_ + x, alpha * (texture ? Pages::Opacity(texture, uv) : 1));
      }
  }

  Drawn& drawn_;
  DrawList list_;
  Mat4 toClip_{1};
  float nearPlane_ = 0;
  std::vector<bool> masked_;
  float alpha_ = 1;
  bool isWorld_ = true;
  int order_ = 0;
};

// Count() needs columns_ and rows_, so places_ must stay declared after them. A screen of 1920 x
// 1080 has a step of 10.8 and 177 columns; the last 8 pixels on the right belong to no place.
Drawn::Drawn()
    : step_(Screen::Size().y / 100), columns_(static_cast<int>(Screen::Size().x / step_)), rows_(100), places_(static_cast<std::size_t>(Count())) {
  Painter painter(*this);
  painter.DrawWorld();
  painter.DrawInterface();
}

int Drawn::PlaceAt(Vec2 screen) const {
  const Vec2 at = screen / step_;
  // Tested before the cast, which would turn -0.5 into 0 and so into a place on the screen.
  if (at.x < 0 || at.y < 0 || at.x >= static_cast<float>(columns_) || at.y >= static_cast<float>(rows_)) return -1;
  return static_cast<int>(at.y) * columns_ + static_cast<int>(at.x);
}

int Drawn::Size(const Object& object) const {
  const auto found = sizes_.find(&object);
  // Objects that were never taken, such as texts, have size 0.
  return found == sizes_.end() ? 0 : found->second;
}

bool Drawn::IsOver(const Object& element, const Object& other) const {
  const auto a = orders_.find(&element), b = orders_.find(&other);
  // An element that wasn't reached is over nothing; one that was is over each that wasn't.
  return a != orders_.end() && (b == orders_.end() || a->second > b->second);
}
