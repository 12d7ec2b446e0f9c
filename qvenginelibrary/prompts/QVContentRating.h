#pragma once

#include "DialogueContent.h"

struct QVContentRatingParams {
  /// Texts by the names "message", "rateButton", "rateLaterButton" and "rateCancelButton"; absent ones are those of the
  /// game. Whichever is shown first stays for as long as the program runs.
  std::map<std::string, std::string> rateAlert{};
  std::optional<ContentStylesheet> stylesheet{};  ///< what it doesn't say is as usual

  void read(const Record& described);
};

/// Asks whether the player would rate the game in the store: now, later or never.
class QVContentRating : public DialogueContent {
 public:
  using Params = QVContentRatingParams;
  QVContentRating(QVContentStack& host, const Params& params = {});

 private:
  void onStart() override;
  void onBackKey() override { answer(backKeyButton); }
  void insertButtons(const std::vector<std::string>& order);
  void answer(const std::string& button);

  std::string backKeyButton;
};

/// The texts of all these questions by their names, shared as long as the program runs. The maker's come first.
struct RatingTexts {
  RatingTexts();
  std::map<std::string, std::string> texts{};
};
inline constexpr Handle<RatingTexts> QVContentRatingTexts{
    "qvenginelibrary.QVContents.QVContentRating.QVContentRatingTexts"};

/// How it looks unless it is told otherwise.
ContentStylesheet ratingStylesheet();
