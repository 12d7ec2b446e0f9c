#include "Twitter-v1.h"

#include "Format.h"
#include "Json.h"
#include "NativeInterface.h"
#include "OAuth.h"
#include "QVActivityIndicator.h"
#include "QVContentWebview.h"
#include "QVString.h"
#include "QVTimer.h"
#include "SocialPlatform.h"

namespace {

using Fields = TwitterLoginCallbacks::Fields;

constexpr char kLoginPages[] = "/oauth", kLoginPage[] = "/oauth/authenticate?oauth_token=";
constexpr char kRequestTokenPath[] = "/oauth/request_token", kAccessTokenPath[] = "/oauth/access_token";
constexpr char kRequestPath[] = "/1.1/";
constexpr int kFirstErrorStatus = 400;

/// The pairs of an answer or a query, as they came.
Fields fieldsOf(const std::string& text) {
  Fields fields;
  for (const std::string& pair : split(text, "&")) {
    const std::size_t equals = std::min(pair.find('='), pair.size());
    fields[pair.substr(0, equals)] = pair.substr(std::min(equals + 1, pair.size()));
  }
  return fields;
}

std::string queryOf(const std::string& address) {
  const std::size_t start = address.find('?');
  return start == std::string::npos ? "" : address.substr(start + 1, address.find('#', start) - start - 1);
}

/// Whether scheme and host are the same, and the path begins alike.
bool liesUnder(const std::string& address, const std::string& base) {
  if (!address.starts_with(base)) return false;
  const char* const next = base.find('?') == std::string::npos ? "/?#" : "&#";
  return address.size() == base.size() || base.ends_with('/') ||
         address.find_first_of(next, base.size()) == base.size();
}

std::string contentOf(const HttpReply& reply) { return reply.response.empty() ? "nil" : maskTokens(reply.response); }

/// One attempt to log in: a token that asks, the player's leave for it on the service's page, and a token that may.
class Login : public Counted {
 public:
  Login(const QVTwitterConfig& configuration, const TwitterLoginCallbacks& told)
      : config(configuration), callbacks(told) {}

  void start() {
    QVActivityIndicator->setActivityIndicator(true);
    requestSigned({.url = config.apiHost + kRequestTokenPath,
                   .method = "POST",
                   .keys = {.consumerKey = config.key, .consumerSecret = config.secret},
                   .parameters = {{"oauth_callback", config.webURL}}},
                  [login = Ref<Login>(this)](const HttpReply& reply) {
                    QVActivityIndicator->setActivityIndicator(false);
                    login->takeRequestToken(reply);
                  });
  }

 private:
  void takeRequestToken(const HttpReply& reply) {
    if (hasFailed(reply, "Network error getting Request Token. Status: %d, Content: %s")) return;
    requestToken = fieldsOf(reply.response);
    if (requestToken["oauth_token"].empty()) {
      return callbacks.onError("Missing request token in oAuth request. Got: " + maskTokens(reply.response));
    }
    const auto page = make<QVContentWebview>(
        {.title = "Twitter",
         .link = config.apiHost + kLoginPage + escapeUrl(requestToken["oauth_token"]),
         .urlRequestListener =
             [login = Ref<Login>(this)](QVContentWebview& shown, const WebRequestEvent& request) {
               return request.errorCode == 0 && login->follow(shown, request.url);
             },
         .onClose = [login = Ref<Login>(this)] { login->leave(); }});
    page->gameObject_start();
  }

  /// Answers whether the page may load the address. All but the service's own pages end it.
  bool follow(QVContentWebview& page, const std::string& address) {
    const bool isReturn = liesUnder(address, config.webURL);
    if (!isReturn && liesUnder(address, config.apiHost + kLoginPages)) return true;
    if (isReturn && !isOver) takeReturn(fieldsOf(queryOf(address)));
    delayedCall(1, [left = Ref<QVContentWebview>(&page)] { left->finish(); });
    return false;
  }

  /// It counts only for the token that we have asked with. Without a verifier, the player has declined.
  void takeReturn(Fields query) {
    if (query["oauth_token"] != requestToken["oauth_token"] || query["oauth_verifier"].empty()) return;
    isOver = true;
    requestSigned({.url = config.apiHost + kAccessTokenPath,
                   .method = "POST",
                   .keys = {.consumerKey = config.key,
                            .consumerSecret = config.secret,
                            .token = requestToken["oauth_token"],
                            .tokenSecret = requestToken["oauth_token_secret"]},
                   .parameters = {{"oauth_verifier", query["oauth_verifier"]}}},
                  [login = Ref<Login>(this)](const HttpReply& reply) { login->takeAccessToken(reply); });
  }

  void takeAccessToken(const HttpReply& reply) const {
    if (hasFailed(reply, "Network error getting Access Token. Status: %d, Content: %s")) return;
    Fields fields = fieldsOf(reply.response);
    if (!fields["oauth_token"].empty() && !fields["oauth_token_secret"].empty()) return callbacks.onSuccess(fields);
    callbacks.onError("Request -> Access Token conversion response in unexpect format: " + maskTokens(reply.response));
  }

  /// The page has closed.
  void leave() {
    if (!std::exchange(isOver, true)) callbacks.onCancel();
  }

  bool hasFailed(const HttpReply& reply, const char* message) const {
    const bool isFailure = reply.isError || reply.status >= kFirstErrorStatus;
    if (isFailure) callbacks.onError(formatText(message, reply.status, contentOf(reply)));
    return isFailure;
  }

  const QVTwitterConfig config;
  const TwitterLoginCallbacks callbacks;
  Fields requestToken;
  bool isOver = false;  ///< what happens to the page makes no difference any more
};

}  // namespace

void TwitterProtocolV1::login(const QVTwitterConfig& configuration, const TwitterLoginCallbacks& callbacks) const {
  const auto& [key, secret, webURL, apiHost] = configuration;
  const bool isMissing = key.empty() || secret.empty() || webURL.empty() || apiHost.empty();
  if (isMissing) return callbacks.onError("Missing API keys");
  make<Login>(configuration, callbacks)->start();
}

void TwitterProtocolV1::send_request(const QVTwitterConfig& configuration, const TwitterRequest& request) const {
  const auto answer = [callback = request.callback](const HttpReply& reply) {
    const auto document = decodeJson(reply.response).value_or(Value()).as<Record>();
    callback(document ? TwitterAnswer{.result = *document} : TwitterAnswer{.failed = true, .body = reply.response});
  };
  if (configuration.apiHost.empty()) return app().native.answerLater([answer] { answer({.isError = true}); });
  requestSigned({.url = configuration.apiHost + kRequestPath + request.path,
                 .method = request.method,
                 .keys = {.consumerKey = configuration.key,
                          .consumerSecret = configuration.secret,
                          .token = request.access_token,
                          .tokenSecret = request.access_token_secret},
                 .parameters = request.values},
                answer);
}
