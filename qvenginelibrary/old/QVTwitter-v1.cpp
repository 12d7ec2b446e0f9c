#include "QVTwitter-v1.h"

#include "Json.h"
#include "Keyring.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "QVActivityIndicator.h"
#include "QVAnalytics.h"
#include "QVConfiguration.h"
#include "QVTableToDisk.h"
#include "SocialPlatform.h"

namespace {

constexpr char kTokenName[] = "qvtwitter-token.json";  // in the keyring; earlier versions had it in a plain file
constexpr char kTitle[] = "Twitter";
constexpr char kQuestion[] = "The following message will be posted to %s's timeline:\n%s";
constexpr int kCancelButton = 1, kTweetButton = 2;

/// What the service's errors mean to the player.
constexpr struct {
  int code;
  const char* text;
} kKnownErrors[] = {
    {64, "Your Twitter account is suspended and is not permitted to access this feature."},
    {88, "Rate limit exceeded. Try again later."},
    {130, "Twitter is over capacity. Try again later."},
    {187, "You've already recently shared this message."},
};

const char* textOfError(int code) {
  for (const auto& known : kKnownErrors) {
    if (known.code == code) return known.text;
  }
  return nullptr;
}

QVTwitterConfig configuration() {
  const auto configured = gameConfiguration<QVTwitterConfig>("QVTwitterConfig").value_or(QVTwitterConfig());
  check(!configured.key.empty() && !configured.secret.empty(), "ERRROR - Invalid QVTwitterConfig.");
  return configured;
}

std::optional<Callable> keyring(const char* operation) {
  return app().plugIns.find(kKeyringPlugIn)[operation].as<Callable>();
}

void clearPlainFile() {
  const auto plain = QVTableToDisk->read(kTokenName);
  if (plain && !plain->isEmpty()) QVTableToDisk->write(Record(), kTokenName);
}

}  // namespace

// --- the player's account ------------------------------------------------------------------------------------------

void MicroblogV1::login(const TwitterLoginParams& params) {
  if (params.skipRestore) return loginOnPage(params.callback);
  restoreSavedAccessToken({.callback = [this, callback = params.callback](const TwitterResult& result) {
    if (result.isError) return loginOnPage(callback);
    callback(result);
  }});
}

void MicroblogV1::restoreSavedAccessToken(const TwitterRestoreParams& params) {
  configuration();  // fails here, and not when somebody waits for an answer
  readToken([this, params, before = logouts](const AccessToken& stored) {
    if (!params.backgroundRequest) QVActivityIndicator->setActivityIndicator(true);
    checkToken(stored, [this, params, before, stored](const std::optional<std::string>& owner) {
      if (!params.backgroundRequest) QVActivityIndicator->setActivityIndicator(false);
      const bool isRestored = owner && logouts == before;
      if (isRestored) {
        accessToken = stored;
        screenName = *owner;
        moveIntoKeyring(stored);
      }
      params.callback({.isError = !isRestored});
    });
  });
}

void MicroblogV1::loginOnPage(const TwitterCallback& callback) {
  Twitter_v1->login(configuration(),
                    {.onSuccess =
                         [this, callback](TwitterLoginCallbacks::Fields fields) {
                           accessToken = {fields["oauth_token"], fields["oauth_token_secret"]};
                           screenName = fields["screen_name"];
                           storeToken(accessToken);
                           callback({});
                         },
                     .onError =
                         [this, callback](const std::string& message) {
                           reportError("QVTwitter - requestAccessToken onError: " + message);
                           callback({.isError = true, .message = message});
                         },
                     .onCancel = [callback] { callback({.isError = true, .message = "User cancelled login."}); }});
}

void MicroblogV1::logout(const TwitterCallback& callback) {
  ++logouts;  // a token that is being checked must not come back
  accessToken = {};
  screenName.clear();
  storeToken({});
  callback({});
}

// --- the token -----------------------------------------------------------------------------------------------------

std::string MicroblogV1::AccessToken::text() const { return encodeJson(Record{{"token", token}, {"secret", secret}}); }

