#pragma once
// HTTP without blocking: answers arrive on the main thread, or never when their owner has ended.

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ref.h"

namespace engine {

// Redirects are only followed by requests that carry nothing of ours, neither a body nor headers, and never from https to http:
// what was meant for one server doesn't travel on to another. Others end with the redirect's own status.
struct HttpRequest {
  std::string url, method = "GET";
  std::map<std::string, std::string> headers;
  std::string body, contentType;  // for POST; Form() makes both
  std::filesystem::path toFile;   // not empty: the answer goes there
  float timeout = 30;             // seconds for the whole transfer; 0 = none
  float silence = 0;              // seconds without a byte after which it is given up; 0 = as long as `timeout` allows
  using Fields = std::vector<std::pair<std::string, std::string>>;
  static HttpRequest Get(std::string url);
  static HttpRequest Download(std::string url);                    // something large: it may take its time as long as it moves on
  static HttpRequest Form(std::string url, const Fields& fields);  // in this order
  static HttpRequest PostJson(std::string url, std::string json);
};
struct HttpAnswer {
  int status = 0;                              // 0 when nothing was reached
  std::string body, error;                     // error: "" when the exchange itself went well
  std::map<std::string, std::string> headers;  // names in lower case
  bool IsSuccess() const { return error.empty() && status >= 200 && status < 300; }
};

class HttpCall {
 public:
  virtual ~HttpCall() = default;
  virtual bool IsDone() const = 0;
  virtual const HttpAnswer& Answer() const = 0;
  virtual float Progress() const = 0;
  virtual void Cancel() = 0;  // calls nothing more
};

struct Http {
  static std::shared_ptr<HttpCall> Send(Tracked& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done = {});
};
std::string PercentEncode(std::string_view text);

}  // namespace engine
