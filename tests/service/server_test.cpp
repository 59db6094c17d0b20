/*
 * Starts services on ports they find themselves and checks how they answer, from a plain health
 * question to requests that are huge, broken, slow or unwanted. The first two tests make their own
 * services and ask through httplib, since they are about starting, ending and certificates. The
 * others share a fixture that writes requests straight to a socket, so that it can send heads a
 * client library wouldn't and leave them unfinished. Files lie in a temporary folder, where the
 * later tests look at what was stored.
 */
#include "service/server.h"

#include <arpa/inet.h>

#include "service/routes.h"
#include "support/full_disk.h"
#include "support/session.h"

namespace {

TEST(Service, AnswersOnLoopbackUntilItsOwnerEnds) {
  const TemporaryFolder data("service");
  int port = 0, latest = 0;
  {
    // Both use the same folder, and the second starts last, so its port is the one remembered
    // there.
    service::Server first(0, data), second(0, data);
    EXPECT_NE(first.Port(), second.Port());
    port = first.Port(), latest = second.Port();
    const auto answer = httplib::Client("127.0.0.1", port).Get("/health");
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->body, "well");
    EXPECT_THROW(service::Server(port, data), std::runtime_error) << "two on one port";
  }
  EXPECT_FALSE(httplib::Client("127.0.0.1", port).Get("/health"));
  // Asked for any port, the service takes the last one used with this folder, so a link with that
  // port still leads to it.
  EXPECT_EQ(service::Server(0, data).Port(), latest) << "links in older letters lead to nobody";
}

TEST(Service, SpeaksHttpsWithACertificate) {
  const TemporaryFolder data("service");
  const std::string cert = (data / "cert.pem").string(), key = (data / "key.pem").string();
  // The folder has to exist first, as openssl writes the two files but makes no folders.
  std::filesystem::create_directories(data);
  // The key has no password, so the service can read it unattended. The certificate signs itself
  // and names localhost, which the client compares with the host it asked for.
  const std::string make =
      "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost -addext subjectAltName=DNS:localhost"
      " -keyout " +
      key + " -out " + cert + " 2>/dev/null";
  ASSERT_EQ(std::system(make.c_str()), 0);
  const service::Server server(0, data, {.certificate = {cert, key, "localhost"}});
  EXPECT_EQ(server.Address(), "https://localhost:" + std::to_string(server.Port()));

  httplib::SSLClient friendly("localhost", server.Port()), strict("localhost", server.Port());
  // This client takes the certificate itself as its authority; the other has just those of the
  // system, which don't know it.
  friendly.set_ca_cert_path(cert.c_str());
  const auto answer = friendly.Get("/health");
  ASSERT_TRUE(answer);
  EXPECT_EQ(answer->body, "well");
  EXPECT_FALSE(strict.Get("/health")) << "nobody else vouches for it";
  EXPECT_FALSE(httplib::Client("localhost", server.Port()).Get("/health")) << "nothing travels openly";
  // The two files are swapped, so neither holds what it should, and the service has to fail at its
  // start.
  EXPECT_THROW(service::Server(0, data, {.certificate = {key, cert}}), std::runtime_error);
}

