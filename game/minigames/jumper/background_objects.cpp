/*
 * Moves the figures in the background. BackgroundObject picks a random look and size and gives its
 * children their width and facing. Cloud and Fish step towards a goal on every frame, while
 * AirBalloon and FlyingObject start a tween whose end starts the next one. Goals at the sides come
 * from the level generator's bounds, or from -10 and 10 without one.
 */
#include "game/minigames/jumper/background_objects.h"

#include "game/minigames/jumper/level_generator.h"

namespace Jumper {

REGISTER_COMPONENT(BackgroundObject);
REGISTER_COMPONENT(AirBalloon);
REGISTER_COMPONENT(Cloud);
REGISTER_COMPONENT(Fish);
REGISTER_COMPONENT(FlyingObject);
REGISTER_COMPONENT(ParticleBackgroundObject);

namespace {

// Every other second they set out to the other side, so that not all go the same way.
bool GoesRight() { return std::lround(Time::Now()) % 2 == 1; }
float LeftEdge() { return LevelGenerator::instance ? LevelGenerator::instance->leftMaxBound : -10; }
float RightEdge() { return LevelGenerator::instance ? LevelGenerator::instance->rightMaxBound : 10; }

}  // namespace

void BackgroundObject::OnCreated() {
  if (auto* picture = dynamic_cast<SpriteRenderer*>(renderer.get()); picture && !sprites.empty()) picture->sprite = Random::Pick(sprites);
  if (auto* skeleton = dynamic_cast<engine::WorldSkeleton*>(renderer.get()); skeleton && !skins.empty())
    skeleton->skin = Random::Pick(skins);
  // One number for all axes keeps the proportions. Cloud measures its width just once, on its
  // first run, so the size must be settled by then.
  object().SetLocalScale(Vec3(Random::Range(sizeRange.x, sizeRange.y)));
}

Vec2 BackgroundObject::Size() const {
  const Box3 bounds = renderer ? renderer->Bounds() : Box3{};
  return bounds.IsEmpty() ? Vec2(0, 0) : Vec2(bounds.Size());
}

void BackgroundObject::Face(bool left) {
  // Starting from the absolute scale, repeated calls do not flip it back. With looksLeft false,
  // Face(true) mirrors the drawing and Face(false) restores it.
  const Vec3 scale = glm::abs(object().LocalScale());
  object().SetLocalScale({left != looksLeft ? -scale.x : scale.x, scale.y, scale.z});
}

void AirBalloon::OnFirstRun() {
  home_ = object().LocalPosition();
  Drift();
}
void AirBalloon::Drift() {
  // Counted from home_ and not from the last point, so it cannot wander off. A frequency of 1
  // gives 2 s for each stretch; it must not be 0.
  const Vec2 to = home_ + Vec2(Random::Range(-amplitude, amplitude), Random::Range(-amplitude, amplitude));
  Tweens::MoveLocal(object(), {to, object().LocalPosition().z}, 2 / frequency).SetEase(Ease::InOutSine).OnComplete([this] { Drift(); });
}

void Cloud::OnFirstRun() {
  speed_ = Random::Range(speedRange.x, speedRange.y);
  Face(Random::Range(0, 2) == 0);
  const float half = Size().x / 2;
  // Half a width beyond each edge, so that the change of side happens out of sight.
  from_ = LeftEdge() - half, to_ = RightEdge() + half;
  if (!GoesRight()) std::swap(from_, to_);
}
void Cloud::OnFrame() {
  Vec3 at = object().LocalPosition();
  at.x = engine::MoveTowards(at.x, to_, speed_ * Time::Delta());
  if (at.x == to_) at.x = from_;
  object().SetLocalPosition(at);
}

void Fish::OnFirstRun() {
  speed_ = Random::Range(speedRange.x, speedRange.y);
  home_ = object().LocalPosition().y;
  phase_ = Random::Range(0.0f, 100.0f);
  to_ = Random::Range(0, 2) == 0 ? LeftEdge() : RightEdge();
  Face(to_ < 0);
}
void Fish::OnFrame() {
  Vec3 at = object().LocalPosition();
  at.x = engine::MoveTowards(at.x, to_, speed_ * Time::Delta());
  const float time = (static_cast<float>(std::fmod(Time::Now(), 1000)) + phase_) * noiseFrequency;
  // The two waves add up to 1.5 at most, so the fish strays no further than 0.75 * noiseAmplitude
  // from home_.
  at.y = home_ + noiseAmplitude * 0.5f * (std::sin(time) + 0.5f * std::sin(time * 2.3f + 1));
  object().SetLocalPosition(at);
  if (at.x != to_) return;
  // The goal's sign tells the side, so the left bound must be below 0 and the right one above.
  to_ = to_ > 0 ? LeftEdge() : RightEdge();
  Face(to_ < 0);
}

void FlyingObject::OnFirstRun() {
  speed_ = Random::Range(speedRange.x, speedRange.y);
  home_ = object().LocalPosition().y;
  right_ = GoesRight();
  Fly();
}
void FlyingObject::Fly() {
  const float half = Size().x / 2;
  const Vec3 from = object().LocalPosition();
  const Vec3 to(right_ ? RightEdge() + half : LeftEdge() - half, home_ + Random::Range(-amplitude, amplitude), from.z);
  Face(!right_);
  // Face mirrors the drawing on the way to the left, so the tilt changes its sign too: a climb of
  // 2 over 20 is about 5.7 degrees to the right and -5.7 to the left.
  if (turns)
    object().SetLocalEuler({0, 0, std::atan2(to.y - from.y, std::abs(to.x - from.x)) / engine::kDegrees * (right_ ? 1.0f : -1.0f)});
  right_ = !right_;
  Tweens::MoveLocal(object(), to, glm::distance(from, to) / speed_).OnComplete([this] { Fly(); });
}

void ParticleBackgroundObject::Initialize(float left, float right, float top, float bottom, int amount) {
  if (!particles) return;
  // The field spans the whole area, so top must not be below bottom. An amount of 20 gives a rate
  // of 4.
  particles->shapeSize = {right - left, top - bottom, 0};
  particles->rate = static_cast<float>(amount) / 5;
  object().SetLocalPosition({spawnInCenter ? 0 : (left + right) / 2, (top + bottom) / 2, object().LocalPosition().z});
}

}  // namespace Jumper
