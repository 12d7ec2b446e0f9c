#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Callback.h"

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::map<std::string, std::string> headers{};
  std::string body{};
  double timeout = 30000;  ///< milliseconds
};

/// One reply to a request. `isError` means that no answer came, or one of more than 16 MB; an error status is an
/// answer.
struct HttpReply {
  bool isError = false;
  int status = 0;
  std::string response{};
  std::string url{};
};

using HttpCallback = Callback<const HttpReply&>;

/// Asks web servers. The reply always comes later, at the start of a frame, never inside the call that asked.
/// Only web schemes are asked, and certificates are checked.
class Http {
 public:
  explicit Http(bool isFake);
  ~Http();

  void request(HttpRequest request, HttpCallback callback);

  /// Answers requests in the place of the network; nothing means that no answer comes. Without it a fake world has
  /// no network.
  std::function<std::optional<HttpReply>(const HttpRequest&)> fake;

  // --- for the engine ---
  /// Hands over the replies that have come.
  void update();
  /// Lets go of all callbacks.
  void endAll();

 private:
  class Transfers;
  struct Answer {
    std::uint64_t request;
    HttpReply reply;
  };

  bool isFake;
  std::uint64_t requests = 0;
  std::map<std::uint64_t, HttpCallback> waiting;  ///< by the number of their request
  std::vector<Answer> ownAnswers;                 ///< to requests that did not go out
  std::unique_ptr<Transfers> transfers;           ///< made with the first request
};

/// A text as it may stand inside an address: all but letters, digits and "-._~" as "%XX".
std::string escapeUrl(std::string_view text);
std::string unescapeUrl(std::string_view text);
/// The address of a page of the web without its scheme; empty for any other address.
std::string_view withoutWebScheme(std::string_view url);