// What strangers try, and what stands between them and the others.
class Strangers : public testing::Test {
 protected:
  // The last number is that of who comes: 127.0.0.1 or another.
  int Connect(int who = 1) const {
    const int one = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK - 1 + who);
    EXPECT_EQ(bind(one, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(server->Port()));
    EXPECT_EQ(connect(one, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    return one;
  }
  // The answer's status, or 0.
  static int StatusFrom(int one) {
    // One byte is kept back, so the text always ends in a zero. In "HTTP/1.1 200 OK" the status
    // begins at place 9, so anything of 12 bytes or less, or an error, counts as no answer.
    char answer[64]{};
    const auto size = recv(one, answer, sizeof answer - 1, 0);
    return size > 12 ? std::atoi(answer + 9) : 0;
  }
  int Send(const std::string& head, const std::string& body = "", int who = 1) const {
    const int one = Connect(who);
    // The head comes without its end, so a test can add header lines to it; the host and the empty
    // line follow here.
    const std::string all = head + "\r\nHost: here\r\n\r\n" + body;
    // A service that refuses early may close the connection while this still sends. Without the
    // flag the signal for that would end the test program.
    send(one, all.data(), all.size(), MSG_NOSIGNAL);
    const int status = StatusFrom(one);
    close(one);
    return status;
  }
  bool IsWell() const {
    const auto answer = httplib::Client("127.0.0.1", server->Port()).Get("/health");
    return answer && answer->body == "well";
  }
  TemporaryFolder data{"service"};
  // A pointer, so that a test can end the service early or put another in its place.
  std::unique_ptr<service::Server> server = std::make_unique<service::Server>(0, data);
};

TEST_F(Strangers, AreRefusedBeforeAnythingIsRead) {
  const std::string events = "POST /api/v1/events HTTP/1.1", large = "\r\nContent-Length: 600000000";
  const std::string form = "\r\nContent-Type: multipart/form-data; boundary=b\r\nContent-Length: 1000";
  // Both are small to send but costly for a careless reader: 1501 overlapping ranges, and lists
  // 100,000 deep. The lists are closed again below, so their depth is the sole trouble.
  std::string ranges = "0-", nested(100'000, '[');
  for (int i = 0; i < 1500; ++i) ranges += ",0-";
  std::string lines;
  for (int i = 0; i < 20'000; ++i) lines += "\r\na: b";
  const std::string batch = "{\"records\":[{\"value\":" + nested + std::string(100'000, ']') + "}]}";
  std::string many = "{\"records\":[{}";  // soon read, however many there are
  for (int i = 0; i < 300'000; ++i) many += ",{}";
  many += "]}";
  // Several rows announce a large body and send none, so their status has to come from the head
  // alone. The first upload row drops a zero and announces 60,000,000 bytes, which is still too
  // many there.
  const struct {
    std::string head, body;
    int status;
  } table[] = {{events + "\r\nContent-Length: 14", "{\"records\":[]}", 200},
               {events + large, "", 413},
               {"POST /silentSignIn HTTP/1.1" + large, "", 413},
               {"PUT /saved_data_manager/upload HTTP/1.1" + large.substr(0, large.size() - 1), "", 413},
               {"GET /health HTTP/1.1\r\na: " + std::string(100'000, 'b'), "", 400},
               {"GET /health HTTP/1.1" + lines, "", 400},
               {events, "", 411},
               {events + "\r\nContent-Length: -1", "", 411},
               {events + "\r\nTransfer-Encoding: chunked", "5\r\n[[[[[\r\n", 411},
               {events + "\r\nContent-Encoding: gzip\r\nContent-Length: 3", "abc", 415},
               {"PUT /saved_data_manager/upload HTTP/1.1" + form, "", 415},
               {"POST /saved_data_manager/upload HTTP/1.1" + form, "", 200},  // it says who may
               {events + "\r\nContent-Length: " + std::to_string(batch.size()), batch, 400},
               {events + "\r\nContent-Length: " + std::to_string(many.size()), many, 200},
               {"GET /health HTTP/1.1\r\nRange: bytes=0-1", "", 206},
               {"GET /health HTTP/1.1\r\nRange: bytes=" + ranges, "", 416},
               {"GET /media/" + std::string(8000, 'a') + ".png HTTP/1.1", "", 404},
               {"GET /api/v1/events HTTP/1.1", "", 404}};  // it names people's devices
  // Some heads are very long, so a failure shows the first 90 characters.
  for (const auto& [head, body, status] : table) EXPECT_EQ(Send(head, body), status) << head.substr(0, 90);
  const std::string snapshot(9'000'000, 'a');
  // Nine million bytes are really sent here, and not as a form. Any answer will do, as its status
  // isn't looked at.
  EXPECT_TRUE(httplib::Client("127.0.0.1", server->Port()).Post("/saved_data_manager/upload", snapshot, "application/zip"))
      << "who still speaks doesn't hear why";
  EXPECT_TRUE(IsWell());
}

TEST_F(Strangers, WhoAreSlowHoldUpNobody) {
  std::vector<int> slow;
  for (int i = 0; i < 100; ++i) send(slow.emplace_back(Connect(2)), "POST /", 6, MSG_NOSIGNAL);
  EXPECT_TRUE(IsWell());
  // A game's questions, all at once, with the first eight unfinished: the others wait for them, and nobody is sent away.
  const std::string question = "GET /health HTTP/1.1\r\nHost: here\r\n\r\n";
  std::vector<int> game;
  // The comparison counts as 1 for the first eight, so their last line break is held back and
  // their head isn't finished.
  for (int i = 0; i < 20; ++i) send(game.emplace_back(Connect()), question.data(), question.size() - (i < 8), MSG_NOSIGNAL);
  // Somebody at a third address is served while the others hold their connections.
  EXPECT_EQ(Send("GET /health HTTP/1.1", "", 3), 200);
  for (int i = 0; i < 8; ++i) send(game[i], "\n", 1, MSG_NOSIGNAL);
  for (const int one : game) {
    EXPECT_EQ(StatusFrom(one), 200);
    close(one);
  }
  const auto start = std::chrono::steady_clock::now();
  // The slow hundred are still connected, so ending the service must not wait for them to finish
  // or to time out.
  server.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
  for (const int one : slow) close(one);
}

TEST_F(Strangers, FillNoDiskWithEvents) {
  const std::filesystem::path events = data / "analytics/events.jsonl", before = data / "analytics/events-before.jsonl";
  const auto report = [&](const std::string& name) {
    const std::string body = "{\"records\":[{\"value\":\"" + name + "\"},{\"value\":\"" + name + "\"}]}";
    return Send("POST /api/v1/events HTTP/1.1\r\nContent-Length: " + std::to_string(body.size()), body);
  };
  EXPECT_EQ(report("first"), 200);
  {
    const FullDisk full;
    EXPECT_EQ(report("lost"), 507);
  }
  // Filled up with zeros to 67,108,864 bytes, the file is full, and the next report has to start a
  // new one.
  std::filesystem::resize_file(events, 64 << 20);
  EXPECT_EQ(report("second"), 200);
  EXPECT_EQ(engine::Files::Read(events), "\"second\"\n\"second\"\n");
  // The two lines are 16 bytes, and the 17th is the first zero of the filling. Any piece of the
  // lost report would stand in its place. The length is given because the text contains a zero.
  EXPECT_EQ(engine::Files::Read(before, 17), std::string("\"first\"\n\"first\"\n\0", 17)) << "nothing of what didn't fit";
  // The second change of files replaces the older one, so never more than two remain.
  std::filesystem::resize_file(events, 64 << 20);
  EXPECT_EQ(report("third"), 200);
  EXPECT_EQ(engine::Files::Read(before, 8), "\"second\"");
}

// The game's own service stands open to whatever runs in a browser on the same machine.
TEST_F(Strangers, FindNoEventsInAGame) {
  // The new service starts on the same folder before the old one ends, as the assignment comes
  // after the making.
  server = std::make_unique<service::Server>(0, data, service::Wishes{.takesEvents = false});
  EXPECT_EQ(Send("POST /api/v1/events HTTP/1.1\r\nContent-Length: 14", "{\"records\":[]}"), 404);
  // The folder is open to its owner and to no other user of the machine.
  EXPECT_EQ(std::filesystem::status(data).permissions(), std::filesystem::perms::owner_all);
}

}  // namespace
