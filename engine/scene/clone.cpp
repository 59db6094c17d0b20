/*
 * Duplicates an object with its children and components in two passes. The first builds the new
 * tree and records which copy belongs to which original; the second fills component fields and
 * uses those records to redirect references. A reference that leads outside the copied tree keeps
 * its target.
 */
#include "engine/scene/core.h"
#include "engine/scene/registry.h"

namespace engine {

// CopyFields has already assigned the source's value, so without a copy the outside or empty
// reference simply stays.
void CloneMap::Remap(const Ref<Object>& from, Ref<Object>& to) {
  if (Object* copy = CopyOf(from.get())) to = copy;
}

// Copies a live tree: first all objects and components, then their fields, so that every inner reference
// finds its copy.
class Cloner : public CloneMap {
 public:
  Object& Copy(const Object& original, Object* parent) {
    Object& copy = CopyObject(original, parent);
    for (auto& [from, to] : parts_) {
      // Remapped signals add their listeners under this owner, so it must be set before the fields
      // are copied.
      owner_ = to;
      if (from->Type().copy) from->Type().copy(*from, *to, *this);
    }
    return copy;
  }

 private:
  Object& CopyObject(const Object& original, Object* parent) {
    Object& copy = SceneCore::Make(original.Name(), parent);
    objects_[&original] = &copy;
    if (!root_) root_ = &copy;
    copy.SetTag(original.Tag());
    copy.SetLayer(original.Layer());
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    copy.SetActive(original.IsActive());
    for (auto& component : original.Components()) {
      // A component skipped here gets no map entry, so references to it are not redirected.
      if (!component->IsAlive()) continue;
      Component& part = SceneCore::Attach(copy, component->Type());
      part.SetEnabled(component->IsEnabled());
      parts_.emplace_back(component.get(), &part);
      partOf_[component.get()] = &part;
    }
    // Cloning Bowl into its own child Water makes the new root a child of Water; without the root_
    // test the recursion would copy its own output endlessly.
    for (int i = 0; i < original.ChildCount(); ++i)
      if (const Object& child = original.Child(i); child.IsAlive() && &child != root_)
        CopyObject(child, &copy);
    return copy;
  }

  Object* CopyOf(const Object* original) override {
    const auto found = objects_.find(original);
    return found == objects_.end() ? nullptr : found->second;
  }
  Component* CopyOf(const Component* original) override {
    const auto found = partOf_.find(original);
    return found == partOf_.end() ? nullptr : found->second;
  }
  // Works on a fresh list because the original's listeners still share the old one; object,
  // component and fixed argument are each redirected separately.
  std::shared_ptr<const Calls> CopyOf(const Calls& calls) override {
    auto copy = std::make_shared<Calls>(calls);
    for (Calls::Call& call : copy->list) {
      if (Object* object = CopyOf(call.object.get())) call.object = object;
      if (Component* component = CopyOf(call.component.get())) call.component = component;
      if (auto* with = std::get_if<Ref<Object>>(&call.with))
        if (Object* object = CopyOf(with->get())) *with = object;
    }
    return copy;
  }

  const Object* root_ = nullptr;  // may have been put inside the original
  std::unordered_map<const Object*, Object*> objects_;
  std::unordered_map<const Component*, Component*> partOf_;
  std::vector<std::pair<const Component*, Component*>> parts_;
};

Object& Object::Clone(const Object& original, Object* parent) {
  Object& copy = Cloner().Copy(original, parent);
  // Must follow Copy, since hooks rely on fields being in place.
  SceneCore::Refresh(copy);
  return copy;
}

}  // namespace engine
