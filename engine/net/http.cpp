/*
 * Runs HTTP exchanges on one background thread through a libcurl multi handle and hands their
 * answers to the main thread. Send notes owner and callback in a map, then queues a Transfer; the
 * network thread prepares it, drives it and calls Finish, which settles status, error and file.
 * Only then is Deliver passed to the main thread, where it marks the call done and runs the
 * callback. The queue is shared under a mutex and the flags that cross threads are atomic; the
 * answer itself has no lock, so it must not be read before it is delivered.
 */
#include "engine/net/http.h"

#include <curl/curl.h>

#include <atomic>
#include <cmath>
#include <fstream>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/signal.h"
#include "engine/base/tasks.h"
#include "engine/base/text.h"
#include "engine/net/last_words.h"
#include "engine/net/warm_up.h"

namespace engine {
namespace {

// 67,108,864 and 1,073,741,824 bytes. The larger one holds only for a successful answer that goes
// to a file; the error page of a download is kept in memory and falls under the smaller.
constexpr curl_off_t kMostInMemory = 64 << 20, kMostInFile = curl_off_t(1) << 30;

// One exchange. The network thread fills the answer; it counts as done once the main thread has taken it over.
class Transfer : public HttpCall {
 public:
  explicit Transfer(HttpRequest request) : request_(std::move(request)) {}
  ~Transfer() override { curl_slist_free_all(headers_); }

  bool IsDone() const override { return done; }
  const HttpAnswer& Answer() const override {
    static const HttpAnswer none;
    // Before delivery the network thread may still be writing to the answer, so callers see an
    // empty one instead.
    return done ? answer : none;
  }
  float Progress() const override { return done ? 1.0f : progress_.load(); }
  // Only raises a flag. The network thread ends the exchange when it next looks, and Deliver
  // checks again, so cancelling between the end and the delivery still keeps the callback from
  // running.
  void Cancel() override { cancelled = true; }

