#include "service/server.h"

#include "service/routes.h"

namespace {
const auto data = std::filesystem::temp_directory_path() / "pets-service-test";

TEST(Service, AnswersOnLoopbackUntilItsOwnerEnds) {
  int port = 0;
  {
    service::Server first(0, data), second(0, data);
    EXPECT_NE(first.Port(), second.Port());
    port = first.Port();
    const auto answer = httplib::Client("127.0.0.1", port).Get("/health");
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->body, "well");
    EXPECT_THROW(service::Server(port, data), std::runtime_error) << "two on one port";
  }
  EXPECT_FALSE(httplib::Client("127.0.0.1", port).Get("/health"));
}
}  // namespace