/// Without a keyring, the token lives only as long as the program.
void MicroblogV1::readToken(const std::function<void(const AccessToken&)>& receive) {
  const auto take = [this, receive](const Value& text) {
    const auto tokenOf = [](const Value& record) {
      return AccessToken{.token = record["token"].get(""), .secret = record["secret"].get("")};
    };
    AccessToken stored = tokenOf(decodeJson(text.get("")).value_or(Value()));
    if (!stored.isWhole()) stored = accessToken;
    if (!stored.isWhole()) stored = tokenOf(QVTableToDisk->read(kTokenName));
    receive(stored);
  };
  const auto read = keyring("read");
  if (!read) return take({});
  (*read)(kTokenName, Callable(take));
}

void MicroblogV1::storeToken(const std::optional<AccessToken>& token) const {
  if (const auto write = keyring("write")) (*write)(kTokenName, token ? Value(token->text()) : Value());
  clearPlainFile();
}

/// The token may come from a plain file, where it stays until the keyring has it: one that is locked keeps nothing.
void MicroblogV1::moveIntoKeyring(const AccessToken& token) const {
  const auto write = keyring("write"), read = keyring("read");
  if (!write || !read) return;
  const Value text = token.text();
  (*write)(kTokenName, text);
  (*read)(kTokenName, Callable([text](const Value& kept) {
            if (kept == text) clearPlainFile();
          }));
}

/// Tells the name of its owner; nothing when the service doesn't take it.
void MicroblogV1::checkToken(const AccessToken& token,
                             const std::function<void(const std::optional<std::string>&)>& receive) const {
  if (!token.isWhole()) return app().native.answerLater([receive] { receive({}); });
  send(token, {.path = "account/verify_credentials.json",
               .values = {{"skip_status", "true"}},
               .callback = [receive](const TwitterAnswer& answer) {
                 const bool isValid = !answer.failed && answer.result["errors"].get(Record()).isEmpty();
                 receive(isValid ? std::optional(answer.result["screen_name"].get("")) : std::nullopt);
               }});
}

void MicroblogV1::send(const AccessToken& token, TwitterRequest request) const {
  request.access_token = token.token;
  request.access_token_secret = token.secret;
  request.callback = [this, callback = request.callback](const TwitterAnswer& answer) {
    if (answer.failed) reportError("QVTwitter - send_request failed: " + answer.body);
    callback(answer);
  };
  Twitter_v1->send_request(configuration(), request);
}

// --- messages ------------------------------------------------------------------------------------------------------

void MicroblogV1::tweet(const std::string& message, const TwitterCallback& callback) {
  if (isLoggedIn()) return confirm(message, callback);
  login({.callback = [this, message, callback](const TwitterResult& result) {
    if (result.isError) return callback(result);
    tweet(message, callback);
  }});
}

void MicroblogV1::confirm(const std::string& message, const TwitterCallback& callback) {
  app().native.showAlert(kTitle, formatText(kQuestion, screenName, message), {"Cancel", "Tweet!"},
                         [this, message, callback](const AlertEvent& answer) {
                           if (answer.index == kTweetButton) post(message, callback);
                           if (answer.index == kCancelButton) {
                             callback({.isError = true, .message = "User refused Tweet."});
                           }
                         });
}

void MicroblogV1::post(const std::string& message, const TwitterCallback& callback) const {
  QVAnalytics->sendSocialHit({.network = kTitle, .action = "QV-Send Tweet"});
  QVActivityIndicator->setActivityIndicator(true);
  send(accessToken, {.path = "statuses/update.json",
                     .method = "POST",
                     .values = {{"status", message}},
                     .callback = [this, callback](const TwitterAnswer& answer) {
                       QVActivityIndicator->setActivityIndicator(false);
                       const Record errors = answer.result["errors"].get(Record());
                       for (const Value& error : errors.items()) {
                         const int code = error["code"].get(0);
                         if (const char* const known = textOfError(code)) {
                           app().native.showAlert(kTitle, std::string("Failed to post message: ") + known, {"Ok"});
                           return callback({.isError = true, .message = known, .expected = true});
                         }
                         reportError(formatText("Twitter-Error: %d -- %s", code, error["message"].get("")));
                       }
                       callback({.isError = answer.failed || !errors.isEmpty()});
                     }});
}

void MicroblogV1::reportError(const std::string& description) const {
  QVAnalytics->sendErrorHit(maskTokens(description, accessToken.token));
}
