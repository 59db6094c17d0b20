/*
 * Late in each frame turns the object about z by the way it has moved across the floor.
 */
#include "game/core/life/rotate_according_to_movement.h"

REGISTER_COMPONENT(RotateAccordingToMovement);

void RotateAccordingToMovement::OnLateFrame() {
  if (inShelf_) return;
  const Vec3 at = object().Position(), moved = (prevPos_ - at) * Vec3(1, 0, 1);  // a hop turns nothing
  // Kept up while canRotate_ is off too, or the way made meanwhile would be rolled off in one turn
  // afterwards.
  prevPos_ = at;
  if (!canRotate_) return;
  // One step of 0.1 to the right makes moved.x -0.1, which at speed 100 turns by -10 degrees.
  const float turn = speed * glm::length(moved) * engine::Sign(moved.x);
  if (turn != 0) object().SetLocalEuler(object().LocalEuler() + Vec3(0, 0, turn));
}
