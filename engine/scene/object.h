#pragma once
// Object: a node of the scene tree. It has a name (names are data: they form save keys), a tag, a layer,
// its own active switch, a place in space, and components. A scene owns its objects, an object owns its
// components and children; everybody else holds a Ref.
//
// What is given as a pointer may be none, here and everywhere else, so whoever gets it asks: content may lack
// the child, the component or the template. What is always there is given as a reference.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Scene;
class Rectangle;

class Object final : public Tracked {
 public:
  // A new, active object. Without a parent it belongs to the active scene.
  static Object& Create(std::string name, Object* parent = nullptr);
  // A copy of a live object with everything below it: current field values, references inside the copied
  // tree point into the copy, others stay.
  static Object& Clone(const Object& original, Object* parent = nullptr);
  // At the end of the frame. From the call on every Ref to it, its children and its components reads as none;
  // OnDisabled and OnEnded still run, once. Harmless when repeated.
  void Destroy();
  void DestroyNow();
  static void Destroy(Component& component);

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  int Layer() const { return layer_; }  // 0..31, named in engine/scene/layers.h
  void SetLayer(int layer, bool withChildren = false);
  engine::Scene& Scene() const;

  // Own switch; hooks run inside the call. Under an inactive parent only the switch changes.
  void SetActive(bool active);
  bool IsActive() const { return active_; }            // own switch
  bool IsActiveInHierarchy() const { return shown_; }  // own switch and every parent's

  // --- tree ------------------------------------------------------------------------------------
  Object* Parent() const { return parent_; }
  void SetParent(Object* parent, bool keepWorldPlace = true);
  int ChildCount() const { return static_cast<int>(children_.size()); }
  Object& Child(int index) const { return *children_.at(index); }
  std::vector<Ref<Object>> Children() const;  // a snapshot, safe to walk while things change
  Object* Find(std::string_view path) const;  // direct child by name, or "child/grandchild"
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void MoveToFirst() { SetSiblingIndex(0); }
  void MoveToLast();
  bool IsInside(const Object& other) const;  // itself or somewhere below it
  void KeepAcrossScenes();                   // to the root of the persistent scene
  bool IsKeptAcrossScenes() const;

  // --- place -----------------------------------------------------------------------------------
  Vec3 Position() const;
  void SetPosition(Vec3 world);
  Vec3 LocalPosition() const { return position_; }
  void SetLocalPosition(Vec3 local);
  Quat Rotation() const;
  void SetRotation(const Quat& world);
  Quat LocalRotation() const { return rotation_; }
  void SetLocalRotation(const Quat& local);
  Vec3 Euler() const { return ToEuler(Rotation()); }  // degrees, 0..360
  void SetEuler(Vec3 degrees) { SetRotation(FromEuler(degrees)); }
  Vec3 LocalEuler() const { return ToEuler(rotation_); }
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  Vec3 LocalScale() const { return scale_; }
  void SetLocalScale(Vec3 scale);
  Vec3 WorldScale() const;
  const Mat4& WorldMatrix() const;
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;
  unsigned PlaceVersion() const;                               // changes whenever the world place does
  engine::Rectangle* Rectangle() const { return rectangle_; }  // set for interface elements

  // --- components ------------------------------------------------------------------------------
  template <class T>
  T& Add();  // runs OnCreated and OnEnabled inside the call
  Component& Add(const ComponentType& type);
  template <class T>
  T* Get() const;
  template <class T>
  T* GetInChildren(bool hidden = false) const;  // itself first, then depth first
  template <class T>
  T* GetInParents() const;  // itself first
  template <class T>
  std::vector<T*> GetAll() const;  // on this object
  template <class T>
  std::vector<T*> GetAllInChildren(bool hidden = false) const;
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

  ~Object();

 private:
  friend class engine::Scene;
  friend class SceneCore;
  friend class engine::Rectangle;
  Object();
  // What was destroyed is no longer found, except by the last hooks of an object that is destroyed as a whole.
  bool Offers(const Tracked& part) const { return part.IsAlive() || !IsAlive(); }
  template <class T, class Found>
  bool EachBelow(bool hidden, Found&& found) const;
  void PlaceChanged();
  void KeepWorldPlace(Vec3 position, const Quat& rotation, const Mat4& world);  // after the parent changed

  std::string name_, tag_;
  int layer_ = 0;
  bool active_ = true, shown_ = false, ended_ = false;
  Object* parent_ = nullptr;
  engine::Scene* scene_ = nullptr;  // set on roots
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  engine::Rectangle* rectangle_ = nullptr;
  Vec3 position_{0, 0, 0}, scale_{1, 1, 1};
  Quat rotation_{1, 0, 0, 0};
  mutable Mat4 world_{1};
  mutable bool worldStale_ = true;
  mutable unsigned placeVersion_ = 1;
};

// Registered type of a class; see engine/scene/registry.h.
template <class T>
const ComponentType& TypeOf();

template <class T>
T& Object::Add() {
  return static_cast<T&>(Add(TypeOf<T>()));
}
template <class T>
T* Object::Get() const {
  for (auto& c : components_)
    if (Offers(*c))
      if (auto* found = dynamic_cast<T*>(c.get())) return found;
  return nullptr;
}
template <class T>
T* Object::GetInParents() const {
  for (auto* at = this; at; at = at->parent_)
    if (T* found = at->Get<T>()) return found;
  return nullptr;
}
template <class T>
std::vector<T*> Object::GetAll() const {
  std::vector<T*> all;
  for (auto& c : components_)
    if (Offers(*c))
      if (auto* found = dynamic_cast<T*>(c.get())) all.push_back(found);
  return all;
}
template <class T, class Found>
bool Object::EachBelow(bool hidden, Found&& found) const {
  if (!hidden && !active_) return false;
  for (auto& c : components_)
    if (Offers(*c))
      if (auto* one = dynamic_cast<T*>(c.get()); one && found(one)) return true;
  for (auto& child : children_)
    if (Offers(*child) && child->EachBelow<T>(hidden, found)) return true;
  return false;
}
template <class T>
T* Object::GetInChildren(bool hidden) const {
  T* first = nullptr;
  EachBelow<T>(hidden, [&](T* one) { return first = one, true; });
  return first;
}
template <class T>
std::vector<T*> Object::GetAllInChildren(bool hidden) const {
  std::vector<T*> all;
  EachBelow<T>(hidden, [&](T* one) { return all.push_back(one), false; });
  return all;
}
template <class T>
T* Component::Get() const {
  return object_->Get<T>();
}

// For what a scene may leave out.
inline void SetActive(const Ref<Object>& object, bool active) {
  if (object) object->SetActive(active);
}

}  // namespace engine
