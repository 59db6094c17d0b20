/*
 * Decodes percent escapes and sorts web addresses by letting libcurl split them; whatever curl
 * can't parse yields an empty part, so malformed or relative addresses fail both tests.
 */
#include "engine/net/address.h"

#include <curl/curl.h>

#include <memory>

namespace engine {

std::string PercentDecode(std::string_view text) {
  const auto digit = [text](std::size_t at) {
    const auto found = at < text.size() ? std::string_view("0123456789abcdef").find(static_cast<char>(std::tolower(text[at]))) : text.npos;
    return found == text.npos ? -1 : static_cast<int>(found);
  };
  std::string out;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // "%2f" gives 2 * 16 + 15 = 47, a slash. A '%' too close to the end gets -1 from the range
    // check and is copied as it is.
    const int high = text[i] == '%' ? digit(i + 1) : -1, low = digit(i + 2);
    if (high < 0 || low < 0) out += text[i];
    else out += static_cast<char>(high * 16 + low), i += 2;
  }
  return out;
}

// "" where the address is none, or has no such part.
static std::string PartOf(const std::string& url, CURLUPart part) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  // c_str() ends at an embedded zero, so curl would judge a shorter address than the caller holds.
  if (url.find('\0') != url.npos || curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return "";
  char* text = nullptr;
  curl_url_get(parts.get(), part, &text, 0);
  const std::string found = text ? text : "";
  curl_free(text);
  return found;
}

bool IsWebAddress(const std::string& url) {
  const std::string scheme = PartOf(url, CURLUPART_SCHEME);
  return scheme == "http" || scheme == "https";
}
bool MayCarrySecrets(const std::string& url) {
  const std::string scheme = PartOf(url, CURLUPART_SCHEME), host = PartOf(url, CURLUPART_HOST);
  // Curl keeps the brackets of an IPv6 host, hence "[::1]".
  return scheme == "https" || (scheme == "http" && (host == "127.0.0.1" || host == "[::1]" || host == "localhost"));
}

}  // namespace engine
