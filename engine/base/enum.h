#pragma once
// Enumerations whose names are data: save keys, skins, sounds and content are written with them.
//
//   NAMED_ENUM(Scenes, Quillon_Intro = 0, DogRoom = 1, Match2 = 2)      // in a namespace
//   NAMED_ENUM_IN_CLASS(State, Dragged = 0, Idling, Roaming)            // inside a class
//
// Values are whole numbers or left out (one more than the one before).

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#define NAMED_ENUM(Type, ...)            \
  enum class Type : int { __VA_ARGS__ }; \
  inline constexpr const char* EnumText(Type) { return #__VA_ARGS__; }
#define NAMED_ENUM_IN_CLASS(Type, ...)   \
  enum class Type : int { __VA_ARGS__ }; \
  friend constexpr const char* EnumText(Type) { return #__VA_ARGS__; }

namespace engine {

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
  { EnumText(e) } -> std::convertible_to<const char*>;
};

using EnumTable = std::vector<std::pair<int, std::string>>;
EnumTable ReadEnumText(const char* text);

// All values with their names, in declared order; made once.
template <NamedEnum E>
const EnumTable& EnumEntries() {
  static const EnumTable table = ReadEnumText(EnumText(E{}));
  return table;
}
// The name, or the number as text for a value without one.
template <NamedEnum E>
const std::string& EnumName(E value) {
  for (auto& [number, name] : EnumEntries<E>())
    if (number == static_cast<int>(value)) return name;
  static thread_local std::string other;
  return other = std::to_string(static_cast<int>(value));
}
template <NamedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
  for (auto& [number, known] : EnumEntries<E>())
    if (known == name) return static_cast<E>(number);
  return std::nullopt;
}

}  // namespace engine
