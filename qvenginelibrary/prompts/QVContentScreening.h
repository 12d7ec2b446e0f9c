#pragma once

#include "DialogueContent.h"
#include "FeedbackStars.h"

struct QVContentScreeningParams {
  std::string title{};                                ///< a key of the string tables; empty is the usual one
  std::vector<FeedbackStar> stars{};                  ///< none are the usual five
  std::optional<ContentStylesheet> stylesheet{};      ///< absent is `QVContentFeedbackStylesheet`
  std::optional<ContentStylesheet> rateStylesheet{};  ///< of the question whether to rate, which may follow

  void read(const Record& described);
};

/// Asks how many stars the player gives the game. What follows depends on them.
class QVContentScreening : public DialogueContent {
 public:
  using Params = QVContentScreeningParams;
  QVContentScreening(QVContentStack& host, const Params& params = {});

  /// Lights so many stars.
  void selectIndex(std::size_t index);

 private:
  void onStart() override;
  void onBackKey() override;
  void insertBox();
  void insertStars();
  void insertVoteButton();
  void vote();
  void later();

  const Params params;
  std::vector<Ref<StateImage>> stars;
  Ref<TextObject> starText;
  Ref<StateButton> confirmButton;
  std::size_t selectedIndex = 0;
};
