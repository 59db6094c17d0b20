#pragma once
// Records and content as JSON, by their described fields: declared order, enumerations as whole numbers
// when written (names are accepted when read), missing keys keep defaults, unknown ones are ignored.
//
//   std::string text = ToJsonText(player);
//   bool fine = FromJsonText(text, player);

#include <array>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "engine/base/text.h"

namespace engine {

// An object's fields in their order. The library's own map copies all values whenever it grows, as its keys can't be
// moved; most of what reading content took went there.
template <class Key, class Value, class Less = std::less<Key>, class Allocator = std::allocator<std::pair<const Key, Value>>>
struct JsonFields : nlohmann::ordered_map<Key, Value, Less, Allocator> {
  using Map = nlohmann::ordered_map<Key, Value, Less, Allocator>;
  using Map::Map;
  using Map::operator[];
  template <class Name>
  auto emplace(Name&& name, Value&& value) {
    MakeRoomFor(name);
    return Map::emplace(std::forward<Name>(name), std::move(value));
  }
  template <class Name>
  Value& operator[](Name&& name) {
    MakeRoomFor(name);
    return Map::operator[](std::forward<Name>(name));
  }

 private:
  template <class Name>
  void MakeRoomFor(const Name& name) {
    if (this->size() < this->capacity() || this->find(name) != this->end()) return;
    Map larger;
    larger.reserve(std::max<std::size_t>(4, 2 * this->size()));
    for (auto& [name, value] : *this) larger.emplace_back(name, std::move(value));
    this->swap(larger);
  }
};
using Json = nlohmann::basic_json<JsonFields>;

// What reading needs beside the text: where problems go. Content reading extends it (scene/content.h).
class ReadContext {
 public:
  virtual ~ReadContext() = default;
  // One problem; `where` names the field that was being read.
  virtual void Problem(const std::string& text) {}
  std::vector<std::string> where;
  void EnterPlace(std::size_t index);  // in a list
  std::string Where() const;           // ".clips[2].name"
  // In content an unknown field is a typing error; in saves it comes from another version.
  virtual bool WantsUnknownFields() const { return false; }
  virtual void UnknownField(const std::string& name);
  // Whether all that is needed has to be there: a template that others complete may leave it open.
  virtual bool WantsNeededFields() const { return false; }
};
// Content that people write: problems are logged with file and field.
class FileContext : public ReadContext {
 public:
  explicit FileContext(std::string file) : file_(std::move(file)) {}
  void Problem(const std::string& text) override;
  bool WantsUnknownFields() const override { return true; }
  bool WantsNeededFields() const override { return true; }

 private:
  std::string file_;
};

// How one type is written and read. Specialise it for a type of your own; described types have it already.
template <class T>
struct JsonForm;

template <class T>
void WriteJson(Json& out, const T& value) {
  JsonForm<T>::Write(out, value);
}
template <class T>
void ReadJson(const Json& in, T& value, ReadContext& context) {
  JsonForm<T>::Read(in, value, context);
}

// Parses text that may hold comments; an unreadable one gives a discarded value and a problem with its place.
Json ParseJson(std::string_view text, std::string* problem = nullptr);
// Of a key that stands twice in one object only one value counts. A line for each such slip, for those who check what people wrote.
std::vector<std::string> KeysTwice(const std::string& text);
// What strangers send: nothing that nests so deeply that writing or copying it would need more room than a thread has.
Json ParseForeignJson(std::string_view text);

std::string TextOf(const Json& json, int indent = -1);
template <class T>
std::string ToJsonText(const T& record, int indent = -1) {
  Json json;
  WriteJson(json, record);
  return TextOf(json, indent);
}
template <class T>
bool FromJsonText(std::string_view text, T& record) {
  const Json json = ParseJson(text);
  if (json.is_discarded()) return false;
  ReadContext context;
  ReadJson(json, record, context);
  return true;
}

// What reading is for any type; only the last step knows the field's own. Compilers make the templates below for
// thousands of fields, so they hold as little as can be.
class FieldReader {
 public:
  using Alias = std::pair<std::string_view, std::string_view>;
  using Form = void (*)(const Json&, void* field, ReadContext&);
  FieldReader(const Json& in, ReadContext& context, std::span<const Alias> aliases = {}) : in_(in), context_(context), aliases_(aliases) {}
  bool HasFields() const;
  void Read(const char* name, bool isNeeded, void* field, Form form);
  void ReportUnknown() const;

