#pragma once
// Particles: hearts, confetti, snow, sparks. What an effect looks like is authored in a template and copied to where
// it is needed. Particles stand in the world, InterfaceParticles inside a canvas; both take the same fields.
//
//   "Particles": { "bursts": [ { "least": 20, "most": 30 } ], "rate": 0, "speed": [2, 4], "spread": 60, "gravity": 5,
//                  "sprites": ["effects/star"], "sizeOverLife": [0, 1, 1, 0], "destroysObject": true }
//
// Lists "over life" are values at even distances from birth to death; empty ones change nothing.

#include <vector>

#include "engine/draw/graphic.h"
#include "engine/draw/renderer.h"

namespace engine {

NAMED_ENUM(ParticleShape, Point, Circle, Ring, Box, Renderer)

struct ParticleBurst {
  float time = 0;  // seconds after the start, and after every start of a loop
  int least = 10, most = 10;
  int repeats = 1;
  float every = 0.1f;  // seconds between repeats
  FIELDS(time, least, most, repeats, every)
};

// Lengths are units of the object, in a canvas too (100 art pixels); angles are degrees counter-clockwise, 90 is up.
// A pair holds the least and the most; each particle draws its own value.
struct ParticleFields {
  float duration = 1;  // how long new ones come
  bool loop = false, playsAtStart = true;
  bool destroysObject = false;  // once it is over and the last particle is gone
  int maximum = 200;
  float rate = 10, ratePerUnit = 0;  // new ones per second, and per unit that the object moves
  std::vector<ParticleBurst> bursts;

  ParticleShape shape = ParticleShape::Point;  // where they begin; Renderer: in the bounds of `source`
  Vec3 shapeSize{1, 1, 0};
  Ref<Renderer> source;                                                         // a skeleton, a sprite
  float direction = 90, spread = 0;                                             // where to, and how far around that
  bool outwards = false;                                                        // away from the middle of the shape instead
  Vec2 speed{1, 1}, lifetime{1, 1}, size{0.2f, 0.2f}, angle{0, 0}, spin{0, 0};  // size: the height

  float gravity = 0;                                              // units per second, per second
  float drag = 0, speedLimit = 0;                                 // drag 1 leaves a third of the speed after a second; limit 0 = none
  Vec3 drift{0, 0, 0};                                            // a further velocity...
  std::vector<float> driftOverLife, sizeOverLife, alphaOverLife;  // ...times this
  std::vector<Color> colors, colorsOverLife;                      // one of `colors` for each particle

  std::vector<Asset<Sprite>> sprites;  // one for each particle, or played over its life; none: round dots
  bool playsSprites = false;
  bool additive = false, facesFlight = false;
  bool inWorld = true;  // off: particles move along with the object
  Ref<Object> floor;    // a plane through that object; they bounce off its upper side
  float bounce = 0.3f;  // part of the speed kept
  FIELDS(duration, loop, playsAtStart, destroysObject, maximum, rate, ratePerUnit, bursts, shape, shapeSize, source, direction, spread,
         outwards, speed, lifetime, size, angle, spin, gravity, drag, speedLimit, drift, driftOverLife, sizeOverLife, alphaOverLife, colors,
         colorsOverLife, sprites, playsSprites, additive, facesFlight, inWorld, floor, bounce)
};

struct Particle {
  float lifetime = 1, remaining = 1;       // seconds
  Vec3 place{0, 0, 0}, velocity{0, 0, 0};  // in the world, or relative to the object
  float size = 1, angle = 0, spin = 0;
  Color color;
  int sprite = 0;
  float Age() const { return 1 - remaining / lifetime; }  // 0..1
};

class ParticleEffect : public ParticleFields {
 public:
  virtual ~ParticleEffect() = default;
  // Each also for the effects on objects below, unless told otherwise.
  void Play(bool withChildren = true);         // from the beginning; living particles stay
  void Stop(bool withChildren = true);         // no new ones; the living end in their time
  void Clear(bool withChildren = true);        // away with all living ones
  bool IsPlaying() const { return playing_; }  // whether new ones still come
  int Count() const { return int(particles_.size()); }
  const std::vector<Particle>& Live() const { return particles_; }  // the oldest first
  void Advance(float seconds);

 protected:
  virtual Object& Owner() const = 0;
  virtual float Unit() const { return 1; }  // length of a unit in the object's own space
  void Start();
  void End();
  void DrawParticles(DrawList& list, const Color& tint) const;
  Box3 ParticleBounds() const;

 private:
  void Move(Particle& particle, float seconds) const;
  void BounceOffFloor(Particle& particle) const;
  void EmitAlong(float seconds);
  int BurstsBetween(float from, float to) const;
  void Emit(int count, const Vec3& from, const Vec3& to);
  Particle Born() const;
  float Scale() const;  // of lengths, from units to where the particles move

  std::vector<Particle> particles_;
  bool playing_ = false, wasPlayed_ = false;
  float time_ = 0, owed_ = 0;  // since the start; parts of particles that are still to come
  Vec3 lastPlace_{0, 0, 0};
};

class Particles : public Renderer, public ParticleEffect {
 public:
  MORE_FIELDS(ParticleFields, sortingLayer, order, mask)
  Box3 Bounds() const override { return ParticleBounds(); }
  void Draw(DrawList& list) override;
  void OnEnabled() override { Start(); }
  void OnDisabled() override { End(); }

 protected:
  Object& Owner() const override { return object(); }
};

class InterfaceParticles : public Graphic, public ParticleEffect {
 public:
  InterfaceParticles() { catchesHits = false; }
  MORE_FIELDS(ParticleFields, color)
  void Build(DrawList& list) override;
  void OnEnabled() override { Start(); }
  void OnDisabled() override { End(); }

 protected:
  Object& Owner() const override { return object(); }
  float Unit() const override { return kPixelsPerUnit; }
};

}  // namespace engine
