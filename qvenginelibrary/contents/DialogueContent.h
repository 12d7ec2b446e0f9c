#pragma once

#include "Content.h"
#include "ContentStylesheet.h"
#include "QVStyle.h"

/// The base of the library's dialogues. It dims the screen and keeps all touches from what lies beneath; a box grows in
/// the middle, and shrinks again when the dialogue has finished.
///
///     QVContentNewGame::QVContentNewGame(QVContentStack& host, Params params)
///         : DialogueContent(host, newGameStylesheet()) {
///       boxGroup->insert(QVStyle->newImage(stylesheet.images.at("BoxImage")));
///       insertText("Title", "Do you want to start anew?", kTitleWidth);
///       insertButton("Later", "No", [this] { finish(); });
///       insertButton("Confirm", "Yes", [this, params] { finish(params.onConfirm); });
///     }
class DialogueContent : public Content {
 protected:
  DialogueContent(QVContentStack& host, ContentStylesheet look);

  // They go into the box, by names of the style sheet. A button "Later" stands at "LaterButton".

  Ref<TextObject> insertText(const std::string& name, const std::string& text, double width);
  /// It sounds before it acts.
  Ref<WidgetButton> insertButton(const std::string& name, const std::string& label, Callback<> onRelease);
  /// For what is touched and is no such button.
  void playButtonSound() const;
  Point positionOf(const std::string& name) const;

  /// The box begins to grow.
  virtual void onGrow() {}
  /// Nothing else happens at the back key while the dialogue shows.
  virtual void onBackKey() { finish(); }
  // The key is the dialogue's alone, but for one that leads it elsewhere.
  virtual void takeBackKey();
  virtual void leaveBackKey();
  bool backKeyWaits = false;  ///< until the box has grown

  const ContentStylesheet stylesheet;
  const Ref<LivingGroup> boxGroup;  ///< its origin is the middle of the screen

 private:
  void appear() final;
  void disappear(Callback<> onGone) final;
  void onDeactivate() final;
};
