// The game's service as a program of its own, for several devices or for looking at it while it works.
//
//   club-service [--port N] [--data DIR] [--cert FILE --key FILE [--host NAME]] [--test]
//   club-service [--data DIR] --tester NAME      lets a tester in who shares snapshots; reads the password, then ends
//
// It listens on this machine only; with a certificate and its key it speaks https, and other devices reach it, too, by the NAME in the
// certificate. With --test it lets made-up users of other services in.

#include <malloc.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <stdexcept>
#include <string_view>

#include "engine/base/files.h"
#include "service/server.h"
#include "service/snapshots/snapshots.h"

static int SetTester(const std::filesystem::path& data, const std::string& name) try {
  std::string password;
  if (!std::getline(std::cin, password) || password.empty()) return std::fputs("a tester needs a password\n", stderr), 1;
  service::snapshots::Snapshots(data / "snapshots").SetTester(name, password);
  return 0;
} catch (const std::exception& problem) {
  return std::fprintf(stderr, "%s\n", problem.what()), 1;
}

int main(int count, char** arguments) {
  int port = 8123;
  std::filesystem::path data = "service-data";
  service::Certificate certificate;
  bool isTesting = false;
  std::string tester;
  for (int i = 1; i < count; ++i) {
    const std::string_view option = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
    if (option == "--test") isTesting = true;
    else if (!value) return std::fprintf(stderr, "%s: unknown, or its value is missing\n", arguments[i]), 1;
    else if (++i, option == "--port") port = std::atoi(value);
    else if (option == "--data") data = value;
    else if (option == "--cert") certificate.cert = value;
    else if (option == "--key") certificate.key = value;
    else if (option == "--host") certificate.host = value;
    else if (option == "--tester") tester = value;
    else return std::fprintf(stderr, "%s: unknown\n", arguments[i - 1]), 1;
  }
  if (!tester.empty()) return SetTester(data, tester);
  if (certificate.cert.empty() != certificate.key.empty()) return std::fputs("--cert and --key belong together\n", stderr), 1;
  mallopt(M_ARENA_MAX, 2);  // or each of the server's threads keeps as much memory as it has ever needed
  sigset_t ends;  // blocked before the server's threads begin, so that they inherit it
  sigemptyset(&ends);
  for (const int one : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, one);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    const service::Server server(port, data, {engine::Files::Shipped(), certificate, isTesting});
    std::printf("%s\n", server.Address().c_str());
    std::fflush(stdout);
    int received = 0;
    sigwait(&ends, &received);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
