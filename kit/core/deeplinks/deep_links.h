#pragma once
// DeepLinkingManager: takes the links with which the system opens the game ("pets://shop/open?count=3&name=Max%20Ruby") to the operation
// that they name. A controller says which links are its own; the query's parameters become its operations' arguments.
//
//   class ShopLinks : public DeepLinkController {
//    public:
//     ShopLinks() : DeepLinkController("pets", "shop") { Route("open", &ShopLinks::Open, {"count", "name"}); }
//     void Open(int count, const std::string& name);
//   };
//
// Only links that the configuration lists as enabled are followed. This game has none, so every link ends here.

#include "engine/engine.h"

namespace Quillon::DeepLinking {

// A link taken apart. Scheme and authority are in lower case, everything else as it was written.
struct Uri {
  std::string scheme, authority, path, query;             // path without slashes at its ends, query with its "?"
  static std::optional<Uri> Parse(std::string_view url);  // none unless absolute
  using Query = std::map<std::string, std::string, std::less<>>;
  Query ParseQueryString() const;  // values still percent-encoded; throws when a name comes twice
};

// One text as the type that a parameter has; throws when it is none.
template <class T>
struct DeepLinkParameter;
template <class T>
T ConvertParameter(const std::string& text) {
  return DeepLinkParameter<T>::From(text);
}
void LogUnfit(const std::string& name, std::string_view type, const char* problem);

class DeepLinkController : public engine::Component {
 public:
  DeepLinkController(const std::string& scheme, const std::string& authority) : scheme(scheme), authority(authority) {}
  const std::string scheme, authority;

  struct RouteMethodInstance {
    std::string route;
    std::function<void(const Uri::Query&)> method;
  };
  const std::vector<RouteMethodInstance>& Routes() const { return routes_; }

 protected:
  // `names` are those of the method's parameters. One that the link doesn't have is empty, 0 or false.
  template <class C, class... Args>
  void Route(const std::string& route, void (C::*method)(Args...), std::array<std::string, sizeof...(Args)> names) {
    routes_.push_back(
        {route, [this, method, names](const Uri::Query& query) {
           std::apply([&](const auto&... name) { (static_cast<C*>(this)->*method)(Argument<std::decay_t<Args>>(query, name)...); }, names);
         }});
  }

 private:
  template <class T>
  static T Argument(const Uri::Query& query, const std::string& name) {
    const auto at = query.find(name);
    if (at == query.end()) return T();
    try {
      return ConvertParameter<T>(at->second);
    } catch (const std::exception& problem) {
      LogUnfit(name, engine::TypeName<T>(), problem.what());
      return T();
    }
  }
  std::vector<RouteMethodInstance> routes_;
};

struct DeepLinkData {
  bool enabled = false;
  std::string scheme, authority, route;
  FIELDS(enabled, scheme, authority, route)
  bool Equals(const Uri& uri) const;
};
struct PlatformDeepLinkData {
  bool enabled = false;
  std::string platform;
  std::vector<DeepLinkData> deep_links;
  FIELDS(enabled, platform, deep_links)
};
struct DeepLinkConfigObject {  // content/tables/DeepLinkConfigObject
  std::vector<PlatformDeepLinkData> platform_deep_link_data;
  FIELDS(platform_deep_link_data)
};

class DeepLinkingManager : public engine::Component {
 public:
  engine::Table<DeepLinkConfigObject> deep_link_config;
  std::vector<engine::Ref<DeepLinkController>> controllers;  // known from the start
  FIELDS(deep_link_config, controllers)

  static inline engine::Ref<DeepLinkingManager> instance;
  void RegisterController(DeepLinkController* controller);
  void OnCreated() override;

 private:
  void OnDeepLinkActivated(const std::string& url);
  std::vector<DeepLinkData> enabled_deep_links;
  std::vector<engine::Ref<DeepLinkController>> deep_link_controller_instances;
};

}  // namespace Quillon::DeepLinking

// DeepLinkManager: keeps the last link that opened the game, for whoever wants to know.
class DeepLinkManager : public engine::Component {
 public:
  static inline engine::Ref<DeepLinkManager> Instance;
  std::string deeplinkURL;
  void OnCreated() override;
  void OnDeepLinkActivated(const std::string& url) { deeplinkURL = url; }
};

namespace Quillon::DeepLinking {

std::string Unescaped(const std::string& text);
template <>
struct DeepLinkParameter<std::string> {
  static std::string From(const std::string& text) { return Unescaped(text); }
};
template <>
struct DeepLinkParameter<bool> {
  static bool From(const std::string& escaped) {
    const std::string text = Unescaped(escaped);
    if (engine::EqualsIgnoringCase(text, "true")) return true;
    return engine::EqualsIgnoringCase(text, "false") ? false : throw std::invalid_argument("neither true nor false");
  }
};
template <class T>
requires std::is_arithmetic_v<T>
struct DeepLinkParameter<T> {
  static T From(const std::string& escaped) {
    const std::string text = Unescaped(escaped);
    if constexpr (std::is_floating_point_v<T>) {
      if (const auto number = engine::ParseNumber(text)) return static_cast<T>(*number);
    } else if (const auto whole = engine::ParseWhole(text); whole && std::in_range<T>(*whole)) {
      return static_cast<T>(*whole);
    }
    throw std::invalid_argument("not such a number");
  }
};
template <class T>
requires std::is_enum_v<T>
struct DeepLinkParameter<T> {
  static T From(const std::string& escaped) {
    const std::string text = Unescaped(escaped);
    if (const auto named = engine::EnumFromName<T>(text)) return *named;
    if (const auto number = engine::ParseWhole(text)) return static_cast<T>(*number);
    throw std::invalid_argument("no such name");
  }
};
template <class T>
struct DeepLinkParameter<std::vector<T>> {  // 1;2;3
  static std::vector<T> From(const std::string& escaped) {
    std::vector<T> all;
    for (const std::string& part : engine::Split(Unescaped(escaped), ';')) all.push_back(ConvertParameter<T>(part));
    return all;
  }
};

}  // namespace Quillon::DeepLinking
