#pragma once
// Asset<T>: something that content names and many share: a picture, a sound, a skeleton, a table. It is
// loaded when first used and kept while anybody holds it.
//
//   Asset<Sprite> picture{"room/ball"};         if (picture) size = picture->Size();
//
// T offers `static std::shared_ptr<const T> Load(const std::string& name)`, which logs and gives none for an
// unknown name. Table<T> does the same for described records in content/tables/<type>/<name>.json.

#include <memory>
#include <string>

#include "engine/base/json.h"

namespace engine {

template <class T>
class Asset {
 public:
  Asset() = default;
  explicit Asset(std::string name) : name_(std::move(name)) {}
  Asset(std::shared_ptr<const T> value, std::string name = {}) : name_(std::move(name)), value_(std::move(value)), looked_(true) {}

  const std::string& Name() const { return name_; }
  const T* get() const {
    if (!looked_) {
      looked_ = true;
      if (!name_.empty()) value_ = T::Load(name_);
    }
    return value_.get();
  }
  const std::shared_ptr<const T>& Share() const { return get(), value_; }
  explicit operator bool() const { return get() != nullptr; }
  const T* operator->() const { return get(); }
  const T& operator*() const { return *get(); }
  friend bool operator==(const Asset& a, const Asset& b) { return a.name_ == b.name_ && (!a.name_.empty() || a.value_ == b.value_); }

 private:
  std::string name_;
  mutable std::shared_ptr<const T> value_;
  mutable bool looked_ = false;
};

template <class T>
struct JsonForm<Asset<T>> {
  static void Write(Json& out, const Asset<T>& value) { out = value.Name(); }
  static void Read(const Json& in, Asset<T>& value, ReadContext& context) {
    if (in.is_null()) return void(value = {});
    if (!in.is_string()) return context.Problem("expected a name");
    value = Asset<T>(in.get<std::string>());
    if (!in.get_ref<const std::string&>().empty() && !value)
      context.Problem("there is no " + std::string(TypeName<T>()) + " named " + in.dump());
  }
};

// Reads content/tables/<type>/<name>.json; none and a log line when it is missing or damaged.
bool ReadTableText(std::string_view type, const std::string& name, Json& out);

// Every type of table that the program can use, for the check of all content.
struct TableTypes {
  using Load = bool (*)(const std::string& name);
  static bool Add(std::string_view type, Load load);
  static const std::map<std::string, Load, std::less<>>& All();
};

template <class T>
struct TableRecord : T {
  static std::shared_ptr<const TableRecord> Load(const std::string& name) {
    static_cast<void>(&isKnown);  // used here, it exists from program start on
    Json json;
    if (!ReadTableText(TypeName<T>(), name, json)) return nullptr;
    auto table = std::make_shared<TableRecord>();
    FileContext context("tables/" + std::string(TypeName<T>()) + "/" + name + ".json");
    ReadJson(json, static_cast<T&>(*table), context);
    return table;
  }

 private:
  static inline const bool isKnown = TableTypes::Add(TypeName<T>(), [](const std::string& name) { return Load(name) != nullptr; });
};
template <class T>
using Table = Asset<TableRecord<T>>;

}  // namespace engine
