// Where objects are. A world matrix is made when somebody asks for it and kept until the object or a parent
// moves.
#include "engine/scene/object.h"
#include "engine/scene/rectangle.h"

namespace engine {
namespace {

float SafeDivide(float value, float by) { return by == 0 ? 0 : value / by; }

// A turn as it looks inside a mirrored parent: around mirrored axes it goes the other way.
Quat Mirrored(const Quat& turn, Vec3 scale) {
  const float x = Sign(scale.x), y = Sign(scale.y), z = Sign(scale.z);
  return Quat(turn.w, turn.x * y * z, turn.y * x * z, turn.z * x * y);
}

}  // namespace

// Whatever hangs below something stale is stale itself, so the walk down can stop there.
void Object::PlaceChanged() {
  if (worldStale_) return;
  worldStale_ = true;
  for (auto& child : children_) child->PlaceChanged();
}

const Mat4& Object::WorldMatrix() const {
  if (!worldStale_) return world_;
  const glm::mat3 turn = glm::mat3_cast(rotation_);
  const Mat4 local(Vec4(turn[0] * scale_.x, 0), Vec4(turn[1] * scale_.y, 0), Vec4(turn[2] * scale_.z, 0), Vec4(position_, 1));
  world_ = parent_ ? parent_->WorldMatrix() * local : local;
  worldStale_ = false;
  ++placeVersion_;
  return world_;
}

unsigned Object::PlaceVersion() const {
  WorldMatrix();
  return placeVersion_;
}

Vec3 Object::Position() const { return parent_ ? Vec3(WorldMatrix()[3]) : position_; }
void Object::SetPosition(Vec3 world) { SetLocalPosition(parent_ ? parent_->ToLocal(world) : world); }
void Object::SetLocalPosition(Vec3 local) {
  if (local != position_) {
    position_ = local;
    PlaceChanged();
  }
  if (rectangle_) rectangle_->FollowObject();
}

Quat Object::Rotation() const {
  Quat turn = rotation_;
  for (const Object* at = parent_; at; at = at->parent_) turn = at->rotation_ * Mirrored(turn, at->scale_);
  return turn;
}
void Object::SetRotation(const Quat& world) {
  const auto intoParent = [](auto& self, const Object* parent, const Quat& turn) -> Quat {
    if (!parent) return turn;
    return Mirrored(glm::conjugate(parent->rotation_) * self(self, parent->parent_, turn), parent->scale_);
  };
  SetLocalRotation(intoParent(intoParent, parent_, world));
}
void Object::SetLocalRotation(const Quat& local) {
  if (local == rotation_) return;
  rotation_ = glm::normalize(local);
  PlaceChanged();
}

void Object::SetLocalScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  PlaceChanged();
}
Vec3 Object::WorldScale() const {
  const glm::mat3 turn = glm::mat3_cast(Rotation()), world(WorldMatrix());
  return {glm::dot(turn[0], world[0]), glm::dot(turn[1], world[1]), glm::dot(turn[2], world[2])};
}

Vec3 Object::ToWorld(Vec3 local) const { return Vec3(WorldMatrix() * Vec4(local, 1)); }

// Step by step and not by an inverse matrix: exact for plain moves, and sound where something is scaled to
// nothing.
Vec3 Object::ToLocal(Vec3 world) const {
  const Vec3 outside = (parent_ ? parent_->ToLocal(world) : world) - position_;
  const Vec3 turned = rotation_ == Quat(1, 0, 0, 0) ? outside : glm::conjugate(rotation_) * outside;
  return {SafeDivide(turned.x, scale_.x), SafeDivide(turned.y, scale_.y), SafeDivide(turned.z, scale_.z)};
}

void Object::KeepWorldPlace(Vec3 position, const Quat& rotation, const Mat4& world) {
  SetPosition(position);
  SetRotation(rotation);
  const glm::mat3 outer = parent_ ? glm::mat3(parent_->WorldMatrix()) : glm::mat3(1);
  if (std::abs(glm::determinant(outer)) < 1e-12f) return;  // nothing keeps its size inside something without any
  const glm::mat3 turn = glm::mat3_cast(rotation_), shape = glm::inverse(outer) * glm::mat3(world);
  const Vec3 scale(glm::dot(turn[0], shape[0]), glm::dot(turn[1], shape[1]), glm::dot(turn[2], shape[2]));
  // Rounding must not add up in something that changes hands all day.
  if (glm::any(glm::greaterThan(glm::abs(scale - scale_), glm::abs(scale_) * 1e-5f))) SetLocalScale(scale);
}

}  // namespace engine
