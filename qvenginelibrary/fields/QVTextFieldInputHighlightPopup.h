#pragma once

#include "Content.h"
#include "QVTextFieldHighlighted.h"

/// Holds a highlighted text field while it is edited, over a dark screen. However it ends, it ends the editing, and the
/// field goes back to where it was.
class QVTextFieldInputHighlightPopup : public Content {
 public:
  struct Params {
    Ref<QVTextField> textField{};
    HighlightTextFieldParams highlightTextFieldParams{};
  };
  QVTextFieldInputHighlightPopup(QVContentStack& host, const Params& params);

 private:
  void appear() override;
  void disappear(Callback<> onGone) override;
  void onDeactivate() override;
  void onStop() override;

  const Params params;
  const Ref<Rect> background;
};
