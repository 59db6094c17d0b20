#include "service/server.h"

#include "service/routes.h"
#include "support/session.h"

namespace {

TEST(Service, AnswersOnLoopbackUntilItsOwnerEnds) {
  const TemporaryFolder data("service");
  int port = 0, latest = 0;
  {
    service::Server first(0, data), second(0, data);
    EXPECT_NE(first.Port(), second.Port());
    port = first.Port(), latest = second.Port();
    const auto answer = httplib::Client("127.0.0.1", port).Get("/health");
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->body, "well");
    EXPECT_THROW(service::Server(port, data), std::runtime_error) << "two on one port";
  }
  EXPECT_FALSE(httplib::Client("127.0.0.1", port).Get("/health"));
  EXPECT_EQ(service::Server(0, data).Port(), latest) << "links in older letters lead to nobody";
}

TEST(Service, SpeaksHttpsWithACertificate) {
  const TemporaryFolder data("service");
  const std::string cert = (data / "cert.pem").string(), key = (data / "key.pem").string();
  std::filesystem::create_directories(data);
  const std::string make =
      "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost -addext subjectAltName=DNS:localhost"
      " -keyout " +
      key + " -out " + cert + " 2>/dev/null";
  ASSERT_EQ(std::system(make.c_str()), 0);
  const service::Server server(0, data, {}, {cert, key, "localhost"});
  EXPECT_EQ(server.Address(), "https://localhost:" + std::to_string(server.Port()));

  httplib::SSLClient friendly("localhost", server.Port()), strict("localhost", server.Port());
  friendly.set_ca_cert_path(cert.c_str());
  const auto answer = friendly.Get("/health");
  ASSERT_TRUE(answer);
  EXPECT_EQ(answer->body, "well");
  EXPECT_FALSE(strict.Get("/health")) << "nobody else vouches for it";
  EXPECT_FALSE(httplib::Client("localhost", server.Port()).Get("/health")) << "nothing travels openly";
  EXPECT_THROW(service::Server(0, data, {}, {key, cert}), std::runtime_error);
}
}  // namespace
