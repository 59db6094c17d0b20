/*
 * Emits, moves and draws the particles of effect components, and registers both kinds of effect so
 * that their operations can be called by name. Playing sets a clock and a flag; the work is done
 * by Advance, run for running effects in a late stage of the frame. It ages and moves the living
 * first and then emits new ones for the time that passed, so newborns are first drawn where they
 * began. Places and velocities are in world space or in the object's own, as `inWorld` says, and
 * birth, flight, bounds and drawing must agree on that. Drawing reads the particles and changes
 * none.
 */
#include "engine/draw/particles.h"

#include "engine/base/random.h"
#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/recording.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

float Between(Vec2 range) { return Random::Range(range.x, range.y); }
Vec2 Towards(float degrees) { return {std::cos(degrees * kDegrees), std::sin(degrees * kDegrees)}; }

// The value at `age` (0..1) of a list that spans the whole life.
template <class T>
T OverLife(const std::vector<T>& values, float age, T otherwise) {
  // With 0, 1, 1, 0 and age 0.25, `at` is 0.75, so the result lies three quarters of the way from
  // the first value to the second. At age 1 both indices stop at the last value.
  if (values.empty()) return otherwise;
  const float at = Clamp01(age) * float(values.size() - 1);
  const auto i = std::min(std::size_t(at), values.size() - 1), next = std::min(i + 1, values.size() - 1);
  return Lerp(values[i], values[next], at - float(i));
}

const std::shared_ptr<Texture>& Dot() {
  // The pointer is never deleted, so the texture is not released among the statics at exit. A
  // texture whose id is 0 is made anew.
  static auto* dot = new std::shared_ptr<Texture>;
  if (*dot && (*dot)->id) return *dot;
  constexpr int kSize = 64;
  std::vector<std::uint8_t> pixels;
  for (int i = 0; i < kSize * kSize; ++i) {
    // Measured from the centre of each pixel: at a distance of 30.5 the value is 0.5, at 31 it is
    // 0, which gives a soft rim one pixel wide. All four channels take the same byte, which is
    // premultiplied white.
    const float fromMiddle = std::hypot(float(i % kSize) - kSize / 2 + 0.5f, float(i / kSize) - kSize / 2 + 0.5f);
    pixels.insert(pixels.end(), 4, std::uint8_t(Clamp01(kSize / 2 - 1 - fromMiddle) * 255));
  }
  return *dot = Texture::FromPixels(kSize, kSize, pixels.data());
}

template <class Do>
void Each(Object& owner, ParticleEffect& self, bool withChildren, Do&& work) {
  if (!withChildren) return work(self);
  for (ParticleEffect* one : owner.GetAllInChildren<ParticleEffect>()) work(*one);
}

}  // namespace

// --- playing -------------------------------------------------------------------------------------

void ParticleEffect::Play(bool withChildren) {
  Each(Owner(), *this, withChildren, [](ParticleEffect& one) {
    // Clock and remainder go back to 0, so bursts come again and no fraction is left from an
    // earlier run.
    one.playing_ = one.wasPlayed_ = true;
    one.time_ = one.owed_ = 0;
    one.lastPlace_ = one.Owner().Position();
  });
}
void ParticleEffect::Stop(bool withChildren) {
  Each(Owner(), *this, withChildren, [](ParticleEffect& one) { one.playing_ = false; });
}
void ParticleEffect::Clear(bool withChildren) {
  Each(Owner(), *this, withChildren, [](ParticleEffect& one) { one.particles_.clear(); });
}

void ParticleEffect::Start() {
  if (playsAtStart) Play(false);
}
void ParticleEffect::End() {
  playing_ = false;
  particles_.clear();
}

void ParticleEffect::Advance(float seconds) {
  // Erasing keeps the order, which Live() promises as oldest first. The dead go before Move, so no
  // time is spent on them.
  std::erase_if(particles_, [&](Particle& one) { return (one.remaining -= seconds) <= 0; });
  for (Particle& one : particles_) Move(one, seconds);
  if (playing_ && seconds > 0) EmitAlong(seconds);
  // An effect that was never played also has no particles; without `wasPlayed_` it would destroy
  // its object in the first frame.
  if (!destroysObject || !wasPlayed_) return;
  bool isOver = true;
  // The effects below are searched only once this one is finished, and any of them still busy
  // keeps the object alive.
  if (!playing_ && particles_.empty())
    Each(Owner(), *this, true, [&](ParticleEffect& one) { isOver &= !one.playing_ && one.particles_.empty(); });
  else isOver = false;
  if (isOver) Owner().Destroy();
}

// --- flying --------------------------------------------------------------------------------------

float ParticleEffect::Scale() const { return inWorld ? Unit() * std::abs(Owner().WorldScale().y) : Unit(); }

