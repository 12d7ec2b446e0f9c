#pragma once

#include <optional>

#include "DialogueContent.h"

struct QVContentBlockedVersionParams {
  std::string title{};                            ///< empty is the usual one
  bool canClose = false;                          ///< else nothing but a new version leads on
  bool finishStack = false;                       ///< its stack ends with it
  std::optional<ContentStylesheet> stylesheet{};  ///< absent is the usual one
  Callback<const std::string&> callback{};        ///< hears "later" or "update" when it has gone

  void read(const Record& described);
};

/// What the game may settle about it.
struct QVContentBlockedVersionConfig {
  std::string title = "This game is outdated,\n please update!";
  std::optional<ContentStylesheet> stylesheet{};
};

/// Sends the player to the store for a new version. It stays in front of whatever is shown later.
class QVContentBlockedVersion : public DialogueContent {
 public:
  using Params = QVContentBlockedVersionParams;
  QVContentBlockedVersion(QVContentStack& host, const Params& params);

 private:
  void onGrow() override;
  void onBackKey() override;
  void update();
  void close(const char* button);

  const Params params;
};
