#pragma once

#include "QVContentStack.h"
#include "QVTextField.h"

struct HighlightTextFieldParams {
  Weak<QVContentStack> contentStack{};    ///< without one it is a plain text field
  std::optional<double> animationTime{};  ///< milliseconds; absent is 160 on the way there and 150 on the way back
  std::optional<double> textFieldXPosition{}, textFieldYPosition{};  ///< absent is the middle, near the top
};

/// A text field that leaves its place while it is edited: it moves to the top of the screen, where no keyboard covers
/// it, and everything else gets dark.
///
///     page->insert(make<QVTextFieldHighlighted>(HighlightTextFieldParams{.contentStack = stack}, {.text = name}));
class QVTextFieldHighlighted : public QVTextField {
 public:
  QVTextFieldHighlighted(HighlightTextFieldParams highlight, const Params& params);

 private:
  bool announceStart() override;
  void closeInput() override;
  void openHighlight(QVContentStack& stack);
  void goHome(const Content& popup);

  /// Where it belongs.
  struct Home {
    Weak<Group> parent{};
    std::size_t position = 0;
    double x = 0, y = 0;
  };
  const HighlightTextFieldParams highlightTextFieldParams;
  Home textFieldOriginalParams;
  Weak<Content> textFieldInputHolder;
};
