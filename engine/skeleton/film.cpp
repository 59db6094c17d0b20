/*
 * Plays one or more animations of a rig together and saves twelve moments of them as one PNG, in
 * two rows of six. MakeFilm loads the rig, opens a headless window, and sets each animation on the
 * track its name states. For each picture it plays on from the one before, poses the skeleton and
 * draws it within its own clip. The whole strip is painted to a texture at the end and written
 * from there.
 */
#include "engine/skeleton/film.h"

#include <array>
#include <cctype>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/png.h"
#include "engine/draw/recording.h"
#include "engine/draw/window.h"
#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/drawing.h"
#include "engine/skeleton/pose.h"

namespace engine {
namespace {

constexpr int kColumns = 6, kRows = 2;
constexpr float kWidth = 440, kHeight = 440;  // art pixels of one picture
constexpr float kPixel = 0.6f;                // picture pixels per art pixel
constexpr float kFloor = 56;                  // height of the floor, where the feet stand
constexpr float kFrame = 1 / 60.0f;

// The track that a name states: its first two digits; none = 0.
int TrackOf(const std::string& animation) {
  // In fact it takes the first '0' and the character behind it: "adult00walk1" gives 0,
  // "02emotionLaugh" gives 2.
  for (std::size_t i = 0; i + 1 < animation.size(); ++i)
    if (std::isdigit(static_cast<unsigned char>(animation[i])) && animation[i] == '0') return animation[i + 1] - '0';
  return 0;
}

std::string SkinFor(const SkeletonData& data, const FilmWish& wish) {
  const std::vector<std::string> skins = data.SkinNames();
  if (!wish.skin.empty() || skins.empty()) return wish.skin;
  // For other ages this stays empty, and since every name ends with nothing, the first skin fits.
  // The first one also serves when no skin ends with "Adult".
  const std::string age = wish.animations.starts_with("adult") ? "Adult" : "";
  const auto fits = std::find_if(skins.begin(), skins.end(), [&](const std::string& skin) { return skin.ends_with(age); });
  return fits == skins.end() ? skins.front() : *fits;
}

// What is drawn next stays within this picture.
void BeginPicture(DrawList& list, Vec2 corner, bool odd) {
  const auto box = [&](float top) {
    // Two pixels stay free below and at the right, so the white ground shows as a line between
    // pictures.
    const Vec2 min = corner + Vec2(0, 2), max = corner + Vec2(kWidth - 2, top);
    return std::array<Vec3, 4>{Vec3(min, 0), Vec3(min.x, max.y, 0), Vec3(max, 0), Vec3(max.x, min.y, 0)};
  };
  list.Quad(nullptr, box(kHeight).data(), {{0, 0}, {1, 1}}, Color::FromHex(odd ? "#e6def4" : "#dff0ea"));
  list.Quad(nullptr, box(kFloor + 14).data(), {{0, 0}, {1, 1}}, Color::FromHex("#ecd2b3"));
  // The clip stays on after the return; the caller takes it off with PopClip.
  list.PushClip(box(kHeight).data());
}

// Plays on to `time`, in steps as the game takes them.
void PlayTo(AnimationState& state, Skeleton& skeleton, float& now, float time) {
  // Half a frame of tolerance keeps small rounding errors in `now` from adding or dropping a step.
  // Time only runs forward here, so calls must come with growing times.
  for (; now + kFrame / 2 < time; now += kFrame) state.Advance(kFrame);
  state.Apply(skeleton);
}

}  // namespace

int MakeFilm(const ProgramOptions& options, const FilmWish& wish) {
  Files::SetFolders(options.data, options.content);
  const auto data = SkeletonData::Load(wish.rig);
  const std::vector<std::string> names = Split(wish.animations, '+');
  // The first name sets the length of the film; the others just play along for that time.
  const AnimationData* first = data && !names.empty() ? data->FindAnimation(names.front()) : nullptr;
  if (!first) return Log::Error("there is no animation \"" + wish.animations + "\"", wish.rig), 1;

  const int width = static_cast<int>(kColumns * kWidth * kPixel), height = static_cast<int>(kRows * kHeight * kPixel);
  if (!Window::Open({.headless = true, .width = width, .height = height})) return 1;
  const auto target = Texture::ForDrawing(width, height);
  Skeleton skeleton(data);
  skeleton.SetSkin(SkinFor(*data, wish));
  AnimationState state(data);
  for (const std::string& name : names) state.Set(TrackOf(name), name, true);

  DrawList list;
  list.state().Begin({width, height});
  list.state().Clear({1, 1, 1, 1});
  // The view counts in art pixels with y up, 2640 by 880 for the strip, while the texture has 1584
  // by 528.
  list.state().SetView(glm::orthoLH_NO(0.0f, kColumns * kWidth, 0.0f, kRows * kHeight, -1.0f, 1.0f), 1, 0);
  float now = 0;
  for (int i = 0; i < kColumns * kRows; ++i) {
    // Evenly spread, without the end itself: 1.2 seconds are shown from 0 to 1.1 in steps of 0.1.
    PlayTo(state, skeleton, now, first->duration * i / (kColumns * kRows));
    // The first picture is at the top left. Number 7 lies in column 1 of the lower row, at (440,
    // 0).
    const Vec2 corner(kWidth * (i % kColumns), kHeight * (kRows - 1 - i / kColumns));
    // Adding the row's number shifts the colours in the second row, which makes a chessboard.
    BeginPicture(list, corner, (i + i / kColumns) % 2);
    SkeletonPlace place{.pixel = 1};
    place.matrix[3] = Vec4(corner + Vec2(kWidth / 2, kFloor), 0, 1);
    DrawSkeleton(skeleton, list, place);
    list.PopClip();
  }
  Paint(list.state(), target.get());
  const bool saved = WritePng(wish.picture, {width, height, target->Pixels()});
  Window::Close();
  return saved ? 0 : 1;
}

}  // namespace engine