void ParticleEffect::Move(Particle& one, float seconds) const {
  const float scale = Scale();
  // Down is -y of the space the particles are in, so with `inWorld` off gravity turns with the
  // object.
  one.velocity.y -= gravity * scale * seconds;
  // The exponential makes drag independent of the frame rate: two steps of half the length leave
  // the same part of the speed as one whole step.
  one.velocity *= std::exp(-drag * seconds);
  const float speed = glm::length(one.velocity), limit = speedLimit * scale;
  if (limit > 0 && speed > limit) one.velocity *= limit / speed;
  // Drift is added to the place and not to the velocity, so drag and the speed limit do not touch
  // it.
  one.place += (one.velocity + drift * OverLife(driftOverLife, one.Age(), 1.0f) * scale) * seconds;
  one.angle += one.spin * seconds;
  if (floor) BounceOffFloor(one);
}

void ParticleEffect::BounceOffFloor(Particle& one) const {
  Vec3 up = floor->Rotation() * Vec3(0, 1, 0), place = floor->Position();
  // The plane is brought into the object's space, where these particles have their places.
  if (!inWorld) up = glm::conjugate(Owner().Rotation()) * up, place = Owner().ToLocal(place);
  const float height = glm::dot(one.place - place, up), rising = glm::dot(one.velocity, up);
  if (height >= 0) return;
  one.place -= up * height;
  // Only a particle that is still sinking is turned round; one already rising would be sent back
  // down. With bounce 0.3, a fall of 4 and a sideways speed of 2 become a rise of 1.2 and 0.6
  // sideways.
  if (rising < 0) one.velocity = (one.velocity - up * rising) * bounce - up * rising * bounce;
}

// --- new ones ------------------------------------------------------------------------------------

int ParticleEffect::BurstsBetween(float from, float to) const {
  // `from` is included and `to` is not, so a burst on the border of two steps comes once.
  int count = 0;
  for (const ParticleBurst& burst : bursts)
    for (int i = 0; i < burst.repeats; ++i)
      if (const float at = burst.time + float(i) * burst.every; at >= from && at < to) count += Random::Range(burst.least, burst.most + 1);
  return count;
}

void ParticleEffect::EmitAlong(float seconds) {
  const Vec3 to = Owner().Position(), from = time_ == 0 ? to : lastPlace_;  // what was just made is put into its place first
  lastPlace_ = to;
  // New ones come up to `duration` at most, even when the step reaches beyond it.
  const float end = time_ + seconds, played = std::min(end, duration) - time_;
  int count = BurstsBetween(time_, std::min(end, duration));
  time_ = end;
  // A loop keeps what went past the end: with duration 1, a step from 0.9 to 1.1 takes the bursts
  // of 0.9 to 1 and then those of 0 to 0.1.
  if (end >= duration) {
    playing_ = loop;
    time_ = loop && duration > 0 ? std::fmod(end, duration) : 0;
    if (loop) count += BurstsBetween(0, time_);
  }
  // Fractions are carried over: at rate 10 and 0.016 seconds a step adds 0.16, so the seventh step
  // makes one particle and 0.12 stays owed.
  owed_ += rate * (loop ? seconds : played) + ratePerUnit * glm::distance(from, to) / std::max(1e-6f, Unit());
  count += int(owed_);
  owed_ -= std::floor(owed_);
  Emit(count, from, to);
}

void ParticleEffect::Emit(int count, const Vec3& from, const Vec3& to) {
  // Those beyond `maximum` are dropped and not made up for later, as `owed_` has already been
  // reduced.
  for (int i = 0; i < count && Count() < maximum; ++i) {
    particles_.push_back(Born());
    // Spread over the way since the last frame, so that a fast object leaves no gaps.
    if (inWorld) particles_.back().place -= (to - from) * (float(i) / float(count));
  }
}

Particle ParticleEffect::Born() const {
  Vec3 place{0, 0, 0};
  // A ring takes points on the edge of the circle, the other round shapes points inside it.
  // `shapeSize` is the full width, hence the half below.
  const Vec2 inCircle = shape == ParticleShape::Ring ? Towards(Random::Range(0.0f, 360.0f)) : Random::InsideUnitCircle();
  if (shape == ParticleShape::Box) place = (Vec3(Random::Value(), Random::Value(), Random::Value()) - 0.5f) * shapeSize;
  else if (shape != ParticleShape::Point) place = Vec3(inCircle * Vec2(shapeSize) * 0.5f, 0);

  Particle one;
  // Age() divides by the lifetime, so it must not be 0.
  one.lifetime = one.remaining = std::max(0.001f, Between(lifetime));
  const float around = Random::Range(-spread / 2, spread / 2);
  // A particle born exactly in the middle has no way outwards and takes `direction`, as do all of
  // shape Point.
  const float to = outwards && place != Vec3(0) ? std::atan2(place.y, place.x) / kDegrees : direction;
  one.velocity = Vec3(Towards(to + around) * Between(speed), 0) * Unit();
  one.place = place * Unit();
  if (inWorld) {
    // The 0 as fourth component leaves out the object's position; rotation and scale still apply.
    one.velocity = Vec3(Owner().WorldMatrix() * Vec4(one.velocity, 0));
    one.place = Owner().ToWorld(one.place);
  }
  // The bounds are in world space, so this comes after the step into the world, and particles of
  // the object's space are taken back. The velocity keeps the direction found from the earlier
  // place.
  if (shape == ParticleShape::Renderer && source) {
    const Box3 bounds = source->Bounds();
    if (!bounds.IsEmpty()) one.place = bounds.Center() + Vec3(inCircle, 0) * bounds.Size() * 0.5f;
    if (!inWorld) one.place = Owner().ToLocal(one.place);
  }
  one.size = Between(size) * Scale();
  one.angle = Between(angle);
  one.spin = Between(spin);
  if (!colors.empty()) one.color = Random::Pick(colors);
  if (!sprites.empty() && !playsSprites) one.sprite = Random::Range(0, int(sprites.size()));
  return one;
}

