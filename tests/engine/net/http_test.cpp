/*
 * Tests HTTP requests against small local servers, then the task queues and the log. Ask sends a
 * request and hands the finished answer back, using WaitFor to drain the main thread's queue
 * meanwhile. Work runs on other threads, while results for an owner wait in that queue until it is
 * drained, so tests decide when callbacks can run. Cancelling a request or ending its owner before
 * the drain must keep its callback silent.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/engine.h"
#include "support/test_server.h"

namespace engine {
namespace {
namespace fs = std::filesystem;

// Runs the main thread's queue until the condition holds.
bool WaitFor(const std::function<bool()>& condition) {
  // At least 5 ms for each of 1000 rounds gives a condition about five seconds or more. Time
  // limits set in the tests have to stay well below that, or the wait ends first.
  for (int i = 0; i < 1000 && !condition(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Tasks::DrainMainThread();
  }
  return condition();
}
HttpAnswer Ask(HttpRequest request) {
  const auto call = Http::Send(Program(), std::move(request));
  EXPECT_TRUE(WaitFor([&] { return call->IsDone(); }));
  return call->Answer();
}

TEST(Http, AnswersArriveWithStatusHeadersAndBody) {
  TestServer server([](const TestServer::Request& request) -> TestServer::Answer {
    if (request.path == "/moved") return {.status = 302, .headers = "Location: /here\r\nX-Old: 1\r\n"};
    if (request.path == "/file") return {.status = 302, .headers = "Location: file:///etc/hostname\r\n"};
    if (request.path == "/gone") return {.status = 404, .body = "no"};
    // The body echoes method and body, so a test can read from the answer what reached the server
    // after a redirect.
    return {.body = request.method + request.body, .headers = "X-Kind: Dog\r\n"};
  });
  const HttpAnswer moved = Ask(HttpRequest::Get(server.Url("/moved")));
  EXPECT_TRUE(moved.IsSuccess());
  EXPECT_EQ(moved.body, "GET");
  // Header names are looked up in lower case, whatever the server wrote. Only the last answer's
  // headers are kept, so X-Old from the redirect is gone.
  EXPECT_EQ(moved.headers.at("x-kind"), "Dog");
  EXPECT_FALSE(moved.headers.contains("x-old"));

  // Fields keep the order given. Names and values are percent-encoded as UTF-8: ü becomes %C3%BC,
  // a space %20 and & becomes %26, so that a value cannot split into two fields.
  EXPECT_EQ(Ask(HttpRequest::Form(server.Url(), {{"z", "ü"}, {"a b", "1&2"}})).body, "POSTz=%C3%BC&a%20b=1%262");
  HttpRequest json = HttpRequest::PostJson(server.Url(), "{}");
  json.headers["X-Test"] = "yes";
  EXPECT_EQ(Ask(json).body, "POST{}");
  EXPECT_NE(server.Requests().back().head.find("Content-Type: application/json"), std::string::npos);
  EXPECT_NE(server.Requests().back().head.find("X-Test: yes"), std::string::npos);

  const HttpAnswer gone = Ask(HttpRequest::Get(server.Url("/gone")));
  EXPECT_EQ(gone.status, 404);
  // error is for requests that got no usable answer. A 404 did arrive, so error stays empty and
  // only IsSuccess is false.
  EXPECT_EQ(gone.error, "");
  EXPECT_FALSE(gone.IsSuccess());
  EXPECT_NE(Ask(HttpRequest::Get(server.Url("/file"))).error, "") << "a server must not make us read local files";
  EXPECT_NE(Ask(HttpRequest::Get("file:///etc/hostname")).error, "");
  EXPECT_NE(Ask(HttpRequest::Get("http://127.0.0.1:1/")).error, "");
}

TEST(Http, WhatWasMeantForOneServerIsNotPassedOnToAnother) {
  // The second server's handler refers to stranger, so stranger is declared first and is destroyed
  // last.
  TestServer stranger([](const TestServer::Request&) -> TestServer::Answer { return {.body = "thanks"}; });
  TestServer server(
      [&](const TestServer::Request&) -> TestServer::Answer { return {.status = 307, .headers = "Location: " + stranger.Url() + "\r\n"}; });
  HttpRequest token = HttpRequest::Get(server.Url());
  token.headers["X-Token"] = "secret";
  // A 307 asks for the same method and body to be sent again. A request with a body or with
  // headers of its own therefore gets the redirect itself as its answer, and stranger sees
  // nothing.
  for (const HttpRequest& request : {HttpRequest::Form(server.Url(), {{"password", "secret"}}), token}) {
    const HttpAnswer answer = Ask(request);
    EXPECT_EQ(answer.status, 307);
    EXPECT_FALSE(answer.IsSuccess());
  }
  EXPECT_TRUE(stranger.Requests().empty());
  EXPECT_EQ(Ask(HttpRequest::Get(server.Url())).body, "thanks") << "a plain question is led on";
}

TEST(Http, ALargeDownloadIsGivenUpOnlyWhenNothingMoves) {
  TestServer server([](const TestServer::Request&) -> TestServer::Answer { return {.never = true}; });
  HttpRequest request = HttpRequest::Download(server.Url());
  // Zero means no limit on the total time, as a large file may take long. silence limits the
  // seconds without progress instead, and this server never sends anything.
  EXPECT_EQ(request.timeout, 0);
  request.silence = 1;
  EXPECT_NE(Ask(request).error, "");
}

TEST(Http, ADownloadBecomesAFileOnlyWhenItIsWhole) {
  TestServer server([](const TestServer::Request& request) -> TestServer::Answer {
    // The server announces 1000 bytes but sends only the 4 of "half", so the download ends early.
    if (request.path == "/cut") return {.body = "half", .claims = 1000};
    if (request.path == "/gone") return {.status = 404, .body = "no"};
    return {.body = request.path == "/empty" ? "" : "whole"};
  });
  const fs::path folder = fs::temp_directory_path() / ("pets-http-" + std::to_string(getpid()));
  const auto load = [&](const std::string& name) {
    HttpRequest request = HttpRequest::Get(server.Url(name));
    // Drops the leading slash, since appending an absolute path would replace folder. The test
    // does not create the folder; the first download does.
    request.toFile = folder / name.substr(1);
    return Ask(request);
  };
  EXPECT_TRUE(load("/good").IsSuccess());
  EXPECT_TRUE(load("/empty").IsSuccess());
  EXPECT_FALSE(load("/cut").IsSuccess());
  // An error page goes into the answer's body and not into the target file.
  EXPECT_EQ(load("/gone").body, "no");
  EXPECT_EQ(Files::Read(folder / "good"), "whole");
  EXPECT_EQ(Files::Read(folder / "empty"), "");
  // Only good and empty may be there. The count would also reveal a leftover temporary file under
  // another name.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 2) << "half a file was left";
  fs::remove_all(folder);
}

TEST(Http, NothingIsCalledAfterCancelOrTheEndOfTheOwner) {
  TestServer server(
      [](const TestServer::Request& request) -> TestServer::Answer { return {.body = "x", .never = request.path == "/silent"}; });
  int calls = 0;
  const auto count = [&](const HttpAnswer&) { ++calls; };
  const auto silent = Http::Send(Program(), HttpRequest::Get(server.Url("/silent")), count);
  silent->Cancel();
  auto owner = std::make_unique<Tracked>();
  const auto orphan = Http::Send(*owner, HttpRequest::Get(server.Url()), count);
  owner.reset();
  // Both requests still have to report that they are done, although their callback is dropped.
  // Without this wait, a count of zero would prove nothing.
  EXPECT_TRUE(WaitFor([&] { return silent->IsDone() && orphan->IsDone(); }));
  EXPECT_EQ(calls, 0);

  HttpRequest slow = HttpRequest::Get(server.Url("/silent"));
  slow.timeout = 0.2f;
  EXPECT_NE(Ask(slow).error, "") << "a silent server must not be waited for longer than asked";
}

TEST(Tasks, WorkOfOneLineKeepsItsOrder) {
  Log::SetQuiet(true);
  std::vector<int> order;
  std::atomic<int> atOnce = 0, most = 0;
  for (int i = 0; i < 200; ++i) {
    // order is a plain vector without a lock, which works only because tasks of one line never
    // overlap. If two did, atOnce would reach 2 and most would keep it. Task 50 throws after its
    // bookkeeping, so the counts stay right and the line must go on with 51.
    Tasks::RunInLine("a", [&, i] {
      most = std::max<int>(most, ++atOnce);
      order.push_back(i);
      --atOnce;
      if (i == 50) throw std::runtime_error("expected by the test");
    });
    // Three other lines give the workers something to run in between, so that the order of "a" is
    // not just a result of an idle pool.
    Tasks::RunInLine("b" + std::to_string(i % 3), [] {});
  }
  Tasks::FinishAll();
  Log::SetQuiet(false);
  EXPECT_EQ(most, 1);
  ASSERT_EQ(order.size(), 200u);
  EXPECT_TRUE(std::ranges::is_sorted(order));
  // Empties the queue so that nothing posted here runs during a later test.
  Tasks::DrainMainThread();
}

TEST(Tasks, ResultsComeBackOnTheMainThreadWhileTheirOwnerLives) {
  std::vector<std::string> seen;
  Tracked here;
  auto gone = std::make_unique<Tracked>();
  // Records "worker" instead of its text when it runs on the wrong thread, so the final comparison
  // checks thread and order together.
  const auto note = [&](const char* text) { return [&seen, text] { seen.push_back(Tasks::IsMainThread() ? text : "worker"); }; };
  Tasks::Run(
      here, [] { EXPECT_FALSE(Tasks::IsMainThread()); }, note("here"));
  Tasks::Run(
      *gone, [] {}, note("gone"));
  gone.reset();
  Tasks::FinishAll();
  // FinishAll waits for the work alone. The results are still queued, and the one for gone is
  // dropped when the queue is drained.
  EXPECT_TRUE(seen.empty());
  // The inner function is posted while the queue is being drained, and the single drain below must
  // run it too.
  Tasks::OnMainThread([&] { Tasks::OnMainThread(note("posted while draining")); });
  Tasks::DrainMainThread();
  EXPECT_EQ(seen, (std::vector<std::string>{"here", "posted while draining"}));
}

TEST(Log, ListenersMayLogAndWorkersReachThem) {
  Log::SetQuiet(true);
  std::vector<std::string> lines;
  Tracked owner;
  const int before = Log::ErrorCount();
  Log::onLine.Add(owner, [&](const LogLine& line) {
    lines.push_back(line.text);
    // Logging from inside a listener must not call that listener again, or this would never end.
    // The line is therefore missing from the expected list.
    Log::Message("from inside");
  });
  Log::Warning("one");
  // wait makes sure the line is logged before the test goes on. Coming from a worker, it reaches
  // the listener only at the drain, which puts "two" behind "three".
  Tasks::Run([] { Log::Error("two"); }).wait();
  Signal<> broken;
  broken.Add(owner, [] { throw std::runtime_error("three"); });
  // The exception does not leave the call; it is logged as an error. Together with "two" that
  // makes 2 errors, as the warning does not count.
  broken();
  Tasks::DrainMainThread();
  EXPECT_EQ(lines, (std::vector<std::string>{"one", "three", "two"}));
  EXPECT_EQ(Log::ErrorCount(), before + 2);
  Log::SetQuiet(false);
}

}  // namespace
}  // namespace engine
