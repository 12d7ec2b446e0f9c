#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Http.h"

/// What a service knows the program and its player by. Without a player, the token is empty.
struct OAuthKeys {
  std::string consumerKey{}, consumerSecret{};
  std::string token{}, tokenSecret{};
};

/// A request to a service that wants OAuth 1.0 signatures.
struct OAuthRequest {
  std::string url{};  ///< without a query
  std::string method = "GET";
  OAuthKeys keys{};
  /// They stand in the query of a GET and in the form of a POST. Those that belong to the protocol, such as
  /// "oauth_callback", stand in the header.
  std::vector<std::pair<std::string, std::string>> parameters{};
};

/// With its signature (HMAC-SHA1). No two requests of one second may have the same nonce.
HttpRequest signRequest(const OAuthRequest& request, const std::string& nonce, std::int64_t unixTime);

/// Signs it now and sends it.
void requestSigned(const OAuthRequest& request, const HttpCallback& callback);
