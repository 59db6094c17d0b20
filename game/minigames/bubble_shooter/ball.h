#pragma once
// Ball: yarn that the cat throws. It waits in the paw, flies, and is out of play when it has fallen out of the picture or lies still.
// While the power-up lasts it is a big one.

#include "game/core/life/tween_animator.h"
#include "game/core/words.h"

namespace MiniGames::BubbleShooter {

class Ball : public Component {
 public:
  static constexpr float LOWEST = -20, LONGEST_REST = 2;  // seconds
  static constexpr int COMBO_FOR_POWER_UP = 5;
  struct Material {
    float bounce = 0, friction = 0.2f;
    FIELDS(bounce, friction)
  };

  Ref<TweenAnimator> visualAnimator;
  Ref<Object> picture, bigPicture;
  Ref<SpriteRenderer> yarn;
  Ref<AudioSource> pops;
  std::vector<Asset<Sprite>> colours;  // each ball has one of them
  float bigBallScaleModifier = 2, bigBallDuration = 5;
  Material ballMaterial, bigBallMaterial;
  float maxVelocity = 25;
  FIELDS(NEEDED(visualAnimator), picture, bigPicture, yarn, pops, colours, bigBallScaleModifier, bigBallDuration, ballMaterial,
         bigBallMaterial, maxVelocity)

  void OnCreated() override;
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnContactBegin2D(const engine::Contact2D& contact) override;
  void OnTriggerEnter2D(engine::Collider2D& other) override;

  void Appear();
  void ShowAt(Vec3 place);  // what one sees of it
  void Throw(Object* parent);
  void Pause();
  void Unpause();
  void IncreaseCombo() { ++combo_; }
  void PlayPop();  // of a fruit; each one sounds a little higher than the last
  int GetCombo() const { return combo_; }
  void SetForce(float x, float y) { throwForce_ = {x, y}; }
  bool GetThrown() const { return thrown_; }
  bool IsBig() const { return isBigBall_; }

 private:
  void Leave();
  void GrowBig();
  void ShrinkBack();
  void Wear(const Material& material);

  Ref<engine::Body2D> body_;
  Ref<engine::Collider2D> collider_;
  Vec3 initialScale_{1, 1, 1};
  Vec2 throwForce_{0, 0}, prevVelocity_{0, 0};
  float prevAngularVelocity_ = 0, initialGravityScale_ = 1, restTime_ = 0;
  bool thrown_ = false, isBigBall_ = false;
  int combo_ = 0;  // fruits that it has hit
};

}  // namespace MiniGames::BubbleShooter
