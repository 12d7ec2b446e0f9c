/*
 * Turns a request and its keys into an HTTP request with an OAuth signature in its Authorization
 * header. Names and values are escaped once, at the start, and everything later works on the
 * escaped pairs. The signature covers them all; only then are they split between the header and
 * the query or form.
 */
#include "OAuth.h"

#include <algorithm>

#include "Application.h"
#include "Clock.h"
#include "Digest.h"
#include "Random.h"

namespace {

using Pairs = std::vector<std::pair<std::string, std::string>>;

constexpr std::string_view kProtocolPrefix = "oauth_";
constexpr std::int64_t kMostChances = 1'000'000'000'000;

bool isOfProtocol(const Pairs::value_type& pair) { return pair.first.starts_with(kProtocolPrefix); }

/// Pairs that are encoded already: a="1"&b="2", with whatever quotes them and stands between them.
std::string joined(const Pairs& pairs, const char* quote, const char* separator) {
  std::string text;
  for (const auto& [name, value] : pairs) {
    text += (text.empty() ? "" : separator) + name + "=" + quote + value + quote;
  }
  return text;
}

std::string signatureOf(const OAuthRequest& request, Pairs parameters) {
  // The service sorts the pairs too when it computes the signature again, so the order must depend
  // on the escaped text alone: by name, then by value.
  std::ranges::sort(parameters);
  // The pairs are escaped a second time here: a value "a b" came in as "a%20b" and is signed as
  // "a%2520b".
  const std::string signedText =
      request.method + "&" + escapeUrl(request.url) + "&" + escapeUrl(joined(parameters, "", "&"));
  // The "&" stays even when the token secret is empty.
  const std::string key = escapeUrl(request.keys.consumerSecret) + "&" + escapeUrl(request.keys.tokenSecret);
  return base64Text(hmacSha1(key, signedText));
}

}  // namespace

HttpRequest signRequest(const OAuthRequest& request, const std::string& nonce, std::int64_t unixTime) {
  Pairs all = {{"oauth_consumer_key", request.keys.consumerKey},
               {"oauth_nonce", nonce},
               {"oauth_signature_method", "HMAC-SHA1"},
               {"oauth_timestamp", std::to_string(unixTime)}};
  if (!request.keys.token.empty()) all.emplace_back("oauth_token", request.keys.token);
  all.insert(all.end(), request.parameters.begin(), request.parameters.end());
  for (auto& [name, value] : all) {
    name = escapeUrl(name);
    value = escapeUrl(value);
  }
  const std::string signature = signatureOf(request, all);
  // Must come after signing. The form is built before the erase, which makes `own` invalid, and
  // the signature joins last because it cannot sign itself.
  const auto own = std::stable_partition(all.begin(), all.end(), isOfProtocol);
  const std::string form = joined({own, all.end()}, "", "&");
  all.erase(own, all.end());
  all.emplace_back("oauth_signature", escapeUrl(signature));

  HttpRequest signedRequest{
      .url = request.url, .method = request.method, .headers = {{"Authorization", "OAuth " + joined(all, "\"", ", ")}}};
  if (request.method == "GET") {
    if (!form.empty()) signedRequest.url += "?" + form;
  } else {
    signedRequest.headers["Content-Type"] = "application/x-www-form-urlencoded";
    signedRequest.body = form;
  }
  return signedRequest;
}

void requestSigned(const OAuthRequest& request, const HttpCallback& callback) {
  const std::string nonce =
      std::to_string(app().random.whole(0, kMostChances)) + std::to_string(app().random.whole(0, kMostChances));
  app().http.request(signRequest(request, nonce, static_cast<std::int64_t>(app().clock.wall())), callback);
}
