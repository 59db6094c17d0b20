#pragma once
// What lives in the Jumper's sky: clouds and balloons that drift, fish and birds that pass, whatever floats in the air.

#include "game/core/words.h"

namespace Jumper {

// Looks like one of several.
class BackgroundObject : public Component {
 public:
  Ref<engine::Renderer> renderer;  // a picture or a skeleton
  std::vector<Asset<Sprite>> sprites;
  std::vector<std::string> skins;
  Vec2 sizeRange{1, 1};
  bool looksLeft = false;  // in the drawing
  FIELDS(renderer, sprites, skins, sizeRange, looksLeft)
  void OnCreated() override;
  Vec2 Size() const;  // in the world

 protected:
  void Face(bool left);
};

// Floats about its place.
class AirBalloon : public BackgroundObject {
 public:
  float amplitude = 1, frequency = 1;
  MORE_FIELDS(BackgroundObject, amplitude, frequency)
  void OnFirstRun() override;

 private:
  void Drift();
  Vec2 home_{0, 0};
};

// Crosses the view and comes in again on the other side.
class Cloud : public BackgroundObject {
 public:
  Vec2 speedRange{0.2f, 0.5f};
  MORE_FIELDS(BackgroundObject, speedRange)
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  float speed_ = 0, from_ = 0, to_ = 0;
};

// Swims to and fro.
class Fish : public BackgroundObject {
 public:
  float noiseAmplitude = 1, noiseFrequency = 1;
  Vec2 speedRange{0.6f, 1.2f};
  MORE_FIELDS(BackgroundObject, noiseAmplitude, noiseFrequency, speedRange)
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  float speed_ = 0, to_ = 0, home_ = 0, phase_ = 0;
};

// Flies from edge to edge, each time at another height.
class FlyingObject : public BackgroundObject {
 public:
  Vec2 speedRange{2, 4};
  float amplitude = 1;
  bool turns = true;  // along its way
  MORE_FIELDS(BackgroundObject, speedRange, amplitude, turns)
  void OnFirstRun() override;

 private:
  void Fly();
  float speed_ = 0, home_ = 0;
  bool right_ = false;
};

// Dust, bubbles, snow: one field of particles for a whole picture.
class ParticleBackgroundObject : public Component {
 public:
  bool spawnInCenter = false;
  Ref<engine::Particles> particles;
  FIELDS(spawnInCenter, particles)
  void Initialize(float left, float right, float top, float bottom, int amount);
};

}  // namespace Jumper
