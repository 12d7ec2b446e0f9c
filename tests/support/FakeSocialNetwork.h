#pragma once

#include <string>
#include <vector>

#include "PlugIns.h"
#include "QVFB.h"

/// The social network as a phone has it: the plug-in that the library's clients speak to. It writes down what it is
/// asked, and answers when the test says so.
///
///     const auto network = FakeSocialNetwork::install();
///     QVFB->getUserInfo({.callback = ...});
///     network->logIn();
///     network->answer({{"response", R"({"name": "Ann"})"}});
class FakeSocialNetwork : public Counted {
 public:
  /// Before the client is loaded.
  static Ref<FakeSocialNetwork> install() {
    const auto network = make<FakeSocialNetwork>();
    app().plugIns.add(SocialPlatform::kPlugIn, network->operations());
    return network;
  }

  struct Question {
    std::string text{};  ///< "login public_profile", "logout", "GET me/friends", "dialog feed"
    std::string type{};  ///< of the event that answers it
    Record params{};
    Value number{};
  };
  std::vector<Question> questions;
  bool tellsNumbers = true;  ///< which request its answers belong to

  /// Answers the latest question, or the one with that place in the list.
  void answer(const Record& event) { answer(questions.size() - 1, event); }
  void answer(std::size_t question, const Record& event) const {
    const Question& asked = questions.at(question);
    Record sent{{"type", asked.type}};
    if (tellsNumbers) sent.set("request", asked.number);
    for (const auto& [key, value] : event.entries()) sent.set(key, value);
    if (listener) (*listener)(sent);
  }
  void session(const std::string& phase) { answer({{"phase", phase}, {"token", kToken}}); }
  /// Opens the session that is asked for, and gives the permissions: all that players can give.
  void logIn(const char* permissions = R"({"permission": "public_profile", "status": "granted"},
                                          {"permission": "user_friends", "status": "granted"},
                                          {"permission": "publish_actions", "status": "granted"})") {
    session("login");
    answer({{"response", R"({"data": [)" + std::string(permissions) + "]}"}});
  }

  /// What was asked since the last call.
  std::vector<std::string> takeTexts() {
    std::vector<std::string> texts;
    for (; told < questions.size(); ++told) texts.push_back(questions[told].text);
    return texts;
  }

  static constexpr char kToken[] = "T0KEN";

 private:
  Record operations() {
    return {{"login",
             [this](Value, Callable called, Record permissions, Value number) {
               listener = std::move(called);
               std::string names;
               for (const Value& name : permissions.items()) names += " " + name.get("");
               questions.push_back({"login" + names, "session", {}, number});
             }},
            {"logout",
             [this](Value number) {
               questions.push_back({"logout", "session", {}, number});
             }},
            {"request",
             [this](std::string path, Value method, Record params, Value number) {
               questions.push_back({method.get("GET") + " " + path, "request", params, number});
             }},
            {"showDialog",
             [this](std::string action, Record params, Callable, Value number) {
               questions.push_back({"dialog " + action, "dialog", params, number});
             }},
            {"publishInstall", [this](std::string application) {
               questions.push_back({"install " + application, "", {}, {}});
             }}};
  }

  std::optional<Callable> listener;
  std::size_t told = 0;
};

/// A client that goes no further: the test answers what the game asks of it.
struct FakeNetwork final : SocialNetwork {
  void makeRequest(SocialRequest request) override { requests.push_back(std::move(request)); }
  void answer(std::size_t request, bool isDone) const { requests.at(request).callback({.isError = !isDone}); }
  std::vector<SocialRequest> requests;
};