 private:
  const Json& in_;
  ReadContext& context_;
  std::span<const Alias> aliases_;
  std::vector<std::string_view> known_;
};
template <class T>
void ReadInto(const Json& in, void* field, ReadContext& context) {
  ReadJson(in, *static_cast<T*>(field), context);
}
void ReportUnknownValue(const Json& in, std::string_view type, ReadContext& context);

// Reads every described field that `in` has; aliases name fields of older data.
template <Described T>
void ReadFields(const Json& in, T& target, ReadContext& context) {
  std::span<const FieldReader::Alias> aliases;
  if constexpr (requires { T::fieldAliases; }) aliases = T::fieldAliases;
  FieldReader reader(in, context, aliases);
  if (!reader.HasFields()) return;
  T::EachField(target, [&]<class Name, class Field>(Name name, Field& field) {
    reader.Read(name, std::is_same_v<Name, NeededField>, &field, &ReadInto<Field>);
  });
  reader.ReportUnknown();
}

template <Described T>
struct JsonForm<T> {
  static void Write(Json& out, const T& value) {
    out = Json::object();
    T::EachField(value, [&](const char* name, const auto& field) { WriteJson(out[name], field); });
  }
  static void Read(const Json& in, T& value, ReadContext& context) { ReadFields(in, value, context); }
};

template <>
struct JsonForm<bool> {
  static void Write(Json& out, bool value) { out = value; }
  static void Read(const Json& in, bool& value, ReadContext& context);
};
template <class T>
requires std::is_arithmetic_v<T>
struct JsonForm<T> {
  static void Write(Json& out, T value) {
    if constexpr (std::is_same_v<T, float>) out = ShortestDouble(value);
    else out = value;
  }
  static void Read(const Json& in, T& value, ReadContext& context) {
    if (!in.is_number()) return context.Problem("expected a number");
    if constexpr (std::is_integral_v<T>) {
      if (in.is_number_float()) {
        const double number = in.get<double>();
        if (!(number >= -9.2e18 && number <= 9.2e18)) return context.Problem("number out of range");
        value = static_cast<T>(static_cast<long long>(number));
        return;
      }
    }
    value = in.get<T>();
  }
};
template <class T>
requires std::is_enum_v<T>
struct JsonForm<T> {
  static void Write(Json& out, T value) { out = static_cast<int>(value); }
  static void Read(const Json& in, T& value, ReadContext& context) {
    if (in.is_number()) {
      value = static_cast<T>(in.get<int>());
    } else if constexpr (NamedEnum<T>) {
      if (auto named = in.is_string() ? EnumFromName<T>(in.get_ref<const std::string&>()) : std::nullopt) value = *named;
      else ReportUnknownValue(in, QualifiedTypeName<T>(), context);
    } else {
      context.Problem("expected a whole number");
    }
  }
};
template <>
struct JsonForm<std::string> {
  static void Write(Json& out, const std::string& value) { out = value; }
  static void Read(const Json& in, std::string& value, ReadContext& context);
};
template <class T>
struct JsonForm<std::vector<T>> {
  static void Write(Json& out, const std::vector<T>& value) {
    out = Json::array();
    for (const T& one : value) WriteJson(out.emplace_back(), one);
  }
  static void Read(const Json& in, std::vector<T>& value, ReadContext& context) {
    if (!in.is_array()) return context.Problem("expected a list");
    value.clear();
    value.reserve(in.size());  // content links may keep places inside the list
    for (const Json& one : in) {
      T item{};
      value.push_back(std::move(item));
      context.EnterPlace(value.size() - 1);
      if constexpr (std::is_same_v<T, bool>) {
        bool yes = false;
        ReadJson(one, yes, context);
        value.back() = yes;
      } else {
        ReadJson(one, value.back(), context);
      }
      context.where.pop_back();
    }
  }
};
template <class K, class T>
struct JsonForm<std::map<K, T>> {  // an object; keys are texts, whole numbers or names of an enumeration
  static void Write(Json& out, const std::map<K, T>& value) {
    out = Json::object();
    for (auto& [key, one] : value) {
      if constexpr (std::is_same_v<K, std::string>) WriteJson(out[key], one);
      else if constexpr (NamedEnum<K>) WriteJson(out[EnumName(key)], one);
      else WriteJson(out[std::to_string(key)], one);
    }
  }
  static void Read(const Json& in, std::map<K, T>& value, ReadContext& context) {
    if (!in.is_object()) return context.Problem("expected an object");
    value.clear();
    for (auto& [key, one] : in.items()) {
      context.where.push_back(key);
      if constexpr (std::is_same_v<K, std::string>) {
        ReadJson(one, value[key], context);
      } else if constexpr (NamedEnum<K>) {
        if (auto named = EnumFromName<K>(key)) ReadJson(one, value[*named], context);
        else context.Problem("unknown name");
      } else {
        ReadJson(one, value[static_cast<K>(std::strtoll(key.c_str(), nullptr, 10))], context);
      }
      context.where.pop_back();
    }
  }
};
template <class T>
struct JsonForm<std::optional<T>> {
  static void Write(Json& out, const std::optional<T>& value) {
    if (value) WriteJson(out, *value);
    else out = nullptr;
  }
  static void Read(const Json& in, std::optional<T>& value, ReadContext& context) {
    if (in.is_null()) value.reset();
    else ReadJson(in, value.emplace(), context);
  }
};
template <int N, class V>
struct JsonVector {  // [x, y, z]; one number alone stands for all
  static void Write(Json& out, const V& value) {
    out = Json::array();
    for (int i = 0; i < N; ++i) out.push_back(ShortestDouble(value[i]));
  }
  static void Read(const Json& in, V& value, ReadContext& context) {
    if (in.is_number()) {
      value = V(in.get<float>());
    } else if (in.is_array() && in.size() <= N) {
      for (int i = 0; i < static_cast<int>(in.size()); ++i)
        if (in[i].is_number()) value[i] = in[i].get<float>();
        else context.Problem("expected numbers");
    } else {
      context.Problem("expected a list of " + std::to_string(N) + " numbers");
    }
  }
};
template <>
struct JsonForm<Vec2> : JsonVector<2, Vec2> {};
template <>
struct JsonForm<Vec3> : JsonVector<3, Vec3> {};
template <>
struct JsonForm<Vec4> : JsonVector<4, Vec4> {};
template <>
struct JsonForm<Color> {  // "#rrggbb", "#rrggbbaa" or [r, g, b, a] from 0 to 1
  static void Write(Json& out, const Color& c) {
    out = Json::array({ShortestDouble(c.r), ShortestDouble(c.g), ShortestDouble(c.b), ShortestDouble(c.a)});
  }
  static void Read(const Json& in, Color& value, ReadContext& context);
};
template <>
struct JsonForm<Json> {  // anything, kept as it is
  static void Write(Json& out, const Json& value) { out = value; }
  static void Read(const Json& in, Json& value, ReadContext&) { value = in; }
};

// What nearly every file reads is made once, in json.cpp.
extern template struct JsonForm<int>;
extern template struct JsonForm<float>;
extern template struct JsonForm<std::vector<std::string>>;
extern template struct JsonVector<2, Vec2>;
extern template struct JsonVector<3, Vec3>;
extern template struct JsonVector<4, Vec4>;

}  // namespace engine
