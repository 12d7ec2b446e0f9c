#include "Http.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "TestApplication.h"
#include "Waiting.h"

namespace {

constexpr std::size_t kTooMuch = (16 << 20) + 1;
constexpr double kNever = 1e9;  // milliseconds

/// So many zeros, packed to a hundredth and less: a zero, then "the same 258 times" again and again.
std::string packedZeros(std::size_t count) {
  std::string bits = "11000110000";
  for (std::size_t done = 1; done < count; done += 258) bits += "1100010100000";
  bits += "0000000";
  std::string packed((bits.size() + 7) / 8, '\0');
  for (std::size_t i = 0; i < bits.size(); ++i) {
    if (bits[i] == '1') packed[i / 8] = static_cast<char>(packed[i / 8] | 1 << i % 8);
  }
  return packed;
}

/// Answers on this machine, one request after the other. It sends back what it was asked, but for some special paths.
class Server {
 public:
  Server() : listener(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    ::bind(listener, reinterpret_cast<sockaddr*>(&address), length);
    ::listen(listener, 8);
    ::getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    home = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread = std::thread([this] { serve(); });
  }
  ~Server() {
    isEnding = true;
    thread.join();
    ::close(listener);
    for (const int connection : silent) ::close(connection);
  }

  std::string home;
  std::atomic<int> unanswered = 0;

 private:
  bool isAsked() const {
    pollfd waiting{listener, POLLIN, 0};
    return ::poll(&waiting, 1, 5) > 0;
  }

  static std::string readRequest(int connection) {
    constexpr std::string_view kLength = "Content-Length: ";
    std::string request;
    std::size_t wanted = std::string::npos;
    char bytes[4096];
    while (request.size() < wanted) {
      const ssize_t count = TEMP_FAILURE_RETRY(::read(connection, bytes, sizeof bytes));
      if (count <= 0 || bytes[0] < ' ') break;  // not a word of HTTP
      request.append(bytes, static_cast<std::size_t>(count));
      const std::size_t end = request.find("\r\n\r\n");
      if (end == std::string::npos) continue;
      const std::size_t length = request.find(kLength);
      wanted = end + 4 + (length < end ? std::stoul(request.substr(length + kLength.size())) : 0);
    }
    return request;
  }

  static std::string answerTo(const std::string& request) {
    const std::string path = request.substr(request.find(' ') + 1, request.find(" HTTP") - request.find(' ') - 1);
    const auto redirection = [](const char* target) {
      return std::string("HTTP/1.1 302 Found\r\nConnection: close\r\nContent-Length: 0\r\nLocation: ") + target +
             "\r\n\r\n";
    };
    if (path == "/moved") return redirection("/new");
    if (path == "/trap") return redirection("file:///etc/hostname");
    const std::string found = "HTTP/1.1 200 OK\r\nConnection: close\r\n";
    if (path == "/claimed") return found + "Content-Length: " + std::to_string(kTooMuch) + "\r\n\r\n";
    if (path == "/endless") return found + "\r\n" + std::string(kTooMuch, 'x');
    if (path == "/packed") return found + "Content-Encoding: deflate\r\n\r\n" + packedZeros(kTooMuch / 2);
    if (path == "/packed-too-much") return found + "Content-Encoding: deflate\r\n\r\n" + packedZeros(kTooMuch);
    return (path == "/missing" ? "HTTP/1.1 404 Not Found" : "HTTP/1.1 200 OK") +
           std::string("\r\nConnection: close\r\nContent-Length: ") + std::to_string(request.size()) + "\r\n\r\n" +
           request;
  }

  /// As much as the other side takes.
  static void send(int connection, std::string_view rest) {
    while (!rest.empty()) {
      const ssize_t count = TEMP_FAILURE_RETRY(::send(connection, rest.data(), rest.size(), MSG_NOSIGNAL));
      if (count < 0) return;
      rest.remove_prefix(static_cast<std::size_t>(count));
    }
  }

  void serve() {
    while (!isEnding) {
      if (!isAsked()) continue;
      const int connection = ::accept(listener, nullptr, nullptr);
      if (connection < 0) continue;
      const std::string request = readRequest(connection);
      if (request.starts_with("GET /silent")) {
        silent.push_back(connection);
        ++unanswered;
        continue;
      }
      send(connection, answerTo(request));
      ::close(connection);
    }
  }

  int listener;
  std::vector<int> silent;
  std::atomic<bool> isEnding = false;
  std::thread thread;
};

class HttpTest : public TestApplication {
 protected:
  HttpTest() { setenv("no_proxy", "127.0.0.1", 1); }

  HttpReply ask(HttpRequest request) {
    std::optional<HttpReply> reply;
    http.request(std::move(request), [&](const HttpReply& come) { reply = come; });
    EXPECT_FALSE(reply);
    const auto hasCome = [&] {
      http.update();
      return reply.has_value();
    };
    EXPECT_TRUE(waitFor(hasCome)) << "no reply";
    return reply.value_or(HttpReply{});
  }

