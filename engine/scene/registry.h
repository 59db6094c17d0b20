#pragma once
// The registry: which component classes content may name, and which operations it may call.
//
// A class goes by its name with namespaces, "Match2::LevelManager": the mini-games use the same words for their own
// things. The short name will do while only one class has it.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/scene/content.h"
#include "engine/scene/object.h"

namespace engine {

struct Operation {
  std::string name;
  std::function<void(Component&, const Argument&)> call;
  void (*check)(const Json& with, ReadContext&) = nullptr;  // of one that wants the name of something
};

struct ComponentType {
  std::string name;                                      // with namespaces, see QualifiedTypeName
  unsigned hooks = 0;                                    // Component::Hook bits the class overrides
  int priority = 0;                                      // within one stage (created, enabled, first run, frame): lower runs earlier
  std::function<std::unique_ptr<Component>()> make;      // none for abstract classes
  bool (*fits)(const Component&) = nullptr;              // is it of this class or a derived one
  std::function<void(Component&, ContentReader&)> read;  // authored fields
  std::function<void(const Component& from, Component& to, CloneMap&)> copy;  // for clones
  std::function<void(Component&, ReadContext&)> check;  // what --check-content asks beyond the fields: names that only neighbours know
  std::vector<Operation> operations;
  const Operation* FindOperation(std::string_view name) const;
};

class Registry {
 public:
  // Content may name the class from now on.
  static ComponentType& Add(std::type_index cpp, ComponentType type);
  static const ComponentType* Find(std::string_view name);
  // Why a name that content uses can't be found: unknown, or short for several classes.
  static std::string WhyNot(std::string_view name);
  static std::vector<const ComponentType*> All();
  // Classes need no registration to be added from code: one met first there is described on the spot.
  static const ComponentType& Of(std::type_index cpp, ComponentType (*describe)());
  // An operation of a component by name: its own class's, or one inherited from another registered class.
  static const Operation* FindOperation(const Component& component, std::string_view name);
};

// Calls an operation of a named object with a text; false when there is no such object or operation.
bool CallOperation(std::string_view objectName, std::string_view operation, const std::string& text);

// Which hooks T overrides, found at compile time: the type of &T::OnFrame names the class that declares it. A hook that
// cannot be named from here is a private one of T, so it is overridden too.
template <class T>
constexpr unsigned HooksOf() {
#define ENGINE_HOOK(bit, name, ...) \
  (requires { requires std::is_same_v<decltype(&T::name), void (Component::*)(__VA_ARGS__)>; } ? 0u : unsigned(Component::bit))
  return ENGINE_HOOK(kCreated, OnCreated) | ENGINE_HOOK(kEnabled, OnEnabled) | ENGINE_HOOK(kFirstRun, OnFirstRun) |
         ENGINE_HOOK(kFrame, OnFrame) | ENGINE_HOOK(kLateFrame, OnLateFrame) | ENGINE_HOOK(kPhysicsStep, OnPhysicsStep) |
         ENGINE_HOOK(kDisabled, OnDisabled) | ENGINE_HOOK(kEnded, OnEnded) | ENGINE_HOOK(kAppPaused, OnAppPaused, bool) |
         ENGINE_HOOK(kAppQuit, OnAppQuit) | ENGINE_HOOK(kPointerDown, OnPointerDown, PointerEvent&) |
         ENGINE_HOOK(kPointerUp, OnPointerUp, PointerEvent&) | ENGINE_HOOK(kPointerClick, OnPointerClick, PointerEvent&) |
         ENGINE_HOOK(kPointerEnter, OnPointerEnter, PointerEvent&) | ENGINE_HOOK(kPointerExit, OnPointerExit, PointerEvent&) |
         ENGINE_HOOK(kPotentialDrag, OnPotentialDrag, PointerEvent&) | ENGINE_HOOK(kBeginDrag, OnBeginDrag, PointerEvent&) |
         ENGINE_HOOK(kDrag, OnDrag, PointerEvent&) | ENGINE_HOOK(kEndDrag, OnEndDrag, PointerEvent&) |
         ENGINE_HOOK(kTriggerEnter, OnTriggerEnter, Collider&) | ENGINE_HOOK(kTriggerStay, OnTriggerStay, Collider&) |
         ENGINE_HOOK(kTriggerExit, OnTriggerExit, Collider&) | ENGINE_HOOK(kContactBegin, OnContactBegin, const Contact&) |
         ENGINE_HOOK(kContactEnd, OnContactEnd, const Contact&) | ENGINE_HOOK(kContactBegin2D, OnContactBegin2D, const Contact2D&) |
         ENGINE_HOOK(kContactEnd2D, OnContactEnd2D, const Contact2D&) | ENGINE_HOOK(kDestroying, OnDestroying) |
         ENGINE_HOOK(kTriggerEnter2D, OnTriggerEnter2D, Collider2D&) | ENGINE_HOOK(kTriggerExit2D, OnTriggerExit2D, Collider2D&);
#undef ENGINE_HOOK
}

template <class T>
ComponentType DescribeComponent() {
  ComponentType type;
  type.name = QualifiedTypeName<T>();
  type.hooks = HooksOf<T>();
  type.fits = [](const Component& c) { return dynamic_cast<const T*>(&c) != nullptr; };
  if constexpr (std::is_default_constructible_v<T>) type.make = [] { return std::make_unique<T>(); };
  if constexpr (Described<T>) {
    type.read = [](Component& c, ContentReader& reader) { reader.ReadFields(static_cast<T&>(c)); };
    type.copy = [](const Component& from, Component& to, CloneMap& map) {
      map.CopyFields(static_cast<const T&>(from), static_cast<T&>(to));
    };
  }
  return type;
}

template <class T>
const ComponentType& TypeOf() {
  static const ComponentType& type = Registry::Of(typeid(T), &DescribeComponent<T>);
  return type;
}

// Registers T under its class name and lets operations be added; see REGISTER_COMPONENT.
template <class T>
class Registering {
 public:
  Registering() : type_(Registry::Add(typeid(T), DescribeComponent<T>())) {}
  Registering(Registering&&) = default;
  // An operation that content may bind to an event: no argument, or one.
  template <class R, class C>
  Registering&& Operation(std::string name, R (C::*method)()) && {
    return Put(std::move(name), [method](Component& c, const Argument&) { (static_cast<T&>(c).*method)(); });
  }
  template <class R, class C, class A>
  Registering&& Operation(std::string name, R (C::*method)(A)) && {
    Put(std::move(name), [method](Component& c, const Argument& with) { (static_cast<T&>(c).*method)(ArgumentAs<std::decay_t<A>>(with)); });
    if constexpr (std::is_base_of_v<std::string, std::decay_t<A>> && !std::is_same_v<std::string, std::decay_t<A>>)
      type_.operations.back().check = [](const Json& with, ReadContext& context) {
        std::decay_t<A> name;
        ReadJson(with, name, context);
      };
    return std::move(*this);
  }
  // For everything else: a function that takes the component and the argument.
  Registering&& Operation(std::string name, std::function<void(T&, const Argument&)> call) && {
    return Put(std::move(name), [call](Component& c, const Argument& with) { call(static_cast<T&>(c), with); });
  }
  // Names that can only be checked once all of a scene is read: an animation in a text, say.
  Registering&& Check(void (*check)(T&, ReadContext&)) && {
    type_.check = [check](Component& c, ReadContext& context) { check(static_cast<T&>(c), context); };
    return std::move(*this);
  }
  // Lower runs earlier among the components of a scene; 0 is the default.
  Registering&& Priority(int value) && {
    type_.priority = value;
    return std::move(*this);
  }

