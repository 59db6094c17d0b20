// The game's service as a program of its own, for several devices or for looking at it while it works.
//
//   club-service [--port N] [--data DIR] [--cert FILE --key FILE]
//
// It listens on this machine only; with a certificate and its key it speaks https, and other devices reach it, too.

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

#include "engine/base/files.h"
#include "service/server.h"

int main(int count, char** arguments) {
  int port = 8123;
  std::filesystem::path data = "service-data";
  service::Certificate certificate;
  for (int i = 1; i + 1 < count; i += 2) {
    if (!std::strcmp(arguments[i], "--port")) port = std::atoi(arguments[i + 1]);
    else if (!std::strcmp(arguments[i], "--data")) data = arguments[i + 1];
    else if (!std::strcmp(arguments[i], "--cert")) certificate.cert = arguments[i + 1];
    else if (!std::strcmp(arguments[i], "--key")) certificate.key = arguments[i + 1];
  }
  if (certificate.cert.empty() != certificate.key.empty()) return std::fputs("--cert and --key belong together\n", stderr), 1;
  sigset_t ends;  // blocked before the server's threads begin, so that they inherit it
  sigemptyset(&ends);
  for (const int one : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, one);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    const service::Server server(port, data, engine::Files::Shipped(), certificate);
    std::printf("%s\n", server.Address().c_str());
    std::fflush(stdout);
    int received = 0;
    sigwait(&ends, &received);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