  Server server;
  Http http{false};
};

TEST_F(HttpTest, SendsWhatItIsGivenAndBringsTheAnswer) {
  const HttpReply got =
      ask({.url = server.home + "/scores?level=7", .headers = {{"X-Player", "Ann"}, {"X-Empty", ""}}});
  EXPECT_FALSE(got.isError);
  EXPECT_EQ(got.status, 200);
  EXPECT_EQ(got.url, server.home + "/scores?level=7");
  EXPECT_TRUE(got.response.starts_with("GET /scores?level=7 HTTP/1.1\r\n")) << got.response;
  EXPECT_NE(got.response.find("X-Player: Ann\r\n"), std::string::npos);
  EXPECT_NE(got.response.find("X-Empty:\r\n"), std::string::npos);

  const std::string body("with a \0 inside", 15);
  const HttpReply posted = ask({.url = server.home, .method = "POST", .body = body});
  EXPECT_TRUE(posted.response.starts_with("POST / "));
  EXPECT_TRUE(posted.response.ends_with("\r\n\r\n" + body));
  const HttpReply put = ask({.url = server.home, .method = "PUT"});
  EXPECT_TRUE(put.response.starts_with("PUT / "));
  EXPECT_NE(put.response.find("Content-Length: 0\r\n"), std::string::npos);

  EXPECT_TRUE(ask({.url = server.home + "/moved"}).response.starts_with("GET /new "));
}

TEST_F(HttpTest, OnlyAMissingAnswerIsAnError) {
  const HttpReply missing = ask({.url = server.home + "/missing"});
  EXPECT_FALSE(missing.isError);
  EXPECT_EQ(missing.status, 404);
  EXPECT_FALSE(missing.response.empty());

  const std::string secure = "https" + server.home.substr(4);
  const HttpRequest hopeless[] = {
      {.url = "http://127.0.0.1:1/"},
      {.url = server.home + "/silent", .timeout = 50},
      {.url = server.home + "/trap"},
      {.url = "file:///etc/hostname"},
      {.url = secure},
      {.url = "no address"},
      {.url = server.home, .headers = {{"X-Player", "Ann\r\nX-Admin: yes"}}},
  };
  for (const HttpRequest& request : hopeless) {
    const HttpReply reply = ask(request);
    EXPECT_TRUE(reply.isError) << request.url;
    EXPECT_EQ(reply.url, request.url);
    EXPECT_EQ(reply.response, "");
  }
}

TEST_F(HttpTest, TakesNoAnswerThatIsTooLarge) {
  EXPECT_GE(ask({.url = server.home + "/packed"}).response.size(), kTooMuch / 2);
  for (const char* path : {"/claimed", "/endless", "/packed-too-much"}) {
    const HttpReply reply = ask({.url = server.home + path});
    EXPECT_TRUE(reply.isError) << path;
    EXPECT_EQ(reply.response, "") << path;
  }
}

TEST_F(HttpTest, EndsWithoutWaitingForAnswers) {
  Http ending(false);
  ending.request({.url = server.home + "/silent", .timeout = kNever}, [] { ADD_FAILURE() << "a call after the end"; });
  EXPECT_TRUE(waitFor([this] { return server.unanswered == 1; }));
}

TEST_F(HttpTest, AFakeWorldHasTheNetworkThatTheTestGivesIt) {
  std::vector<std::string> replies;
  const auto note = [&](const HttpReply& reply) {
    replies.push_back(reply.isError ? "none" : std::to_string(reply.status) + reply.response);
  };
  app().http.request({.url = server.home}, note);
  EXPECT_TRUE(replies.empty());
  advance(1);
  EXPECT_EQ(replies, std::vector<std::string>{"none"});

  app().http.fake = [](const HttpRequest& request) -> std::optional<HttpReply> {
    if (request.method != "POST") return std::nullopt;
    return HttpReply{.status = 201, .response = request.body};
  };
  app().http.request({.url = "https://scores", .method = "POST", .body = "7"}, [&](const HttpReply& reply) {
    note(reply);
    app().http.request({.url = "https://scores"}, note);
  });
  advance(1);
  EXPECT_EQ(replies.back(), "2017");
  advance(1);
  EXPECT_EQ(replies.back(), "none");
  EXPECT_EQ(replies.size(), 3);
}

TEST(Urls, AreEscapedAndUnescaped) {
  const std::string text = "a b&c=d/é?+%~-._" + std::string(1, '\0');
  EXPECT_EQ(escapeUrl(text), "a%20b%26c%3Dd%2F%C3%A9%3F%2B%25~-._%00");
  EXPECT_EQ(unescapeUrl(escapeUrl(text)), text);
  EXPECT_EQ(unescapeUrl("100%"), "100%");
  EXPECT_EQ(escapeUrl(""), "");
  EXPECT_EQ(unescapeUrl(""), "");
}

}  // namespace
