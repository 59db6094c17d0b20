#pragma once
// A type describes its saved or authored fields once, in order, beside their declaration:
//
//   struct Player {
//     int coins = 0;
//     std::vector<std::string> owned;
//     FIELDS(coins, owned)
//   };
//
// That one line serves saves, scene files, tables, remote records, cloning and the developer tools.
// A derived type continues its base's list with MORE_FIELDS(Base, ...). A field that older data knows
// under another name says so with FIELD_ALIASES({"old_name", "field"}, ...). A list may have about 300 fields.
//
// What the code uses without asking for it first is marked: FIELDS(NEEDED(door), bell). The check of all content then
// names every object that leaves it out.

#include <string_view>
#include <utility>

#define ENGINE_JOIN2(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_EACH(first, ...)                                            \
  ENGINE_PICK(ENGINE_MARKED_##first, visit(#first, self.first), ) \
  __VA_OPT__(ENGINE_AGAIN ENGINE_PARENS(__VA_ARGS__))
#define ENGINE_AGAIN() ENGINE_EACH
// A marked name brings a visit of its own, which comes before the plain one.
#define ENGINE_MARKED_NEEDED(name) , visit(::engine::NeededField{#name}, self.name)
#define ENGINE_PICK(...) ENGINE_SECOND(__VA_ARGS__)
#define ENGINE_SECOND(first, second, ...) second;

#define FIELDS(...)                                     \
  template <class Self, class Visit>                    \
  static void EachField(Self& self, Visit&& visit) {    \
    __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH(__VA_ARGS__))) \
  }
#define MORE_FIELDS(Base, ...)                          \
  template <class Self, class Visit>                    \
  static void EachField(Self& self, Visit&& visit) {    \
    Base::EachField(self, visit);                       \
    __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH(__VA_ARGS__))) \
  }
#define FIELD_ALIASES(...) static constexpr std::pair<std::string_view, std::string_view> fieldAliases[] = {__VA_ARGS__};

namespace engine {

// The name of a field that was marked; to most visitors a name like any other.
struct NeededField {
  const char* name;
  operator const char*() const { return name; }
};

struct AnyVisit {
  void operator()(const char*, auto&) const {}
};
template <class T>
concept Described = requires(T& t) {
  T::EachField(t, AnyVisit{});
};

constexpr std::string_view TypeIn(std::string_view text) {  // "... [T = a::b::Name]"
  text.remove_prefix(text.find("T = ") + 4);
  text = text.substr(0, text.find_first_of(";]"));
  if (const auto angle = text.find('<'); angle != text.npos) text = text.substr(0, angle);
  if (text.starts_with("engine::")) text.remove_prefix(8);
  return text;
}
// The name of a type with its namespaces, but without the engine's own: "Match2::LevelManager", "Button".
template <class T>
constexpr std::string_view QualifiedTypeName() {
  constexpr std::string_view name = TypeIn(__PRETTY_FUNCTION__);
  return name;
}

// The short name of a type, without namespaces: "PetData" for Pet::PetData.
template <class T>
constexpr std::string_view TypeName() {
  constexpr std::string_view name = QualifiedTypeName<T>();
  return name.substr(name.rfind(':') + 1);  // all of it without a colon
}

}  // namespace engine
