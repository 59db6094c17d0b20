#pragma once
// What a DrawList holds, for the engine's drawing modules: shapes already brought to the screen, and the commands that
// paint them. Shapes are placed, clipped and tinted here, on the processor, so that those of different objects go to the
// card together. A shape joins an earlier command with its texture when nothing was drawn over its place since: things
// strewn about a room need few commands, however they are mixed.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/draw_list.h"

namespace engine {

struct ScreenVertex {
  Vec3 place;  // pixels from the lower left, times w; then w: the distance for a perspective camera, else 1
  Vec2 uv;
  std::uint32_t color;  // premultiplied
};

// How the pixels of a shape come about; each is one small program on the card. The first six are picked by Material.
enum class Look : std::uint8_t {
  Plain,
  Grey,
  Inside,
  GreyInside,
  Outside,
  GreyOutside,
  MaskShape,  // of a sprite mask: the vertices' alpha is the cutoff
  Hole,       // the colour wherever the picture is not
  PutDown,
  PutDownFlat,
  PutDownOutlined,  // of what was drawn aside
  Count
};

struct DrawCommand {
  enum Kind : std::uint8_t { Shapes, Clear, BeginAside, EndAside, BeginMask, EndMask } kind = Shapes;
  Look look = Look::Plain;
  int count = 0;  // of its indices
  std::shared_ptr<Texture> texture;
  Box2 region;                                   // of what is drawn aside or masks, in whole pixels
  Color color{0, 0, 0, 0}, outline{0, 0, 0, 0};  // Clear: the colour; PutDown...: the flat one and the outline's
  float outlineWidth = 0;                        // pixels
};

// Indices that follow each other and belong to one command.
struct IndexRun {
  int command, first, count;
};

struct DrawList::State {
  std::vector<ScreenVertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<IndexRun> runs;
  std::vector<DrawCommand> commands;
  Vec2 size{1, 1};                   // of the whole picture, in pixels
  Vec3 right{1, 0, 0}, up{0, 1, 0};  // of the screen, among the positions of this view
  Look look = Look::Plain;
  bool additive = false;

  void Begin(Vec2 newSize);  // an empty list
  void Clear(const Color& color);
  // `toClip` brings positions to the card's clip space; `artPixel` is the length of an art pixel in their units. Masks
  // and clips of the view before are over. A near plane of 0 cuts nothing.
  void SetView(const Mat4& toClip, float artPixel, float nearPlane);
  Vec3 ToScreen(const Vec3& position) const;
  Vec3 WayOnScreen(const Vec3& way) const;  // from any position to another
  // In whole pixels, and no larger than what can be seen; everything when the bounds reach behind the camera.
  Box2 ScreenBox(const Box3& bounds, float margin) const;
  float PixelsPerArtPixel(const Vec3& position) const { return artPixel_ * PixelsPerUnit(position); }
  float PixelsPerUnit(const Vec3& position) const;

  std::uint32_t Premultiplied(const Color& color) const;
  void AddQuad(const std::shared_ptr<Texture>& texture, const Vec3 corners[4], const Box2& uv, std::uint32_t premultiplied);
  // Pictures that belong together are added one after the other, their corners already on the screen; then one command takes them all.
  void AddPicture(const Vec3 corners[4], const Box2& uv, const Outline* outline, std::uint32_t premultiplied);
  void LayPictures(const std::shared_ptr<Texture>& texture);
  void AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> shape, std::span<const std::uint16_t> corners);
  // The shapes in between are the mask of what follows in this view.
  void BeginMask(const Box2& region);
  void EndMask();
  void MaskEverything();  // instead: the mask is wherever one looks
  bool IsFilledBy(const Vec3 corners[4]) const;  // whether all of the picture lies within them
  void BeginGroup(const GroupEffect& effect, const Box3& bounds);
  void EndGroup();
  void PushClip(const Vec3 corners[4]);
  void PopClip();

 private:
  struct Edge {  // keeps what lies on one side: dot(normal, place) >= least
    Vec3 normal;
    float least = 0;
  };
  struct Group {
    GroupEffect effect;
    Box2 outer;        // what could be seen outside of it
    int command = -1;  // of its beginning; -1: nothing is drawn aside
    float outlineWidth = 0;
  };
  struct Extent {
    Box2 box;       // on the screen
    float nearest;  // distance
  };
  static Extent ExtentOf(std::span<const ScreenVertex> shape);
  enum class Seen { No, Partly, Fully };
  Seen HowMuchIsSeen(std::span<const ScreenVertex> shape, const Extent& extent) const;
  void Lay(const std::shared_ptr<Texture>& texture, std::span<const ScreenVertex> shape, std::span<const int> triangles);
  void Cut(const ScreenVertex triangle[3]);
  // The command that takes what lies there, or -1 when nothing of it shows.
  int CommandFor(const std::shared_ptr<Texture>& texture, const Box2& box);
  int FindCommand(const std::shared_ptr<Texture>& texture, Look wanted, int from) const;
  void AddIndices(int command, int count);
  void AddBarrier(DrawCommand command);
  std::uint32_t Tint(std::uint32_t color) const;

  Vec4 toX_{0}, toY_{0}, toW_{0};  // rows of the matrix that brings positions to their place
  float artPixel_ = 0.01f, pixelsPerUnit_ = 100;
  Box2 region_;             // nothing outside of it is seen
  std::vector<Edge> cuts_;  // the near plane, then those of the clips
  std::vector<int> clips_;  // how many cuts there were before each clip
  std::vector<Group> groups_;
  struct Mesh {
    std::vector<ScreenVertex> shape;
    std::vector<int> triangles;
  } pictures_, left_;  // that wait to be laid; what cuts leave of a shape
  std::vector<ScreenVertex> cutFrom_, cutTo_;
  enum class Mask { None, Drawn, Everywhere } mask_ = Mask::None;
  int barrier_ = 0;          // commands before this one take no more shapes
  std::vector<int> lastIn_;  // for each square of the screen, row by row: the last command that drew there
};

// Tells each texture that it is drawn and how large, so that it stays on the card and no larger one is fetched for it.
void TellScales(const DrawList::State& list);
// Paints a recorded list on a texture made by Texture::ForDrawing; on the window when there is none.
void Paint(const DrawList::State& list, const Texture* target);

}  // namespace engine