  CURL* Prepare() {
    CURL* curl = curl_easy_init();
    curl_easy_setopt(curl, CURLOPT_URL, request_.url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // Scheme names may be written in capitals, so the address is lowered before the test that
    // keeps https from being redirected to http.
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, ToLower(request_.url).starts_with("https:") ? "https" : "http,https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, request_.body.empty() && request_.headers.empty() ? 1L : 0L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
    // Without this curl may use signals for time limits, which doesn't go together with threads.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // a cancelled one must not wait for its name look-up: all others would too
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
    // Curl wants milliseconds: 30 becomes 30000, and 0 stays 0, which means no limit.
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, static_cast<long>(request_.timeout * 1000));
    if (request_.silence > 0) {
      curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
      // Curl counts whole seconds here and 0 switches the check off. Rounding up turns 0.4 into 1,
      // where a plain cast would lose the limit.
      curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, static_cast<long>(std::ceil(request_.silence)));
    }
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &Transfer::OnBody);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, &Transfer::OnHeader);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &Transfer::OnProgress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, this);
    curl_easy_setopt(curl, CURLOPT_PRIVATE, this);
    for (auto& [name, value] : request_.headers) headers_ = curl_slist_append(headers_, (name + ": " + value).c_str());
    if (request_.method == "POST") {
      curl_easy_setopt(curl, CURLOPT_POST, 1L);
      // Curl doesn't copy this body, so request_ must outlive the exchange and stay unchanged. The
      // explicit size lets the body contain zero bytes.
      curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request_.body.data());
      curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
      if (!request_.contentType.empty()) headers_ = curl_slist_append(headers_, ("Content-Type: " + request_.contentType).c_str());
    } else if (request_.method != "GET") {
      curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request_.method.c_str());
    }
    // Curl keeps only the pointer; the list is freed by the destructor, after the handle is gone.
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers_);
    return curl_ = curl;
  }

  // Runs once, after the handle has left the multi handle. The status has to be read before the
  // clean-up, and isOver is raised last so that whoever waits for it finds the file already in
  // place.
  void Finish(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(curl_, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    // Refusing a body in OnBody reaches us as a general write error, so the flag supplies the real
    // reason.
    if (result != CURLE_OK) answer.error = tooLarge_ ? "the answer is too large" : curl_easy_strerror(result);
    if (!request_.toFile.empty()) PlaceFile();
    curl_easy_cleanup(curl_);
    isOver = true;
  }

  HttpAnswer answer;
  std::atomic<bool> isOver = false;  // on the network thread; nobody has taken the answer yet
  bool done = false;
  std::atomic<bool> cancelled = false;

 private:
  // "map.bin" is written as "map.bin.part" in the same folder, which keeps the later rename within
  // one file system.
  std::filesystem::path Aside() const { return request_.toFile.string() + ".part"; }

  void OpenFile() {
    std::error_code problem;
    std::filesystem::create_directories(request_.toFile.parent_path(), problem);
    file_.open(Aside(), std::ios::binary);
  }
  // Only a whole, successful answer becomes the file; an error page stays in the answer's body.
  void PlaceFile() {
    std::error_code problem;
    if (file_.is_open()) file_.close();
    if (answer.IsSuccess() && received_ == 0) OpenFile(), file_.close();  // an empty answer is an empty file
    // Closing flushes the last bytes, and a failure there leaves file_ in a failed state. A
    // cut-off file is therefore removed, not renamed, and the error set below makes the answer
    // unsuccessful.
    if (answer.IsSuccess() && file_) std::filesystem::rename(Aside(), request_.toFile, problem);
    else std::filesystem::remove(Aside(), problem), problem.clear();
    if (answer.IsSuccess() && (!file_ || problem)) answer.error = "could not write " + request_.toFile.string();
  }

  // Curl always passes an item size of 1, so the last size is the number of bytes. Returning any
  // other number than that makes curl break off the exchange.
  static std::size_t OnBody(char* data, std::size_t, std::size_t size, void* self) {
    auto& t = *static_cast<Transfer*>(self);
    long status = 0;
    curl_easy_getinfo(t.curl_, CURLINFO_RESPONSE_CODE, &status);
    const bool toFile = !t.request_.toFile.empty() && status >= 200 && status < 300;
    t.received_ += static_cast<curl_off_t>(size);
    // Counted before anything is stored, so no more than the limit is ever kept; an answer of
    // exactly the limit still passes.
    if ((t.tooLarge_ = t.received_ > (toFile ? kMostInFile : kMostInMemory))) return 0;
    if (!toFile) return t.answer.body.append(data, size), size;
    if (!t.file_.is_open()) t.OpenFile();
    return t.file_.write(data, static_cast<std::streamsize>(size)) ? size : 0;
  }
  static std::size_t OnHeader(char* data, std::size_t, std::size_t size, void* self) {
    auto& t = *static_cast<Transfer*>(self);
    const std::string_view line(data, size);
    if (line.starts_with("HTTP/")) t.answer.headers.clear();  // after a redirect only the last answer counts
    // A header that comes twice keeps its last value, since names are the keys.
    if (const auto colon = line.find(':'); colon != line.npos)
      t.answer.headers[ToLower(line.substr(0, colon))] = std::string(Trim(line.substr(colon + 1)));
    return size;
  }
  static int OnProgress(void* self, curl_off_t all, curl_off_t now, curl_off_t, curl_off_t) {
    auto& t = *static_cast<Transfer*>(self);
    // The total is 0 as long as the server hasn't told a length; progress then stays where it was.
    if (all > 0) t.progress_ = static_cast<float>(now) / static_cast<float>(all);
    // Anything but 0 makes curl abort the exchange.
    return t.cancelled;
  }

  HttpRequest request_;
  CURL* curl_ = nullptr;
  curl_slist* headers_ = nullptr;
  std::ofstream file_;
  curl_off_t received_ = 0;
  bool tooLarge_ = false;
  std::atomic<float> progress_ = 0;
};

// References to owners are for the main thread only, so they wait here and not in the exchange.
struct Awaited {
  Ref<Tracked> owner;
  std::function<void(const HttpAnswer&)> done;
};
// Has no lock, so it is for the main thread only. The map is never freed and thus stays usable
// while the program exits.
std::map<const Transfer*, Awaited>& AllAwaited() {
  static auto* awaited = new std::map<const Transfer*, Awaited>;
  return *awaited;
}
void Deliver(Transfer& transfer) {
  // Taken out of the map before the call, so the callback can send new requests without touching
  // its own entry. done is set first, so IsDone() and Answer() already hold inside the callback.
  const auto node = AllAwaited().extract(&transfer);
  transfer.done = true;
  if (!transfer.cancelled && node.mapped().owner && node.mapped().done) node.mapped().done(transfer.answer);
}

// One thread serves all exchanges. It is never destroyed, but stops before the libraries below it end.
class Network {
 public:
  static Network& Get() {
    static auto* network = new Network;
    return *network;
  }
  void Add(std::shared_ptr<Transfer> transfer) {
    {
      std::scoped_lock lock(mutex_);
      added_.push_back(std::move(transfer));
    }
    // One of the few curl calls allowed from another thread; it ends the poll in Serve, which may
    // otherwise sleep for a minute.
    curl_multi_wakeup(multi_);
  }

