/*
 * Brings a fruit that was hit into the nearest basket and keeps the basket's animation in step.
 * Catch starts the flight, Land puts the fruit inside, and coming_ counts those still in the air,
 * so the basket dozes again only when none is left.
 */
#include "game/minigames/bubble_shooter/basket.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(Basket);

void Basket::CatchInNearest(Object& fruit) {
  Basket* nearest = nullptr;
  const auto distance = [&](const Basket& basket) { return glm::distance(basket.object().Position(), fruit.Position()); };
  for (Basket* basket : engine::Scenes::Active().GetAll<Basket>())
    if (!nearest || distance(*basket) < distance(*nearest)) nearest = basket;
  if (nearest) nearest->Catch(fruit);
  else fruit.Destroy();
}

void Basket::Doze() { animations->SetAnimation("idle", 0).SetLoop(); }

void Basket::Catch(Object& fruit) {
  ++coming_;
  animations->SetAnimation("look", 0).SetLoop();
  const Vec3 from = fruit.Position();
  const float turns = from.x < object().Position().x ? -360.0f : 360.0f;
  Tweens::RotateEuler(fruit, {0, 0, turns}, flightTime);
  // The curve's height is added to a straight line whose end is read anew at each step, so the
  // fruit still arrives if the basket moves.
  Tweens::Value(fruit, 0.0f, 1.0f, flightTime,
                [this, &fruit, from](float part) { fruit.SetPosition(Lerp(from, inside->Position(), part) + Vec3(0, flight.At(part), 0)); })
      .For(*this)
      .OnComplete([this, &fruit] { Land(fruit); });
}

void Basket::Land(Object& fruit) {
  fruit.SetParent(inside.get());
  if (auto* picture = fruit.Get<SpriteRenderer>()) picture->order = orderInside;
  // The places go round 0, 1, 2: left at -0.42, middle and a little higher, right at 0.42. The
  // fourth fruit gets place 0 again, where the first one lay.
  const int place = caught_++ % MOST_FRUITS;
  if (inside->ChildCount() > MOST_FRUITS) inside->Child(0).Destroy();
  fruit.SetLocalPosition({0.42f * static_cast<float>(place - 1), place == 1 ? 0.4f : 0.3f, 0});
  fruit.SetLocalEuler({0, 0, 14.0f * static_cast<float>(1 - place)});
  --coming_;
  animations->StopAnimationOnTrack(0);
  animations->SetAnimation("land", 0).SetOnComplete(*this, [this](auto&) {
    if (coming_ == 0) Doze();
    else animations->SetAnimation("look", 0).SetLoop();
  });
}

}  // namespace MiniGames::BubbleShooter