// --- seen ----------------------------------------------------------------------------------------

Box3 ParticleEffect::ParticleBounds() const {
  Box3 bounds;
  float largest = 0;
  for (const Particle& one : particles_) {
    bounds.Add(inWorld ? one.place : Owner().ToWorld(one.place));
    largest = std::max(largest, one.size);
  }
  // Returned before the margin is added, so that an empty box stays empty.
  if (bounds.IsEmpty()) return bounds;
  for (const float factor : sizeOverLife) largest = std::max(largest, largest * factor);
  if (!inWorld) largest *= std::abs(Owner().WorldScale().y);
  // A whole size on each side, since the corners of a turned square reach 0.71 of its size from
  // the middle.
  bounds.min -= Vec3(largest, largest, 0), bounds.max += Vec3(largest, largest, 0);
  return bounds;
}

void ParticleEffect::DrawParticles(DrawList& list, const Color& tint) const {
  const float scale = inWorld ? 1 : std::abs(Owner().WorldScale().y);
  const DrawList::State& view = list.state();
  for (const Particle& one : particles_) {
    const float age = one.Age();
    // With four sprites, age 0.6 shows index 2, and age 1 is held at 3. With no sprites this gives
    // -1, which ends in the dot.
    const int picture = playsSprites ? std::min(int(age * float(sprites.size())), int(sprites.size()) - 1) : one.sprite;
    const Sprite* sprite = picture >= 0 && picture < int(sprites.size()) ? sprites[std::size_t(picture)].get() : nullptr;
    const float half = one.size * scale * OverLife(sizeOverLife, age, 1.0f) / 2;
    // Size is the height; a sprite of 200 by 100 becomes twice as wide as high.
    const float wide = sprite && sprite->size.y > 0 ? half * sprite->size.x / sprite->size.y : half;
    const float turn = facesFlight ? std::atan2(one.velocity.y, one.velocity.x) / kDegrees + one.angle : one.angle;
    const Vec2 way = Towards(turn);
    const Vec3 middle = inWorld ? one.place : Owner().ToWorld(one.place);
    // Built from the axes of the view, so the quad faces it however the object is turned.
    const Vec3 x = (view.right * way.x + view.up * way.y) * wide, y = (view.up * way.x - view.right * way.y) * half;
    const Vec3 corners[4] = {middle - x - y, middle - x + y, middle + x + y, middle + x - y};
    Color color = tint * one.color * OverLife(colorsOverLife, age, Color());
    color.a *= OverLife(alphaOverLife, age, 1.0f);
    list.Quad(sprite ? sprite->texture : Dot(), corners, sprite ? sprite->uv : Box2{{0, 0}, {1, 1}}, color);
  }
}

void Particles::Draw(DrawList& list) {
  list.SetMaterial({.additive = additive, .mask = mask});
  DrawParticles(list, {});
}

void InterfaceParticles::Build(DrawList& list) {
  list.SetMaterial({.additive = additive});
  DrawParticles(list, ShownColor());
  // Puts the material back, so that additive drawing does not carry over to what follows in the
  // list.
  list.SetMaterial({});
}

// After tweens have moved things, before late steps look at the particles.
AT_STAGE(LateFrames, -10, [] { EachRunning<ParticleEffect>([](ParticleEffect& effect) { effect.Advance(Time::Delta()); }); });

template <class T>
void RegisterEffect() {
  Registering<T>()
      .Operation("Play", [](T& effect, const Argument&) { effect.Play(); })
      .Operation("Stop", [](T& effect, const Argument&) { effect.Stop(); })
      .Operation("Clear", [](T& effect, const Argument&) { effect.Clear(); });
}
// The value only serves to run both registrations while statics are initialized.
[[maybe_unused]] static const bool registered = (RegisterEffect<Particles>(), RegisterEffect<InterfaceParticles>(), true);

}  // namespace engine