 private:
  Registering&& Put(std::string name, std::function<void(Component&, const Argument&)> call) {
    type_.operations.push_back({std::move(name), std::move(call)});
    return std::move(*this);
  }
  ComponentType& type_;
};

// The argument as the operation wants it; numbers convert among each other, anything else becomes T{}.
template <class A>
A ArgumentAs(const Argument& with) {
  if constexpr (std::is_base_of_v<std::string, A>) {
    if (auto* text = std::get_if<std::string>(&with)) return *text;
  } else if constexpr (std::is_same_v<A, Ref<Object>>) {
    if (auto* object = std::get_if<Ref<Object>>(&with)) return *object;
  } else if constexpr (std::is_arithmetic_v<A> || std::is_enum_v<A>) {
    if constexpr (NamedEnum<A>)
      if (auto* name = std::get_if<std::string>(&with)) return EnumFromName<A>(*name).value_or(A{});
    if (auto* whole = std::get_if<long long>(&with)) return static_cast<A>(*whole);
    if (auto* number = std::get_if<double>(&with)) return static_cast<A>(*number);
    if (auto* yes = std::get_if<bool>(&with)) return static_cast<A>(*yes);
  }
  return A{};
}

#define REGISTER_COMPONENT(Class) [[maybe_unused]] static const auto ENGINE_JOIN(registered_, __COUNTER__) = ::engine::Registering<Class>()

}  // namespace engine