 private:
  Network() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    // Comes after multi_ is set, because Serve uses it at once.
    thread_ = std::thread([this] { Serve(); });
    // Exit handlers run in reverse order, so registering after curl_global_init stops the thread
    // before handlers that were registered during it.
    std::atexit([] {
      Get().stopping_ = true;
      curl_multi_wakeup(Get().multi_);
      Get().thread_.join();
    });
  }
  void Serve() {
    while (!stopping_) {
      TakeAdded();
      int running = 0;
      curl_multi_perform(multi_, &running);
      DropCancelled();
      // The message doesn't survive the removal of its handle, so End receives copies of both
      // fields and must not be given the message.
      for (int left = 0; CURLMsg* message = curl_multi_info_read(multi_, &left);)
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      // Cancel doesn't wake the poll, so 100 ms bounds how long a running exchange takes to notice
      // it. With nothing running, only Add and the program's end need to be noticed, and both wake
      // it.
      curl_multi_poll(multi_, nullptr, 0, running ? 100 : 60000, nullptr);
    }
  }
  void TakeAdded() {
    std::vector<std::shared_ptr<Transfer>> added;
    {
      std::scoped_lock lock(mutex_);
      // Swapping keeps the lock short: Add never waits while handles are being prepared.
      added.swap(added_);
    }
    for (auto& transfer : added) {
      CURL* curl = transfer->Prepare();
      curl_multi_add_handle(multi_, curl);
      running_.emplace(curl, std::move(transfer));
    }
  }
  void DropCancelled() {
    // Collected first, because End takes entries out of running_ and would break the loop over it.
    std::vector<CURL*> cancelled;
    for (auto& [curl, transfer] : running_)
      if (transfer->cancelled) cancelled.push_back(curl);
    for (CURL* curl : cancelled) End(curl, CURLE_ABORTED_BY_CALLBACK);
  }
  void End(CURL* curl, CURLcode result) {
    // A handle must leave the multi handle before Finish cleans it up. The task's shared pointer
    // keeps the transfer alive until delivery, even if the caller has dropped the call.
    curl_multi_remove_handle(multi_, curl);
    auto node = running_.extract(curl);
    const std::shared_ptr<Transfer> transfer = std::move(node.mapped());
    transfer->Finish(result);
    Tasks::OnMainThread([transfer] { Deliver(*transfer); });
  }

  CURLM* multi_ = nullptr;
  std::thread thread_;
  std::atomic<bool> stopping_ = false;
  std::mutex mutex_;
  std::vector<std::shared_ptr<Transfer>> added_;
  std::map<CURL*, std::shared_ptr<Transfer>> running_;
};

}  // namespace

std::shared_ptr<HttpCall> Http::Send(Tracked& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
  auto transfer = std::make_shared<Transfer>(std::move(request));
  // Deliver uses the entry without checking that there is one, so it is made before the transfer
  // is queued.
  AllAwaited()[transfer.get()] = {&owner, std::move(done)};
  Network::Get().Add(transfer);
  return transfer;
}

// Creating the instance does all the work: curl's global set-up and the thread's start. A
// simultaneous first Send waits for it, since a local static is initialised only once.
void WarmUp::Network() { engine::Network::Get(); }

bool LastWords::WaitFor(const HttpCall& call, float seconds) {
  // Valid only for calls made by Http::Send. It watches isOver and not done, which is set by a
  // main-thread task that can't run while the main thread waits here.
  const auto& transfer = static_cast<const Transfer&>(call);
  const auto until = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
  while (!transfer.isOver && std::chrono::steady_clock::now() < until) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  return transfer.isOver;
}

HttpRequest HttpRequest::Get(std::string url) {
  HttpRequest request;
  request.url = std::move(url);
  return request;
}
HttpRequest HttpRequest::Download(std::string url) {
  HttpRequest request = Get(std::move(url));
  request.timeout = 0;
  request.silence = 30;
  return request;
}
HttpRequest HttpRequest::Form(std::string url, const Fields& fields) {
  HttpRequest request = Get(std::move(url));
  request.method = "POST";
  request.contentType = "application/x-www-form-urlencoded";
  // {a, "1 2"} and {b, "x&y"} become "a=1%202&b=x%26y"; encoding keeps the second '&' from
  // starting another field.
  for (auto& [name, value] : fields) request.body += (request.body.empty() ? "" : "&") + PercentEncode(name) + "=" + PercentEncode(value);
  return request;
}
HttpRequest HttpRequest::PostJson(std::string url, std::string json) {
  HttpRequest request = Get(std::move(url));
  request.method = "POST";
  request.contentType = "application/json";
  request.body = std::move(json);
  return request;
}

std::string PercentEncode(std::string_view text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string out;
  for (const char c : text) {
    // A plain char may be negative, which neither isalnum nor the shift can take. Byte 0xC3 splits
    // into 12 and 3 and becomes "%C3".
    const auto byte = static_cast<unsigned char>(c);
    if (byte < 0x80 && (std::isalnum(byte) || std::string_view("-._~").find(c) != std::string_view::npos)) out += c;
    else out += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
  }
  return out;
}

}  // namespace engine
