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

const std::string* AssetName(const Json& in, ReadContext& context);  // none, and a problem, for anything but a name
void ReportMissingAsset(const std::string& name, std::string_view type, ReadContext& context);
template <class T>
struct JsonForm<Asset<T>> {
  static void Write(Json& out, const Asset<T>& value) { out = value.Name(); }
  static void Read(const Json& in, Asset<T>& value, ReadContext& context) {
    const std::string* name = AssetName(in, context);
    if (!name) return;
    value = Asset<T>(*name);
    if (!name->empty() && !value) ReportMissingAsset(*name, TypeName<T>(), context);
  }
};

// Reads content/tables/<type>/<name>.json; none and a log line when it is missing or damaged.
bool ReadTable(std::string_view type, const std::string& name, void* record, FieldReader::Form form);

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
    auto table = std::make_shared<TableRecord>();
    if (!ReadTable(TypeName<T>(), name, static_cast<T*>(table.get()), &ReadInto<T>)) return nullptr;
    return table;
  }

 private:
  static inline const bool isKnown = TableTypes::Add(TypeName<T>(), [](const std::string& name) { return Load(name) != nullptr; });
};
template <class T>
using Table = Asset<TableRecord<T>>;

}  // namespace engine
